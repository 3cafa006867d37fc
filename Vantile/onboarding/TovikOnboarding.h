#pragma once

#include "platform/ui/UIViewController.h"

class UIButton;
class UIImageView;
class UILabel;

// Six pages with a large example of what can be made, a few words and one button.
class TovikOnboardingPage : public UIViewController {
public:
    void viewDidLayoutSubviews() override;

protected:
    // Without a next page there is nothing to lead on to.
    TovikOnboardingPage(int number, Ref<UIViewController> (*makeNext)());

    void viewDidLoad() override;
    virtual QString pictureName() const;
    virtual void nextButtonPressed();

    const Ref<UIImageView> photoExample;
    const Ref<UIButton> nextButton;

private:
    void addPicture();
    void addTexts();
    void addButton();

    const Ref<UILabel> title, subtitle;
    const int number;
    Ref<UIViewController> (*const makeNext)();
};

class TovikOnboarding_1 final : public TovikOnboardingPage {
public:
    TovikOnboarding_1();
};

class TovikOnboarding_2 final : public TovikOnboardingPage {
public:
    TovikOnboarding_2();
};

class TovikOnboarding_3 final : public TovikOnboardingPage {
public:
    TovikOnboarding_3();

protected:
    QString pictureName() const override;
};

class TovikOnboarding_4 final : public TovikOnboardingPage {
public:
    TovikOnboarding_4();
};

class TovikOnboarding_5 final : public TovikOnboardingPage {
public:
    TovikOnboarding_5();
};

// The first press blows the background of the picture away, the second one ends the run.
class TovikOnboarding_6 final : public TovikOnboardingPage {
public:
    TovikOnboarding_6();

protected:
    void viewDidLoad() override;
    QString pictureName() const override;
    void nextButtonPressed() override;

private:
    void blowPictureAway();

    bool isAfter = false;
};
