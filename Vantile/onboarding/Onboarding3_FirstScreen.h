#pragma once

#include "platform/ui/UIViewController.h"

class BigAreaButton;
class UIFont;
class UILabel;

// Says hello, while the backend is asked how to go on. The words come one after the other.
class Onboarding3_FirstScreen final : public UIViewController {
public:
    std::function<void()> nextButtonHandler;
    // The page only waits for the choice of a variant, which counts its steps itself.
    bool isVariantLoader = false;

protected:
    void viewDidLoad() override;
    bool keyPressed(const UIKey& key) override;

private:
    Ref<UILabel> addLabel(const char* key, const UIFont& font, const UIView& above, double gap, double inset);
    void playThanksAnimation();
    void revealNameAndButton();

    Ref<UIView> appImage;
    Ref<UILabel> nameAndInfo;
    Ref<BigAreaButton> nextButton;
};
