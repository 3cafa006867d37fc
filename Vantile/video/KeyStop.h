#pragma once

#include "platform/ui/FocusRing.h"

// A part of a timeline that the Tab key reaches, with the line that tells so. What keys do there is up to the view
// around it.
template <typename View>
class KeyStop : public View {
public:
    using View::View;

    bool takesKeys = true;
    // For what is cut off at its edges now and then.
    bool hasLineWithin = false;
    bool canBecomeFirstResponder() const override { return takesKeys; }

protected:
    void didBecomeFirstResponder() override {
        const double radius = this->layer()->cornerRadius();
        ring = hasLineWithin ? FocusRing::within(*this, radius, UIColor::named("systemYellow"))
                             : std::make_unique<FocusRing>(*this, radius);
    }
    void didResignFirstResponder() override { ring = nullptr; }

private:
    std::unique_ptr<FocusRing> ring;
};
