#pragma once

#include "platform/ui/UITextView.h"

#include <algorithm>

// Keeps a text that is shorter than the view in its middle.
class VerticallyCenteredTextView final : public UITextView {
public:
    using UITextView::UITextView;

    void setContentSize(CGSize size) override {
        UITextView::setContentSize(size);
        updateInsets();
    }
    void layoutSubviews() override {
        UITextView::layoutSubviews();
        updateInsets();
    }

private:
    void updateInsets() {
        setContentInset({std::max((bounds().height() - contentSize().height * zoomScale()) / 2, 0.0), 0, 0, 0});
    }
};
