/*
 * Measures how long a list takes to open and to scroll. Opening and scrolling both go through the
 * lambda show, which makes a change within a turn of the main loop, lays out the window and hands
 * a snapshot to the display. The window and the display are kept for the whole run, so later
 * frames build on earlier ones.
 */
#include "bench/declarative/scrolled.h"

#include "bench/support/Bench.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/MainLoop.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIWindow.h"

#include <chrono>

namespace {

using Clock = std::chrono::steady_clock;

double millisecondsSince(Clock::time_point begin) {
    return std::chrono::duration<double, std::milli>(Clock::now() - begin).count();
}

// Depth first: a subview is tested before its own children, and the first match wins. Null if
// there is none.
UIScrollView* scrollViewIn(const UIView& view) {
    for (const auto& each : view.subviews()) {
        if (auto* found = dynamic_cast<UIScrollView*>(each.get())) return found;
        if (auto* found = scrollViewIn(*each)) return found;
    }
    return nullptr;
}

} // namespace

Scrolled scrolled(const View& list, int frames) {
    const auto window = make<UIWindow>();
    LayerDisplay display;
    const auto show = [&](const std::function<void()>& change) {
        const auto begin = Clock::now();
        {
            // The braces end the turn before the layout, so the layout sees what the turn has
            // brought about.
            const MainLoop::Turn turn;
            change();
        }
        window->layoutIfNeeded();
        display.update(snapshot(*window->layer()), 0, screenScale);
        return millisecondsSince(begin);
    };
    Scrolled result{show([&] { window->setRootViewController(make<UIHostingController>(list)); }), 0, 0};
    // Looked up only after opening, as the views don't exist before. The list has to bring a
    // scroll view with it.
    UIScrollView* const scrollView = scrollViewIn(*window);
    constexpr double step = 24;
    const auto scrollTo = [&](int frame) { return show([&] { scrollView->setContentOffset({0, frame * step}); }); };
    for (int frame = 0; frame < frames; ++frame)
        result.longestFrame = std::max(result.longestFrame, scrollTo(frame));
    // Backwards from 80 frames the offsets run from 1920 down to 24. The mean divides by frames,
    // which must not be zero.
    result.frame = milliseconds([&] {
                       for (int frame = frames; frame > 0; --frame)
                           scrollTo(frame);
                   }) /
                   frames;
    return result;
}
