/*
 * Checks the strip of canvas shapes and the editor for a size of one's own, by mouse and by keys.
 * The fixture opens the toolbar as a sheet over a page that is also its delegate, and the page
 * notes each shape and size it is told. The tests compare that list with what the fields show, so
 * they can tell a choice from a mere edit. Sizes pass from the shape chosen to the fields and,
 * with Done, to the page.
 */
#include "Vantile/toolbars/CanvasToolbarController.h"
#include "platform/ui/UISheetPresentationController.h"
#include "platform/ui/UITextField.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

using namespace Qt::StringLiterals;

namespace {

class Page final : public UIViewController, public CanvasToolbarDelegate {
public:
    void canvasToolbarDidSelect(CanvasType type, CGSize customSize) override { told.emplace_back(type, customSize); }
    std::vector<std::pair<CanvasType, CGSize>> told;
};

class CanvasToolbar : public testing::Test {
protected:
    CanvasToolbar() { screen.window().setRootViewController(page); }
    ~CanvasToolbar() override { screen.window().setRootViewController(nullptr); }

    // The canvas and the original size are set before presenting, because the strip and the first
    // size come from them. The sheet gets a single height, cannot be swiped away, and leaves the
    // page undimmed, for which both identifiers have to be the same.
    void open(CanvasType current, CGSize originalSize = {1080, 1920}) {
        const auto tool = make<CanvasToolbarController>();
        tool->delegate = page;
        tool->currentCanvas = current;
        tool->originalSize = originalSize;
        tool->isModalInPresentation = true;
        const auto sheet = tool->sheetPresentationController();
        sheet->setDetents({UISheetPresentationController::Detent::custom(tool->preferredSize().height, u"strip"_s)});
        sheet->setLargestUndimmedDetentIdentifier(u"strip"_s);
        page->present(tool, true);
        screen.wait(0.5);
    }
    QString typed(const char* field) { return as<UITextField>(screen.find(field))->text(); }
    // Selects the whole text first, so that what is typed takes its place and is not added to it.
    void replace(const char* field, const char* text) {
        screen.tap(field);
        screen.shortcut('a');
        screen.type(text);
    }

    // Declared before the screen, so the home is there first and goes last.
    const TemporaryHome home;
    ScreenDriver screen;
    const Ref<Page> page = make<Page>();
};

} // namespace

TEST_F(CanvasToolbar, AShapeIsChosenOrASizeTyped) {
    using Told = std::pair<CanvasType, CGSize>;
    open(CanvasType::canvas9x16);
    screen.save("canvas-shapes");
    screen.tap("Square");
    // A ready shape is told together with the size known so far, here still that of the media.
    EXPECT_EQ(page->told.back(), Told(CanvasType::canvas1x1, CGSize{1080, 1920}));

    screen.tap("Custom");
    screen.wait(0.5);
    // The size starts from the shape just chosen, with 1920 as its longer side, so a square gives
    // 1920 by 1920.
    EXPECT_EQ(typed("Width") + "x" + typed("Height"), "1920x1920");
    // The shape is kept at first. It has to be let go to make 1920 by 1080 out of a square, and
    // once kept again it makes the height follow: 960 * 1080 / 1920 = 540.
    screen.tap("Keep the shape");
    replace("Height", "1080");
    EXPECT_EQ(typed("Width"), "1920");
    screen.tap("Keep the shape");
    replace("Width", "960");
    EXPECT_EQ(typed("Height"), "540");
    screen.save("canvas-size");

    // One pixel too few, and the page stays as it is.
    replace("Height", "511");
    screen.wait(0.3);
    screen.save("canvas-size-error");
    screen.tap("Done");
    screen.wait(0.5);
    screen.save("canvas-size-alert");
    screen.tap("OK");
    screen.wait(0.5);
    // Done with a side of 511 only brings up an alert. The page has heard of nothing but the
    // square.
    EXPECT_EQ(page->told.size(), 1U);

    replace("Height", "2304");
    screen.tap("Done");
    screen.wait(0.5);
    // With 16 to 9 kept, a height of 2304 gives 2304 * 16 / 9 = 4096.
    EXPECT_EQ(page->told.back(), Told(CanvasType::canvasCustom, CGSize{4096, 2304}));
    EXPECT_FALSE(screen.shows("Width"));

    screen.tap("Custom");
    screen.wait(0.5);
    EXPECT_EQ(typed("Width") + "x" + typed("Height"), "4096x2304");
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Width"));
    screen.save("canvas-size-left");
    screen.tap("Square");
    // The typed size is remembered after a ready shape is chosen, and Escape in the editor has
    // told the page nothing.
    EXPECT_EQ(page->told.back(), Told(CanvasType::canvas1x1, CGSize{4096, 2304}));
}

