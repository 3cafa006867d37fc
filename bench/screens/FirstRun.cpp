/*
 * Plays the pages a new user sees, one after another, and reports how long their dear frames take
 * against the 16 ms of a 60 Hz screen. Each page gets a window of its own and is driven by a test
 * clock that moves on a sixtieth of a second per frame, while a real clock measures layout,
 * snapshot and painting. Scenes that are not view controllers are wrapped in a hosting controller
 * first.
 */
#include "Vantile/onboarding/ClusteredExplosionView.h"
#include "Vantile/onboarding/Onboarding3_FirstScreen.h"
#include "Vantile/onboarding/OnboardingViewController.h"
#include "Vantile/onboarding/ProjectOnboardingView.h"
#include "Vantile/onboarding/flow/MotionCollageScene.h"
#include "Vantile/onboarding/flow/MotionScenes.h"
#include "Vantile/onboarding/flow/MotionSubtitlesScene.h"
#include "Vantile/onboarding/flow/ReviewsScreen.h"
#include "bench/screens/Lists.h"
#include "bench/support/Bench.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/Clock.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/ui/UIWindow.h"
#include "tests/support/TestClock.h"

#include <QImage>

#include <algorithm>
#include <chrono>

namespace {

// The dearest picture of a page that moves by itself, from its beginning on.
void dearestFrame(const char* name, const std::function<Ref<UIViewController>()>& makePage, double seconds) {
    // The time of the animation comes from here and not from the real clock, so a slow frame does
    // not make the display skip ahead. Declared before the window, it also outlives it.
    TestClock clock;
    const auto window = make<UIWindow>();
    window->setRootViewController(makePage());
    window->layer()->beginShowing([] {});
    LayerDisplay display;
    constexpr double frame = 1.0 / 60;
    std::vector<double> times;
    // The seconds are those of the animation: 5 of them make about 300 frames, however long they
    // take to paint. They must be above 0, because the sort below skips a first time that has to
    // exist.
    for (double time = 0; time < seconds; time += frame) {
        clock.advance(frame);
        const auto begin = std::chrono::steady_clock::now();
        window->layoutIfNeeded();
        display.update(snapshot(*window->layer()), clock.mediaTime(), 2);
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
    }
    window->layer()->endShowing();
    window->setRootViewController(nullptr);
    // The first one paints everything, and another program may disturb a few.
    std::sort(times.begin() + 1, times.end());
    // Of 300 times this is index 294, so the five dearest are left out. The first frame stays at
    // index 0, outside the sorted part.
    report(name, times[times.size() * 98 / 100], 16, "ms");
}

template <class Scene>
void dearestFrameOf(const char* name, const Scene& scene, double seconds) {
    // The scene can be held by reference because dearestFrame calls the function before it
    // returns.
    dearestFrame(name, [&] { return make<UIHostingController>(scene); }, seconds);
}

std::vector<std::vector<Ref<UIImage>>> photos() {
    std::vector<std::vector<Ref<UIImage>>> groups(5);
    for (auto& group : groups) {
        while (group.size() < 4) {
            // Each of the 20 photos has pixels of its own, about 1 MB each, so none is a cheap
            // repetition of another.
            QImage photo(450, 600, QImage::Format_ARGB32_Premultiplied);
            photo.fill(Qt::darkCyan);
            group.push_back(make<UIImage>(make<CGImage>(photo), 1));
        }
    }
    return groups;
}

} // namespace

void measureFirstRun() {
    dearestFrame("first run: a frame of the greeting", [] { return make<Onboarding3_FirstScreen>(); }, 5);
    dearestFrame("first run: a frame of the slides", [] { return make<OnboardingViewController>(); }, 4);
    dearestFrame(
        "first run: a frame of what projects can do",
        [] { return make<UIHostingController>(ProjectOnboardingView{[] {}}); }, 1);
    // The scenes want an action for going on; this one does nothing, so no other page is brought
    // in by it.
    const Action next = [] {};
    dearestFrameOf("first run: a frame of words in many fonts", MotionHero{next}, 4);
    dearestFrameOf("first run: a frame of stories that come together", MotionTextScene{1, 5, next}, 14);
    dearestFrameOf("first run: a frame of the wall of templates", MotionTemplateScene{3, 5, next}, 2);
    dearestFrameOf("first run: a frame of spoken words", MotionSubtitlesScene{4, 5, next}, 4);
    dearestFrameOf("first run: a frame of collages", MotionCollageScene{5, 5, next}, 4);
    dearestFrameOf("first run: a frame of the fonts that are counted", MotionExportScene{next}, 4);
    dearestFrameOf("first run: a frame of what people say", ReviewsScreen{"pellam.cta.next", next}, 2);
    // The photos are made while the page is built, before the first frame is timed.
    dearestFrame(
        "a frame of photos that fly apart",
        [] { return make<UIHostingController>(ClusteredExplosionView{photos(), false, 0.3}); }, 5);
}
