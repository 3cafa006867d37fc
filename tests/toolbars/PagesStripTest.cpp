/*
 * Checks the carousel of pages in both its layouts, first as a strip in a pull-up sheet, then as a
 * column at the side of a wide window. Taps, menus and long drags go to the controller, and the
 * outcome is read from the Project, which holds the pages and their order. Labels count from 1 and
 * models from 0, so "2" stands for model(1).
 */
#include "Vantile/document/EditorModel.h"
#include "Vantile/store/Project.h"
#include "Vantile/toolbars/CarouselToolbarController.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

#include <algorithm>

namespace {

Ref<UIImage> plain(double hue) {
    CGContext context(90, 160);
    context.fill({0, 0, 90, 160}, UIColor::hsb(hue, 0.6, 0.8));
    return make<UIImage>(context.makeImage());
}

} // namespace

TEST(PagesStrip, PagesAreShownOrderedAddedAndRemoved) {
    const TemporaryHome home;
    ScreenDriver screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    const auto project = make<Project>("strip", Date());
    project->loadModels();
    // The project already has one page after loadModels(), so three more make four.
    for (int page = 1; page < 4; ++page)
        project->addPage();
    for (int page = 0; page < 4; ++page)
        project->model(page)->pageThumbnail = plain(page / 4.0);
    const auto second = project->model(1);
    project->currentPage = 0;

    const auto strip = make<CarouselToolbarController>();
    strip->snapshotProvider = [] { return plain(0.9); };
    strip->setProject(project);
    addPullUpSheetController(*root, strip, strip->preferredSize().height, false);
    screen.wait(0.5);
    screen.tap("2");
    screen.wait(1);
    screen.save("tools-pages");
    EXPECT_EQ(project->currentPage, 1);
    EXPECT_EQ(project->currentModel.get(), second);

    // A tap on a page that is already open shows its menu; the first tap only opened it.
    screen.tap("2");
    screen.wait(0.5);
    screen.tap("Delete page");
    screen.wait(1);
    EXPECT_EQ(project->numberOfPages, 3);
    EXPECT_FALSE(screen.shows("4"));

    screen.tap("Add page");
    screen.wait(1);
    EXPECT_EQ(project->numberOfPages, 4);

    // Cancelled first, so that the order is unchanged for the real move. Each drag holds for 0.6
    // seconds, then goes 8 times 20, or 160 points, to the right; Escape before the release has to
    // leave model(0) where it was.
    for (const bool isCancelled : {true, false}) {
        const auto first = project->model(0);
        const CGPoint from = screen.placeOf("1");
        screen.touchDown(from);
        screen.wait(0.6);
        for (int step = 1; step <= 8; ++step) {
            screen.moveTo(from + CGPoint{step * 20.0, 0});
            screen.wait(0.05);
        }
        if (isCancelled) screen.press(UIKey::Code::escape);
        screen.touchUp();
        screen.wait(1);
        EXPECT_EQ(project->model(0) == first, isCancelled);
    }

    for (const auto& page : project->models())
        page->setCanvasType(CanvasType::canvas1x1, {});
    screen.tap("2");
    screen.wait(1);
    screen.save("tools-pages-square");
    // There is no fixture here, so root is detached while the strip and the project still exist.
    screen.window().setRootViewController(nullptr);
}

TEST(PagesStrip, BesideThePageTheyAreAColumn) {
    const TemporaryHome home;
    ScreenDriver screen({1366, 768});
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    const auto project = make<Project>("column", Date());
    project->loadModels();
    for (int page = 1; page < 9; ++page)
        project->addPage();
    project->currentPage = 0;
    const auto column = make<CarouselToolbarController>();
    column->isColumn = true;
    column->setProject(project);
    root->addChild(column);
    root->view()->addSubview(column->view());
    column->view()->setFrame({1274, 58, CarouselToolbarController::columnWidth, 634});
    screen.wait(0.5);
    screen.tap("3");
    screen.wait(0.5);
    EXPECT_EQ(project->currentPage, 2);
    EXPECT_FALSE(screen.shows("Delete page")) << "a click on the open page does nothing";
    screen.tap("3");
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Delete page"));

    screen.openMenu("2");
    screen.wait(0.5);
    EXPECT_EQ(project->currentPage, 1) << "the menu is about the page that it opens";
    screen.save("tools-pages-column");
    screen.tap("Delete page");
    screen.wait(1);
    EXPECT_EQ(project->numberOfPages, 8);

    const auto first = project->model(0);
    const CGPoint from = screen.find("1")->convertTo(nullptr, CGPoint{10, 5});
    // The hold comes before any move, so this counts as dragging a page and not as scrolling. Ten
    // moves of 25 take it 250 points down, from index 0 to index 2.
    screen.touchDown(from);
    screen.wait(0.5);
    for (int step = 1; step <= 10; ++step) {
        screen.moveTo(from + CGPoint{0, step * 25.0});
        screen.wait(0.05);
    }
    screen.touchUp();
    screen.wait(1);
    const auto pages = project->models();
    EXPECT_EQ(std::ranges::find(pages, first) - pages.begin(), 2);

    // Undo moves them, too.
    for (const auto& page : pages)
        page->pageThumbnail = plain(page == first ? 0.5 : 0);
    // The moved page is now the only one with hue 0.5, and it goes from index 2 back to the front.
    // Hue 0.5 reads as 180 degrees, while the others read 0, so the pixel 40 points above label 1
    // tells which page is on top.
    project->movePage(2, 0);
    screen.wait(1);
    const CGPoint top = screen.placeOf("1") - CGPoint{0, 40};
    EXPECT_NEAR(screen.picture(1).pixelColor(int(top.x), int(top.y)).hue(), 180, 5);
    screen.window().setRootViewController(nullptr);
}
