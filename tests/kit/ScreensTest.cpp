/*
 * Tests helpers around screens: whether a controller is modal, which one is on top, how large a
 * picture becomes, and what happens to an exception on a background thread. Real controllers are
 * put in a window and presented without animation, so one short wait is enough. The background
 * test watches the log file instead, because no error reaches the caller.
 */
#include "OrvaneKit/Background.h"
#include "OrvaneKit/Controllers.h"
#include "OrvaneKit/ImageSizes.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UITabBarController.h"
#include "tests/support/ScreenDriver.h"

#include <QFile>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <atomic>

using namespace Qt::StringLiterals;

namespace {

Ref<UIImage> image(int width, int height) {
    // The pixels are left unset, as only the size is looked at.
    return make<UIImage>(make<CGImage>(QImage(width, height, QImage::Format_ARGB32_Premultiplied)));
}

} // namespace

TEST(ScreensTest, onlyTheFirstScreenOfAPresentedStackIsModal) {
    ScreenDriver screen;
    const auto root = make<UIViewController>(), first = make<UIViewController>(), second = make<UIViewController>();
    screen.window().setRootViewController(root);
    const auto stack = make<UINavigationController>(first);
    root->present(stack, false);
    stack->pushViewController(second, false);
    screen.wait(0.1);
    EXPECT_FALSE(isModal(*root));
    EXPECT_TRUE(isModal(*stack));
    EXPECT_TRUE(isModal(*first));
    // It belongs to the presented stack too, but it was pushed, so there is a screen to go back
    // to.
    EXPECT_FALSE(isModal(*second));
}

TEST(ScreensTest, theTopScreenIsFoundThroughTabsStacksAndSheets) {
    ScreenDriver screen;
    const auto first = make<UIViewController>(), second = make<UIViewController>(), sheet = make<UIViewController>();
    const auto stack = make<UINavigationController>(first);
    const auto tabs = make<UITabBarController>();
    tabs->setViewControllers({make<UIViewController>(), stack});
    screen.window().setRootViewController(tabs);
    EXPECT_EQ(topController(), tabs->viewControllers().front());
    tabs->setSelectedViewController(stack);
    stack->pushViewController(second, false);
    EXPECT_EQ(topController(), second);
    // Presented from a controller that is covered by another in its stack. The sheet still counts
    // as the top, and the search goes on into its own stack.
    first->present(make<UINavigationController>(sheet), false);
    screen.wait(0.1);
    EXPECT_EQ(topController(), sheet);
    EXPECT_EQ(topController(sheet), sheet);
}

TEST(ScreensTest, picturesFitTheirViewsAndTargets) {
    const auto view = make<UIImageView>();
    view->setFrame({0, 0, 100, 100});
    EXPECT_EQ(aspectFitImageSize(*view), CGSize());
    view->setImage(image(200, 100));
    EXPECT_EQ(aspectFitImageSize(*view), CGSize(100, 50));
    // Fitting halves 200 x 100 to get the width in. Filling needs the height of 100, so the scale
    // stays 1 and the width sticks out.
    EXPECT_EQ(aspectFillImageSize(*view), CGSize(200, 100));

    // Only the longer side counts.
    EXPECT_EQ(resizedToFit(image(200, 300), {100, 60})->size(), CGSize(40, 60));
    // 60 / 300 = 0.2 makes 60 x 40, although the target is only 10 high.
    EXPECT_EQ(resizedToFit(image(300, 200), {60, 10})->size(), CGSize(60, 40));
}

TEST(ScreensTest, aFailureInTheBackgroundIsOnlyLogged) {
    const QTemporaryDir folder;
    Logging::shared().keepLogs(folder.path());
    // Set on another thread and read here, hence atomic.
    std::atomic<bool> isDone = false;
    Background([] { throw std::runtime_error("no such film"); });
    Background([&] { isDone = true; });
    EXPECT_TRUE(runUntil([&] {
        // Opened anew on each try, because the line may be written at any moment while the test
        // waits.
        QFile log(folder.filePath(u"vantile.log"_s));
        return isDone && log.open(QFile::ReadOnly) && log.readAll().contains("background thread:no such film");
    }));
}
