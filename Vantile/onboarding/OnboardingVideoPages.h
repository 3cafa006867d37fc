#pragma once

#include "platform/ui/UIViewController.h"

// The classic pages after the greeting: a film of what can be done here, a sentence about it, and the way on.
class OnboardingVideoPage : public UIViewController {
protected:
    struct Content {
        int step;
        const char* caption;
        const char* film;
        // None ends the run.
        Ref<UIViewController> (*makeNext)();
    };
    explicit OnboardingVideoPage(const Content& content)
        : content(content) {}

    void viewDidLoad() override;
    // There is one way on, so Return takes it.
    bool keyPressed(const UIKey& key) override;

private:
    void goToNextPage();

    const Content content;
};

class Onboarding3_SecondScreen final : public OnboardingVideoPage {
public:
    Onboarding3_SecondScreen();
};

class Onboarding3_ThirdScreen final : public OnboardingVideoPage {
public:
    Onboarding3_ThirdScreen();

protected:
    void viewDidLoad() override;
};

class Onboarding3_FourthScreen final : public OnboardingVideoPage {
public:
    Onboarding3_FourthScreen();
};

class Onboarding3_FifthScreen final : public OnboardingVideoPage {
public:
    Onboarding3_FifthScreen();
};

class Onboarding3_SixScreen final : public OnboardingVideoPage {
public:
    Onboarding3_SixScreen();
};
