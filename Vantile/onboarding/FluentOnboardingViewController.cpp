/*
 * Leads through four pages of picture and text in a paging scroll view over an endless film, then
 * to a fifth, empty page where the cross appears. Swipes, dots and the button all work by moving
 * the scroll view. Its callback updates the page control, and updatePageState() takes the page
 * from there. Widths are only known at layout time, so page frames, content size and dots are set
 * up in viewDidLayoutSubviews().
 */
#include "Vantile/onboarding/FluentOnboardingViewController.h"

#include "OrvaneKit/StyleObject.h"
#include "PellamComponents/PageControlFlat.h"
#include "Vantile/onboarding/Onboarding.h"
#include "Vantile/onboarding/OnboardingView.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/Locale.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/columnsFor.h"

using namespace Qt::StringLiterals;

namespace {

// Pages count from 0 in the scroll view, so this is also the index of the empty page behind the
// last picture.
constexpr int contentPages = 4;
constexpr double margin = 16, buttonHeight = 54, dotsHeight = 24, shadeHeight = 420;

// The second picture has no words in it.
QString pictureName(int page) {
    // Page 1 gives fluentOnboardingPreview1 in Russian and fluentOnboardingPreview1En in other
    // languages, also when the language is unknown.
    const bool isRussian = Locale::current().languageCode().value_or(QString()).toLower() == u"ru";
    return u"fluentOnboardingPreview%1"_s.arg(page) + (page == 2 || isRussian ? QString() : u"En"_s);
}

} // namespace

FluentOnboardingViewController::FluentOnboardingViewController()
    : closeButton(make<UIButton>(UIButtonConfiguration::floatingIcon()))
    , actionButton(make<UIButton>())
    , scrollView(make<UIScrollView>())
    , pageControl(make<PageControlFlat>()) {}

void FluentOnboardingViewController::viewDidLoad() {
    // The film goes in at the very back. What is added after it lies on top in the order of the
    // calls, with the cross last.
    playVideo("onboardingBackground", true);
    const auto shade = make<CAGradientLayer>();
    shade->setColors({UIColor::black().withAlphaComponent(0), UIColor::black().withAlphaComponent(0.72)});
    const auto foot = make<UIView>(CGRect(), shade);
    foot->pin(Anchor::left);
    foot->pin(Anchor::right);
    foot->pin(Anchor::bottom);
    foot->pin(Anchor::height, shadeHeight);
    view()->addSubview(foot);

    scrollView->isPagingEnabled = true;
    scrollView->showsHorizontalScrollIndicator = false;
    scrollView->delegate = this;
    scrollView->pin(Anchor::left);
    scrollView->pin(Anchor::right);
    scrollView->pin(Anchor::top);
    // Built up from the foot: the button hangs on the bottom, the dots on the button, the pages on
    // the dots. The pages so end 24 + 54 + 16 + 24 + 16 = 134 points above the edge the button is
    // pinned to.
    scrollView->pin(Anchor::bottom, *pageControl, Anchor::top, -margin);
    view()->addSubview(scrollView);
    // After them comes a place for the film alone.
    for (int page = 1; page <= contentPages; ++page) {
        const auto content = make<OnboardingView>();
        content->imageView->setImage(UIImage::named(pictureName(page)));
        style(content->titleLabel).text(u"onboarding.fluent_title_%1"_s.arg(page));
        style(content->subtitleLabel).text(u"onboarding.fluent_subtitle_%1"_s.arg(page));
        scrollView->addSubview(content);
        // Kept in page order, which the layout relies on when it sets them side by side.
        contentViews.push_back(content);
    }

    pageControl->pin(Anchor::left);
    pageControl->pin(Anchor::right);
    pageControl->pin(Anchor::height, dotsHeight);
    pageControl->pin(Anchor::bottom, *actionButton, Anchor::top, -margin);
    onChange(*pageControl, weakly(this, [](FluentOnboardingViewController& self, int page) { self.showPage(page); }));
    view()->addSubview(pageControl);

    style(actionButton)
        .title("common.continue_button")
        .systemFont(17, UIFont::Weight::semibold)
        .titleColor(UIColor::white())
        .borderColor(UIColor::white())
        .borderWidth(2)
        .cornerRadius(20)
        .action(weakly(this, [](FluentOnboardingViewController& self) { self.actionButtonPressed(); }));
    actionButton->pin(Anchor::centerX);
    // The 0 only holds until viewWillLayoutSubviews() sets the real width.
    buttonWidth = actionButton->pin(Anchor::width, 0);
    actionButton->pin(Anchor::height, buttonHeight);
    actionButton->pin(Anchor::bottom, -24);
    view()->addSubview(actionButton);

    style(closeButton).image(UIImage::system("xmark")).action([] { leaveOnboarding(); });
    closeButton->setAccessibilityLabel(localized("common.close_button"));
    closeButton->pin(Anchor::right, -margin);
    closeButton->pin(Anchor::top, margin);
    view()->addSubview(closeButton);
    // Hides the cross from the start. Page 0 isn't reported here, as previousPage begins at 0 too.
    updatePageState();
}

void FluentOnboardingViewController::viewWillLayoutSubviews() {
    constexpr double widest = 400;
    const double width = view()->bounds().width();
    // In a narrow room 24 points stay free on each side: a width of 390 gives a button of 342.
    buttonWidth->setConstant(isWideRoom(width) ? widest : width - 48);
}

void FluentOnboardingViewController::viewDidLayoutSubviews() {
    const CGSize size = scrollView->bounds().size, all{size.width * (contentPages + 1), size.height};
    // Read before the content size changes, because that can move the scroll position and with it
    // the current page.
    const int page = pageControl->currentPage();
    const bool isOtherWidth = scrollView->contentSize().width != all.width;
    scrollView->setContentSize(all);
    double x = 0;
    for (const auto& content : contentViews) {
        content->setFrame({x, 0, size.width, size.height});
        x += size.width;
    }
    // An offset is in points, so after a turn it would point between pages: page 2 is at 780 for a
    // width of 390 but at 1688 for 844. With an unchanged width the offset is left alone, so that
    // a layout during a swipe doesn't tear the pages away.
    if (isOtherWidth) scrollView->setContentOffset({size.width * page, 0});
    if (pageControl->numberOfPages() > 0) return;
    // Happens once, at the first layout. The call after it brings the new dots in line with the
    // scroll position.
    pageControl->createView(contentPages + 1, 0, UIColor::white(), {});
    pageControl->scrollViewDidScroll(*scrollView);
}

void FluentOnboardingViewController::scrollViewDidScroll(UIScrollView& pages) {
    // The control has to come first, since updatePageState() reads the page from it.
    pageControl->scrollViewDidScroll(pages);
    updatePageState();
}

void FluentOnboardingViewController::updatePageState() {
    const int page = pageControl->currentPage();
    closeButton->setHidden(page != contentPages);
    // Scrolling calls this many times for one swipe, so only a change of page is reported. The
    // number counts from 0, which makes the empty page 4.
    if (page != previousPage) reportEvent("Onboarding", {{"ShowedPage", QString::number(page)}});
    previousPage = page;
}

void FluentOnboardingViewController::actionButtonPressed() {
    const int page = pageControl->currentPage();
    if (page == contentPages) return leaveOnboarding();
    showPage(page + 1);
}

void FluentOnboardingViewController::showPage(int page) {
    const double width = scrollView->bounds().width();
    // Only scrolls. The dots and the cross follow through the scroll callback as the pages move.
    // The strip is a full page wide, so the page ends flush with the edges.
    scrollView->scrollRectToVisible({width * page, 0, width, 1}, true);
}
