#pragma once

#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"

// A view that stays a circle, whatever its size.
template <class Base>
class Round : public Base {
public:
    explicit Round(std::optional<double> size = {}) {
        this->setClipsToBounds(true);
        if (!size) return;
        this->pin(Anchor::width, *size);
        this->pin(Anchor::height, *size);
    }

    void setFrame(const CGRect& frame) override {
        Base::setFrame(frame);
        round();
    }
    void setBounds(const CGRect& bounds) override {
        Base::setBounds(bounds);
        round();
    }
    void layoutSubviews() override {
        Base::layoutSubviews();
        round();
    }

private:
    void round() { this->layer()->setCornerRadius(this->bounds().width() / 2); }
};

using CircleButton = Round<UIButton>;
using CircleLabel = Round<UILabel>;
