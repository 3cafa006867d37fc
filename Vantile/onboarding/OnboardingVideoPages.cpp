/*
 * Runs a chain of pages that share one layout and differ in their content: a step number, a
 * caption, a film and a function that makes the next page. The base class reports the step, builds
 * the views and, on a touch or Enter, pushes what that function returns. The page whose function
 * is null finishes the run instead.
 */
#include "Vantile/onboarding/OnboardingVideoPages.h"

#include "OrvaneKit/AttributedLabel.h"
#include "OrvaneKit/Haptics.h"
#include "OrvaneKit/StyleObject.h"
#include "OrvaneKit/Texts.h"
#include "OrvaneKit/VideoView2.h"
#include "Vantile/onboarding/ContinueButton.h"
#include "Vantile/onboarding/Onboarding.h"
#include "Vantile/onboarding/Reminders.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UINavigationController.h"

using namespace Qt::StringLiterals;

namespace {

// Gives a plain function pointer for `makeNext`. The next page is made when it is called, so
// building one page doesn't build the rest of the chain.
template <class Page>
Ref<UIViewController> makePage() {
    return make<Page>();
}

} // namespace

Onboarding3_SecondScreen::Onboarding3_SecondScreen()
    : OnboardingVideoPage({2, "onboarding3.showFonts", "ShowFontsVideo", makePage<Onboarding3_ThirdScreen>}) {}

Onboarding3_ThirdScreen::Onboarding3_ThirdScreen()
    : OnboardingVideoPage({3, "onboarding3.showStickers", "showStickers", makePage<Onboarding3_FourthScreen>}) {}

Onboarding3_FourthScreen::Onboarding3_FourthScreen()
    : OnboardingVideoPage({4, "onboarding3.showSubtitles", "showSubtitles", makePage<Onboarding3_FifthScreen>}) {}

Onboarding3_FifthScreen::Onboarding3_FifthScreen()
    : OnboardingVideoPage({5, "onboarding3.showBlurMasks", "ShowBlurMasks", makePage<Onboarding3_SixScreen>}) {}

Onboarding3_SixScreen::Onboarding3_SixScreen()
    : OnboardingVideoPage({6, "onboarding3.bendMarker", "bendMarker", nullptr}) {}

void OnboardingVideoPage::viewDidLoad() {
    reportOnboardingStep(content.step);
    if (const auto stack = navigationController()) stack->setNavigationBarHidden(true, true);
    view()->setBackgroundColor(UIColor::black());

    const auto nextButton = addContinueButton(*view());
    nextButton->on(UIControlEvents::touchUpInside,
                   weakly(this, [](OnboardingVideoPage& self) { self.goToNextPage(); }));

    const UIFont font = UIFont::system(17.5).expanded();
    const auto helpText =
        make<kit::AttributedLabel>(kit::AttributedLabelLook{UIColor::named(u"premium_subtitles"_s), font, font});
    helpText->setText(content.caption);
    style(helpText).textColor(UIColor::white()).numberOfLines(0).textAlignment(NSTextAlignment::center);
    helpText->pin(Anchor::left, 20);
    helpText->pin(Anchor::right, -20);
    // Chained upwards from the button: a longer caption grows towards the top and the film gets
    // the height that remains.
    helpText->pin(Anchor::bottom, *nextButton, Anchor::top, -24);
    view()->addSubview(helpText);

    const auto videoView = make<VideoView2>(AVLayerVideoGravity::resizeAspect);
    videoView->pin(Anchor::left);
    videoView->pin(Anchor::right);
    videoView->pin(Anchor::top);
    videoView->pin(Anchor::bottom, *helpText, Anchor::top, -24);
    view()->addSubview(videoView);
    // A missing film leaves its area empty, and the page can still be passed.
    if (const auto film = bundleVideoURL(content.film)) videoView->setVideo(*film, true);
}

bool OnboardingVideoPage::keyPressed(const UIKey& key) {
    if (key.code != UIKey::Code::enter) return UIViewController::keyPressed(key);
    // Goes past the button, which is why the vibration belongs to `goToNextPage` and not to the
    // touch handler.
    goToNextPage();
    return true;
}

void OnboardingVideoPage::goToNextPage() {
    Vibrate(VibroStyle::minimal);
    // Needs no guard against a double click, since `finishOnboarding` does nothing once the run
    // has been left.
    if (!content.makeNext) return finishOnboarding();
    const auto stack = navigationController();
    // The second press of a double click comes while the page is leaving.
    if (stack && stack->topViewController().get() == this) stack->pushViewController(content.makeNext(), true);
}

void Onboarding3_ThirdScreen::viewDidLoad() {
    // Comes first so that step 3 is reported and the page is built before the person is asked
    // about notifications.
    OnboardingVideoPage::viewDidLoad();
    promptForPushPermission();
}
