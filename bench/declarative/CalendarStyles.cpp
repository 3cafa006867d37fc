#include "bench/declarative/CalendarStyles.h"

#include "Vantile/calendar/CalendarStyleView.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleManager.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "bench/support/Bench.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/MainLoop.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIWindow.h"

#include <QTemporaryDir>

#include <chrono>
#include <cstdio>

namespace {

using Clock = std::chrono::steady_clock;

double millisecondsSince(Clock::time_point begin) {
    return std::chrono::duration<double, std::milli>(Clock::now() - begin).count();
}

UIScrollView* scrollViewIn(const UIView& view) {
    for (const auto& each : view.subviews()) {
        if (auto* found = dynamic_cast<UIScrollView*>(each.get())) return found;
        if (auto* found = scrollViewIn(*each)) return found;
    }
    return nullptr;
}

struct Figures {
    double opening, longestFrame, frame; // milliseconds
};

// Through all cards for the first time, and then once more.
Figures figures(const View& cards) {
    const auto window = make<UIWindow>();
    LayerDisplay display;
    const auto show = [&](const std::function<void()>& change) {
        const auto begin = Clock::now();
        {
            const MainLoop::Turn turn;
            change();
        }
        window->layoutIfNeeded();
        display.update(snapshot(*window->layer()), 0, screenScale);
        return millisecondsSince(begin);
    };
    Figures result{show([&] { window->setRootViewController(make<UIHostingController>(cards)); }), 0, 0};
    UIScrollView* const list = scrollViewIn(*window);
    constexpr int frames = 80;
    constexpr double step = 24;
    const auto scrollTo = [&](int frame) { return show([&] { list->setContentOffset({0, frame * step}); }); };
    for (int frame = 0; frame < frames; ++frame)
        result.longestFrame = std::max(result.longestFrame, scrollTo(frame));
    result.frame = milliseconds([&] {
                       for (int frame = frames; frame > 0; --frame)
                           scrollTo(frame);
                   }) /
                   frames;
    return result;
}

// As many pictures of the same size.
View plainPictures() {
    const auto picture = UIGraphicsImageRenderer({171, 171}).image([](CGContext& context) {
        context.fill(CGPath::roundedRect({0, 6, 171, 159}, 14), UIColor(0.9, 0.8, 0.7));
    });
    return ScrollView(
        LazyVGrid({GridItem(), GridItem()}, 16,
                  {ForEach(30, [picture](int) { return Image(picture, ImageSize::resizable).scaledToFit(1); })})
            .padding(16, 8));
}

} // namespace

void calendarStyles() {
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    ItemsManager::replaceShared(make<ItemsManager>());
    const auto calendar = make<CalendarInfo>(3, 2025);
    const Figures plain = figures(plainPictures()), styles = figures(CalendarStyleView{calendar});
    std::printf(
        "calendar styles: a frame that scrolls %.2f ms, of plain pictures %.2f ms, the first time at most %.1f ms\n",
        styles.frame, plain.frame, styles.longestFrame);
    report("opening the styles of a calendar", styles.opening / 1000, 0.3, "s");
    report("a frame of calendar styles that scroll / of plain pictures", styles.frame / plain.frame, 1.5, "x");
    CalendarStyleManager::replaceShared(nullptr);
    ItemsManager::replaceShared(nullptr);
}
