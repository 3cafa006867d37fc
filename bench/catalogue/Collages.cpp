/*
 * Times how long the gallery of collage layouts takes to appear, then what a frame costs while it
 * scrolls. Generated photos become collage items in a task that the event loop drives, and the
 * gallery's model gets them before its screen goes into the window. The scrolling uses the same
 * window, so it needs the gallery that the opening left there.
 */
#include "bench/catalogue/Collages.h"

#include "Vantile/collage/AllCollagesVC.h"
#include "Vantile/collage/AllCollagesVCModel.h"
#include "Vantile/collage/makeCollageInfoItems.h"
#include "Vantile/imports/PickedAsset.h"
#include "Vantile/items/CollageInfo.h"
#include "bench/catalogue/Scrolling.h"
#include "bench/support/Bench.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/layers/draw.h"
#include "platform/ui/UINavigationController.h"

#include <QCoreApplication>

#include <cstdio>

namespace {

constexpr double scale = 2;

std::vector<PickedAsset> photos() {
    std::vector<PickedAsset> picked(4);
    for (std::size_t i = 0; i < picked.size(); ++i) {
        QImage photo(4000, 3000, QImage::Format_RGB32);
        for (int y = 0; y < photo.height(); ++y) {
            // The pattern varies across each photo, and blue is 0, 80, 160 or 240, so the four
            // differ. The product of x and y stays below 12 million and fits an int.
            auto* row = reinterpret_cast<QRgb*>(photo.scanLine(y));
            for (int x = 0; x < photo.width(); ++x)
                row[x] = qRgb(x * y >> 12 & 255, x >> 4 & 255, int(i) * 80);
        }
        picked[i].picture = make<UIImage>(make<CGImage>(photo));
    }
    return picked;
}

// As after they were picked.
std::vector<Ref<CollageInfoItem>> itemsOf(const std::vector<PickedAsset>& picked) {
    // Empty until the task is done, so even a result without items ends the wait. The loop sleeps
    // between events, and the references stay valid because the function can't return before the
    // task has set its result.
    std::optional<std::vector<Ref<CollageInfoItem>>> items;
    Task<>::start([&]() -> Task<> { items = co_await makeCollageInfoItems(picked, {}); });
    while (!items)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return *items;
}

} // namespace

void measureCollages() {
    // Loaded beforehand, so reading the layouts isn't part of the opening.
    CollagesDataManager::shared()->loadLocalCollages();
    const auto window = make<UIWindow>();
    const std::vector<PickedAsset> picked = photos();
    const double opening = milliseconds(
        [&] {
            const auto gallery = make<AllCollagesVC>();
            // Making the items is inside the timing, as it is part of what the user waits for.
            gallery->model->images = itemsOf(picked);
            window->setRootViewController(CollageScreenController::stack(gallery));
            window->layoutIfNeeded();
            LayerDisplay().update(snapshot(*window->layer()), 0, scale);
        },
        // Photos are quicker the second time.
        1);

    Scrolling list(window, 1200);
    LayerDisplay display;
    QImage target(780, 1688, QImage::Format_ARGB32_Premultiplied);
    const double scrolling = list.perFrame([&](const LayerTree& tree) { display.update(tree, 0, scale); });
    const double whole = list.perFrame([&](const LayerTree& tree) { draw(tree, 0, target, scale, window->bounds()); });
    std::printf("layouts of collages that scroll: a frame takes %.2f ms\n", scrolling);
    report("opening the layouts of collages with four photos of 12 megapixels", opening / 1000, 0.3, "s");
    report("a frame of them that scrolls / painting all of the screen", scrolling / whole, 1.2, "x");
}