// 4000 by 3000 is 4 to 3, so with 1920 as the longer side the other is 1920 * 3 / 4 = 1440.
TEST_F(CanvasToolbar, ASizeBeginsWithTheShapeOfTheMedia) {
    open(CanvasType::original, {4000, 3000});
    screen.tap("Custom");
    screen.wait(0.5);
    EXPECT_EQ(typed("Width") + "x" + typed("Height"), "1920x1440");
    page->dismiss(true);
    screen.wait(1);
    EXPECT_FALSE(screen.shows("Width"));
}

TEST_F(CanvasToolbar, TheKeysGoFromFieldToField) {
    open(CanvasType::canvas9x16);
    screen.tap("Custom");
    screen.wait(0.5);
    // Otherwise the width typed first would change the height, and the height then the width.
    screen.tap("Keep the shape");
    screen.tap("Width");
    // Two Tabs lead from one field to the next, as there is another stop between them. Each round
    // first makes sure that the keys have arrived at the field it is about to fill.
    for (const auto& [field, side] : {std::pair("Width", "1200"), {"Height", "1500"}}) {
        ASSERT_TRUE(as<UITextField>(screen.find(field))->isFirstResponder()) << field;
        screen.shortcut('a');
        screen.type(side);
        screen.press(UIKey::Code::tab);
        screen.press(UIKey::Code::tab);
    }
    EXPECT_EQ(typed("Width") + "x" + typed("Height"), "1200x1500");
    // Then come the shapes.
    for (int i = 0; i < 3 && screen.shows("Width"); ++i)
        screen.press(UIKey::Code::tab);
    EXPECT_TRUE(screen.shows("Square"));
}

// Tab puts the focus on the switch. A click on a field or on the switch must then reach it,
// without closing the editor or choosing a shape. All rounds share one page, so its list has to
// stay empty throughout.
TEST_F(CanvasToolbar, AClickAfterTheTabKeyStillReachesTheFields) {
    for (const char* part : {"Width", "Height", "Keep the shape"}) {
        open(CanvasType::canvas9x16);
        screen.tap("Custom");
        screen.wait(0.5);
        screen.press(UIKey::Code::tab);
        ASSERT_TRUE(as<UIView>(screen.find("Keep the shape"))->isFirstResponder());
        screen.tap(part);
        screen.wait(0.5);
        EXPECT_TRUE(screen.shows("Width")) << part;
        EXPECT_TRUE(page->told.empty()) << part;
        page->dismiss(true);
        screen.wait(1);
    }
}

TEST_F(CanvasToolbar, KeysAnswerTheAlertAboutASize) {
    open(CanvasType::canvas9x16);
    screen.tap("Custom");
    screen.wait(0.5);
    screen.tap("Keep the shape");
    replace("Height", "51");
    // Enter in the field brings up the alert, as 51 is too small. While it is there the 7 must not
    // reach the field. Both Enter and Escape close the alert alone, and the editor behind it
    // stays.
    for (const auto answer : {UIKey::Code::enter, UIKey::Code::escape}) {
        screen.press(UIKey::Code::enter);
        screen.wait(0.5);
        ASSERT_TRUE(screen.shows("OK"));
        screen.type("7");
        EXPECT_EQ(typed("Height"), "51");
        screen.press(answer);
        screen.wait(0.5);
        EXPECT_FALSE(screen.shows("OK"));
        EXPECT_TRUE(screen.shows("Height"));
    }
    // The field has the keys again with its cursor at the end, so a single 2 makes 51 into 512.
    screen.type("2");
    EXPECT_EQ(typed("Height"), "512");
}
