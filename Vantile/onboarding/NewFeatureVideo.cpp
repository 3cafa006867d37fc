/*
 * Lays a title, a subtitle and two buttons over a looping film, with an empty area above the title
 * that gets a second film half a second later. That film is looked up among the shared tutorials
 * by the id in `feature`; if it can't be had, an alert is shown and the page stays usable. Both
 * buttons run the same weakly bound `close`, which leaves in one of two ways, depending on how the
 * page was shown.
 */
#include "Vantile/onboarding/NewFeatureVideo.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "OrvaneKit/StyleObject.h"
#include "OrvaneKit/VideoView2.h"
#include "OrvaneKit/ViewAnimations.h"
#include "PellamFoundation/views/Views.h"
#include "Vantile/onboarding/Onboarding.h"
#include "Vantile/onboarding/TutorialsManager.h"
#include "platform/foundation/DispatchQueue.h"

#include <algorithm>

void NewFeatureVideo::viewDidLoad() {
    playVideo("onboardingBackground", true);
    const auto container = make<UIView>();
    container->setBackgroundColor(UIColor::black().withAlphaComponent(0.5));
    view()->addSubview(container);
    fillSuperview(*container);
    const auto leave = weakly(this, [](NewFeatureVideo& self) { self.close(); });

    const auto tryButton = make<BigAreaButton>();
    style(tryButton)
        .title("newFeature.try")
        .systemFont(16, UIFont::Weight::bold)
        .titleColor(UIColor::white())
        .cornerRadius(28)
        .borderColor(UIColor::white())
        .borderWidth(3)
        .action(leave);
    tryButton->pin(Anchor::width, 146);
    tryButton->pin(Anchor::height, 82);
    tryButton->pin(Anchor::centerX);
    tryButton->pin(Anchor::bottom, -10);
    const auto subtitle = make<UILabel>(), title = make<UILabel>();
    style(subtitle)
        .plainText(feature.subtitle)
        .systemFont(17, UIFont::Weight::regular)
        .textColor(UIColor::white())
        .textAlignment(NSTextAlignment::center)
        .numberOfLines(2);
    subtitle->pin(Anchor::left, 32);
    subtitle->pin(Anchor::right, -32);
    // The column is chained upwards from the button: the subtitle ends 24 above it and the title
    // 12 above the subtitle. A second line in the subtitle therefore lifts the title and takes its
    // height from `screen`.
    subtitle->pin(Anchor::bottom, *tryButton, Anchor::top, -24);
    style(title)
        .plainText(feature.title)
        .systemFont(28, UIFont::Weight::bold)
        .textColor(UIColor::white())
        .letterSpacing(1);
    title->pin(Anchor::centerX);
    title->pin(Anchor::bottom, *subtitle, Anchor::top, -12);
    const auto screen = make<UIView>();
    screen->pin(Anchor::left, 16);
    screen->pin(Anchor::right, -16);
    screen->pin(Anchor::top, 48);
    screen->pin(Anchor::bottom, *title, Anchor::top, -16);
    const auto closeButton = make<BigAreaButton>();
    style(closeButton).imageNamed("feedbackClose").action(leave);
    closeButton->setAccessibilityLabel(localized("common.close_button"));
    closeButton->pin(Anchor::width, 16);
    closeButton->pin(Anchor::height, 16);
    closeButton->pin(Anchor::right, -16);
    closeButton->pin(Anchor::top, 16);
    for (const Ref<UIView>& part : std::vector<Ref<UIView>>{tryButton, title, subtitle, screen, closeButton})
        container->addSubview(part);
    // When the screen has arrived.
    DispatchQueue::main().asyncAfter(
        0.5, weakly(this, [screen = Weak<UIView>(screen)](NewFeatureVideo& self) { self.addFilm(*screen.lock()); }));
}

void NewFeatureVideo::addFilm(UIView& screen) {
    const auto& all = TutorialsManager::shared()->tutorials;
    const auto found =
        std::ranges::find_if(all, [&](const auto& tutorial) { return tutorial->id == feature.tutorial; });
    // The end of the list has to be ruled out before the iterator is followed. A tutorial that is
    // known but has no film ends in the same alert.
    if (found == all.end() || !(*found)->url) {
        OrvaneAlert("common.error", "newFeature.videoError").cancelAction("common.ok_button").show();
        return;
    }
    const auto film = make<VideoView2>(AVLayerVideoGravity::resizeAspect, false);
    // Starts transparent so that the fade below has something to bring in while the film is
    // already set.
    style(film).alpha(0);
    film->pinToEdges({});
    screen.addSubview(film);
    film->setVideo(*(*found)->url, true);
    fadeIn(*film, {.duration = 1});
}

void NewFeatureVideo::close() {
    // A presented page returns to whoever presented it. Otherwise it stands in the first run and
    // asks for the main screen, without the run being reported as completed.
    if (presentingViewController()) return dismiss(true);
    leaveOnboarding();
}
