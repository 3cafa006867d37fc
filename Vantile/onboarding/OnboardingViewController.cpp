/*
 * Waits 2.5 seconds for the opening play and then leads through three slides by exchanging the
 * contents of one set of views. A press raises `currentSlide` at once and sends the old contents
 * away; `showSlide` puts in the new ones a second later. Between the two `isChanging` holds off
 * further presses. A press on the third slide finishes the run.
 */
#include "Vantile/onboarding/OnboardingViewController.h"

#include "OrvaneKit/StyleObject.h"
#include "Vantile/onboarding/AnimatedOnboardingViews.h"
#include "Vantile/onboarding/Onboarding.h"
#include "Vantile/onboarding/OnboardingBackgroundView.h"
#include "platform/foundation/DispatchQueue.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int numberOfSlides = 3;
constexpr double spacing = 30, margin = 24;

} // namespace

OnboardingViewController::OnboardingViewController()
    : background(make<OnboardingBackgroundView>())
    , titleLabel(make<OnboardingTitleView>())
    , subtitleLabel(make<OnboardingSubtitleView>())
    , imageView(make<OnboardingImageView>())
    , progressView(make<OnboardingProgressView>())
    , nextButton(make<UIButton>()) {}

void OnboardingViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::black());
    view()->setClipsToBounds(true);
    // Added before the rest, so it stays behind the views that `layOut` adds.
    view()->addSubview(background);
    layOut();
    // The views are laid out already but hidden or transparent until then.
    DispatchQueue::main().asyncAfter(2.5,
                                     weakly(this, [](OnboardingViewController& self) { self.revealFirstSlide(); }));
}

void OnboardingViewController::layOut() {
    style(titleLabel).systemFont(28, UIFont::Weight::bold).adjustsFontSizeToFitWidth(true);
    style(subtitleLabel).systemFont(17, UIFont::Weight::regular).numberOfLines(2);
    for (const Ref<UILabel>& label : std::vector<Ref<UILabel>>{titleLabel, subtitleLabel})
        style(label).textColor(UIColor::white()).textAlignment(NSTextAlignment::center).alpha(0);
    style(imageView).contentMode(UIViewContentMode::scaleAspectFit).alpha(0);
    style(nextButton)
        .title("pellam.cta.next")
        .systemFont(17, UIFont::Weight::bold)
        .titleColor(UIColor::white())
        .borderColor(UIColor::white())
        .borderWidth(3)
        .cornerRadius(24)
        .hidden(true)
        .action(weakly(this, [](OnboardingViewController& self) { self.nextButtonPressed(); }));
    progressView->setHidden(true);

    for (const Ref<UIView>& part : std::vector<Ref<UIView>>{imageView, titleLabel, subtitleLabel}) {
        part->pin(Anchor::left, margin);
        part->pin(Anchor::right, -margin);
    }
    // Below the word that has risen.
    imageView->pin(Anchor::top, 76);
    // The chain runs upwards from the button, which takes 24 to 88 above the bottom; the progress
    // view begins at 88 + 30 = 118. The picture has a fixed top, so it gives way when the texts
    // need more height.
    imageView->pin(Anchor::bottom, *titleLabel, Anchor::top, -spacing);
    titleLabel->pin(Anchor::bottom, *subtitleLabel, Anchor::top, -12);
    subtitleLabel->pin(Anchor::bottom, *progressView, Anchor::top, -spacing);
    progressView->pin(Anchor::width, OnboardingProgressView::size.width);
    progressView->pin(Anchor::height, OnboardingProgressView::size.height);
    progressView->pin(Anchor::centerX);
    progressView->pin(Anchor::bottom, *nextButton, Anchor::top, -spacing);
    nextButton->pin(Anchor::width, 180);
    nextButton->pin(Anchor::height, 64);
    nextButton->pin(Anchor::centerX);
    nextButton->pin(Anchor::bottom, -margin);
    for (const Ref<UIView>& part :
         std::vector<Ref<UIView>>{imageView, titleLabel, subtitleLabel, progressView, nextButton})
        view()->addSubview(part);
}

void OnboardingViewController::viewDidLayoutSubviews() {
    // The sign and the word are bare layers without pins, so they are centred again after each
    // layout, as when the window changes its width.
    background->setMiddle(view()->bounds().midX());
}

void OnboardingViewController::revealFirstSlide() {
    nextButton->setHidden(false);
    progressView->setHidden(false);
    progressView->showFirst();
    showSlide(1);
}

void OnboardingViewController::showSlide(int number) {
    // The lock opens as the new slide starts to appear, so a press counts again while it is still
    // flying in.
    isChanging = false;
    const QString picture = u"OnboardingPreview%1"_s.arg(number);
    imageView->setImage(UIImage::named(picture));
    style(titleLabel).text(u"onboarding.title_%1"_s.arg(number));
    style(subtitleLabel).text(u"onboarding.subtitle_%1"_s.arg(number));
    imageView->appear();
    titleLabel->appear();
    subtitleLabel->appear();
}

void OnboardingViewController::nextButtonPressed() {
    // Without this a quick second press would raise the number again and queue a second
    // `showSlide` for a slide that is already on its way.
    if (isChanging) return;
    // Tested before counting up, so the number never passes 3 and no picture or text is asked for
    // a fourth slide.
    if (currentSlide == numberOfSlides) return finishOnboarding();
    isChanging = true;
    ++currentSlide;
    imageView->disappear();
    titleLabel->disappear();
    subtitleLabel->disappear();
    // The number has just been raised from 1 or 2, so the other branch means 3.
    if (currentSlide == 2) {
        progressView->moveToSecond();
    } else {
        progressView->moveToThird();
    }
    DispatchQueue::main().asyncAfter(
        1, weakly(this, [](OnboardingViewController& self) { self.showSlide(self.currentSlide); }));
    // The caption changes with the press, a second before the last slide is there.
    if (currentSlide == numberOfSlides) nextButton->setTitle(localized("common.continue_button"));
}
