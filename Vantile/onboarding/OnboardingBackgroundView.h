#pragma once

#include "platform/ui/UIView.h"

// Three seconds that begin when the view is made: bands swing in one after the other and fly off again, a sign comes
// and goes, and a word turns over and rises.
class OnboardingBackgroundView final : public UIView {
public:
    OnboardingBackgroundView();

    // Of a screen that has got another width.
    void setMiddle(double x);

private:
    void addBands();
    void addSign(CGSize screen);
    void addWord(CGSize screen);

    Ref<CALayer> sign, word;
};
