/*
 * Compares the screen of calendar styles with a plain grid of pictures. Both go through scrolled,
 * which gives the time to open and the times of frames. The plain grid is measured first and
 * serves as the yardstick for a scrolling frame, while opening is reported in seconds.
 */
#include "bench/declarative/CalendarStyles.h"

#include "Vantile/calendar/CalendarStyleView.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleManager.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "bench/declarative/scrolled.h"
#include "bench/support/Bench.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <QTemporaryDir>

#include <cstdio>

namespace {

// As many pictures of the same size.
View plainPictures() {
    // Drawn once and shared by all 30 cells, so the yardstick holds hardly more than layout and
    // painting. Two columns make 15 rows.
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
    // A new manager is made after the root is set, so it doesn't carry over one that was made
    // under another root.
    ItemsManager::replaceShared(make<ItemsManager>());
    const auto calendar = make<CalendarInfo>(3, 2025);
    const Scrolled plain = scrolled(plainPictures()), styles = scrolled(CalendarStyleView{calendar});
    std::printf(
        "calendar styles: a frame that scrolls %.2f ms, of plain pictures %.2f ms, the first time at most %.1f ms\n",
        styles.frame, plain.frame, styles.longestFrame);
    report("opening the styles of a calendar", styles.opening / 1000, 0.3, "s");
    report("a frame of calendar styles that scroll / of plain pictures", styles.frame / plain.frame, 1.5, "x");
    // The shared managers are dropped while the temporary directory still exists, as it is removed
    // on return.
    CalendarStyleManager::replaceShared(nullptr);
    ItemsManager::replaceShared(nullptr);
}
