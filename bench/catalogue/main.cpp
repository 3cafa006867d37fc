// The main screen with hundreds of fonts, as it scrolls and as it rests in its moving light.

#include "PellamComponents/CloudPicture.h"
#include "Vantile/browser/MainView.h"
#include "Vantile/catalogue/model/Items.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "bench/catalogue/Collages.h"
#include "bench/catalogue/Scrolling.h"
#include "bench/support/Bench.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/graphics/CGImage.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/layers/draw.h"

#include <QEventLoop>
#include <QGuiApplication>
#include <QTimer>

#include <cstdio>

namespace {

constexpr double scale = 2;

// Runs a loop of its own, which the timer ends, so events are handled during the wait.
void runLoop(int milliseconds) {
    QEventLoop loop;
    QTimer::singleShot(milliseconds, &loop, &QEventLoop::quit);
    loop.exec();
}

} // namespace

int main(int count, char** arguments) {
    // Has to be set before the application is made, which reads it.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(count, arguments);
    auto& fonts = ItemsManager::shared()->items->textFonts;
    // A copy, because inserting a vector's own elements into it would invalidate the iterators.
    // Whole sets are added until there are at least 500: from 120 fonts it would become 600.
    const auto shipped = fonts;
    while (fonts.size() < 500)
        fonts.insert(fonts.end(), shipped.begin(), shipped.end());

    const auto window = make<UIWindow>();
    // Made after the list of fonts has grown, so that the screen begins with all of them.
    window->setRootViewController(make<UIHostingController>(MainView{nullptr, {CreateNewEntry::newProject}}));
    runLoop(500);
    window->layoutIfNeeded();
    // The list starts over after 40,000 points, far beyond the 1020 of a single run of 60 frames.
    Scrolling list(window, 40'000);
    // Every name has been drawn once.
    for (double offset = 0; offset < 3000; offset += 300) {
        // Ten stops, from 0 to 2700, each with time for work that is done later on the loop.
        list.scrollTo(offset);
        runLoop(100);
    }

    // Nothing is done with the tree, so this leaves moving, layout and the snapshot, which the
    // next two measurements contain as well.
    const double onMainLoop = list.perFrame([](const LayerTree&) {});
    LayerDisplay display;
    const double scrolling = list.perFrame([&](const LayerTree& tree) { display.update(tree, 0, scale); });
    QImage target(780, 1688, QImage::Format_ARGB32_Premultiplied);
    const double whole = list.perFrame([&](const LayerTree& tree) { draw(tree, 0, target, scale, window->bounds()); });
    // Made at the window's size and the same scale, so it can be compared with painting the whole
    // screen.
    const double light = milliseconds([&] { cloudPicture(window->bounds().size, scale, 60, 1); });
    std::printf(
        "500 fonts that scroll: a frame takes the main loop %.0f us, with painting %.2f ms; the light %.2f ms\n",
        onMainLoop * 1000, scrolling, light);
    report("a frame of 500 fonts that scroll / painting all of the screen", scrolling / whole, 1.2, "x");
    report("its part on the main loop / painting", onMainLoop / whole, 0.2, "x");
    report("the light, which changes twice a second / painting", light / whole, 2, "x");
    // Runs before benchResult is asked, so its reports come first.
    measureCollages();
    return benchResult();
}
