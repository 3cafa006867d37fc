#include "Vantile/document/EditorModel.h"
#include "Vantile/store/Project.h"
#include "Vantile/toolbars/CarouselToolbarController.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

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

    screen.tap("2");
    screen.wait(0.5);
    screen.tap("Delete page");
    screen.wait(1);
    EXPECT_EQ(project->numberOfPages, 3);
    EXPECT_FALSE(screen.shows("4"));

    screen.tap("Add page");
    screen.wait(1);
    EXPECT_EQ(project->numberOfPages, 4);

    for (const auto& page : project->models())
        page->setCanvasType(CanvasType::canvas1x1, {});
    screen.tap("2");
    screen.wait(1);
    screen.save("tools-pages-square");
    screen.window().setRootViewController(nullptr);
}
