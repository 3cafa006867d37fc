#pragma once

#include "Vantile/onboarding/MovieViewController.h"
#include "platform/ui/UIScrollView.h"

class PageControlFlat;
class UIButton;

// Four pages to leaf through, over a film. After the last one the main screen waits behind a cross.
class FluentOnboardingViewController final : public MovieViewController, public UIScrollViewDelegate {
public:
    FluentOnboardingViewController();

    void viewWillLayoutSubviews() override;
    void viewDidLayoutSubviews() override;

protected:
    void viewDidLoad() override;

private:
    void scrollViewDidScroll(UIScrollView& pages) override;
    void updatePageState();
    void actionButtonPressed();
    void showPage(int page);

    const Ref<UIButton> closeButton, actionButton;
    const Ref<UIScrollView> scrollView;
    const Ref<PageControlFlat> pageControl;
    std::vector<Ref<UIView>> contentViews;
    Ref<class Pin> buttonWidth;
    int previousPage = 0;
};
