/*
 * Exercises the editing toolbars through their panels: each test builds an element or a page,
 * presents a toolbar for it in a sheet, then taps, drags, types or presses keys and reads the
 * outcome from the models. Input goes in by label or window coordinate, so waits let an animation
 * end before the next step aims or checks. The fixture supplies a temporary home, a screen and a
 * root controller. Undo is either imitated, by putting an old item back and calling
 * reloadPanels(), or done with the page's own UndoManager.
 */
#include "Vantile/canvas/PreviewTextContainerView.h"
#include "Vantile/catalogue/model/FavoritesManager.h"
#include "Vantile/catalogue/model/Items.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/pictures/PreviewSubtitlesView.h"
#include "Vantile/toolbars/BackdropToolbarController.h"
#include "Vantile/toolbars/makeEditToolbar.h"
#include "platform/foundation/UndoManager.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"
#include "tests/toolbars/Pictures.h"

namespace {

class EditToolbar : public testing::Test {
protected:
    EditToolbar() {
        // The members are built before this body runs, so the temporary home is already there when
        // the manager is dropped. Tests then dereference ItemsManager::shared() without setting
        // it, so it has to come back as a new one.
        ItemsManager::replaceShared(nullptr);
        screen.window().setRootViewController(root);
    }
    ~EditToolbar() override {
        // Root leaves the window while both still exist; the members go only after this body, the
        // home last.
        screen.window().setRootViewController(nullptr);
        ItemsManager::replaceShared(nullptr);
    }

    Ref<EditToolbarController> open(const Ref<PreviewView>& view, ToolbarItems item) {
        root->view()->addSubview(view);
        const auto tools = makeEditToolbar(view, item, false);
        present(tools);
        return tools;
    }
    void present(const Ref<EditToolbarController>& tools) {
        const Ref<UISheetPresentationController> sheet = tools->sheetPresentationController();
        sheet->setDetents(toolbarDetents(tools->preferredHeight()));
        sheet->setSelectedDetentIdentifier("panel");
        sheet->setLargestUndimmedDetentIdentifier("panel");
        root->present(tools, true);
        screen.wait(1);
    }

    const TemporaryHome home;
    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
};

} // namespace

// A step is one report from isModified. A whole gesture, however many moves it takes, has to add
// exactly one, and changing panels must add none, so the count runs from 1 to 5 along with the
// five drags.
TEST_F(EditToolbar, EveryPanelChangesTheElementInOneStep) {
    const auto element = picture();
    const auto view = make<PreviewRenderView>(element);
    view->setFrame({45, 80, 300, 200});
    ASSERT_TRUE(runUntil([&] { return element->thumbnailImage() != nullptr; }));
    const auto settings = element->additionalInfo.get();
    int steps = 0;
    const Token counting = element->isModified.sink([&](bool) { ++steps; });
    const auto tools = open(view, ToolbarItems::corners);

    screen.drag({60, 844 - 200 + 76}, {100, 0});
    screen.wait(0.5);
    EXPECT_GT(settings->cornerRadius, 0.1);
    EXPECT_EQ(steps, 1);
    screen.save("tools-corners");

    screen.tap("Shadow");
    screen.wait(1);
    screen.drag({200, 546}, {60, 0});
    screen.wait(0.5);
    EXPECT_TRUE(settings->shadowEnabled);
    EXPECT_EQ(steps, 2);
    screen.save("tools-shadow");
    screen.tap("Direction");
    screen.wait(0.6);
    screen.drag("Direction of the shadow", {-40, 0});
    screen.save("tools-shadow-direction");
    EXPECT_LT(settings->shadowOffset->width, -10);
    EXPECT_NEAR(settings->shadowOffset->height, 0, 1);
    EXPECT_EQ(steps, 3);
    screen.tap("Back");
    screen.wait(0.6);
    // The same spot as before the dial was opened. It adds a step only if Back has brought the
    // first half of the panel again.
    screen.drag({200, 546}, {-60, 0});
    EXPECT_EQ(steps, 4) << "the softness is there again";

    tools->setCurrentControl(ToolbarItems::blur);
    screen.wait(1);
    screen.drag({195, 844 - 390 + 120}, {-130, 0});
    screen.wait(1);
    EXPECT_EQ(settings->blurInfo->blurType, BlurInfo::BlurType::gaussian);
    EXPECT_EQ(steps, 5);
    waitForPictures(tools->view());
    screen.save("tools-blur");
}

TEST_F(EditToolbar, AClickOnTheDialMakesAShadowThatFallsThere) {
    const auto element = picture();
    const auto view = make<PreviewRenderView>(element);
    view->setFrame({45, 80, 300, 200});
    ASSERT_TRUE(runUntil([&] { return element->thumbnailImage() != nullptr; }));
    open(view, ToolbarItems::shadow);
    screen.tap("Direction");
    screen.wait(0.6);
    const Ref<UIView> dial = screen.find("Direction of the shadow");
    // Converting to nullptr gives window coordinates, which tap() takes. The point is 10 in from
    // the left edge at half height, so the offset must point left with nearly no vertical part.
    const CGRect place = dial->convertTo(nullptr, dial->bounds());
    screen.tap({place.minX() + 10, place.midY()});
    EXPECT_TRUE(element->additionalInfo->shadowEnabled);
    EXPECT_LT(element->additionalInfo->shadowOffset->width, -20);
    EXPECT_NEAR(element->additionalInfo->shadowOffset->height, 0, 1);
}

TEST_F(EditToolbar, ATextGetsAnotherFontItsSettingAndAPlate) {
    const auto& fonts = ItemsManager::shared()->items->textFonts;
    const auto settings = make<ItemAdditionalInfo>();
    settings->currentText = "make a wish";
    const auto element =
        make<EditorPreviewModel>(make<Font>(fonts[3]), settings, CATransform3D(), CGRect(0.1, 0.1, 0.8, 0.3));
    const auto view = make<PreviewTextContainerView>(element);
    view->setFrame({45, 80, 300, 200});
    const auto tools = open(view, ToolbarItems::fonts);
    waitForPictures(tools->view());
    screen.save("tools-fonts");
    // The font's name belongs to a view inside the cell, so the search climbs from there until it
    // meets a ListCell, or runs out of superviews and ends at null. The inner view hides the outer
    // one, which is the text on the page.
    const auto cell = [&](int font) {
        auto view = screen.find(fonts[std::size_t(font)]->localizedName());
        while (view && !as<ListCell>(view))
            view = view->superview();
        return as<ListCell>(view);
    };
    // Keeps the old item itself. Choosing a font has to put another item in its place; were this
    // one changed instead, assigning it again below would not bring font 3 back.
    const Ref<ItemIdentifiable> before = element->item;
    screen.tap(fonts[5]->localizedName());
    screen.wait(0.5);
    EXPECT_EQ(as<Font>(element->item.get())->fontID, fonts[5]->id);
    element->item = before;
    tools->reloadPanels();
    EXPECT_TRUE(cell(3)->isSelected()) << "as undo does";
    EXPECT_FALSE(cell(5)->isSelected());
    screen.tap(fonts[5]->localizedName());

    screen.tap("Align");
    screen.wait(1);
    screen.save("tools-align");
    screen.tap("textCase");
    EXPECT_EQ(settings->finalText.get(), "MAKE A WISH");

    // The order matters: textBackground comes last and stays open, and the drag after the loop is
    // meant for its panel.
    for (const auto& [panel, name] :
         {std::pair(ToolbarItems::color, "tools-color"), std::pair(ToolbarItems::textPath, "tools-path"),
          std::pair(ToolbarItems::textBackground, "tools-plate")}) {
        tools->setCurrentControl(panel);
        screen.wait(1);
        screen.save(name);
    }
    screen.drag({200, 546}, {60, 0});
    EXPECT_FALSE(settings->textBackgroundInfo->color.isClear());

    // Each list is searched by itself.
    const auto show = [&](ToolbarItems panel) {
        tools->setCurrentControl(panel);
        screen.wait(1);
    };
    show(ToolbarItems::fonts);
    // The query hides font 0 in this list alone. The mask panel then has a search of its own, and
    // on the way back font 0 is there again, so the query does not survive the change of panels.
    screen.tap("Search fonts");
    screen.type("pac");
    screen.wait(1);
    EXPECT_FALSE(screen.shows(fonts[0]->localizedName()));
    tools->setCurrentControl(ToolbarItems::alignment);
    screen.wait(0.1);
    screen.save("tools-align-coming");
    show(ToolbarItems::mask);
    screen.save("tools-mask");
    EXPECT_TRUE(screen.shows("Search stickers"));
    show(ToolbarItems::fonts);
    EXPECT_TRUE(screen.shows("Search fonts"));
    EXPECT_TRUE(screen.shows(fonts[0]->localizedName()));
}

TEST_F(EditToolbar, ATextKeepsItsColorInAnotherFont) {
    const auto& fonts = ItemsManager::shared()->items->textFonts;
    const Gradient red(UIColor(1, 0, 0));
    // Gives font 5 a remembered colour that could wrongly pass to a text which only changes its
    // font.
    fonts[5]->saveTintColor(red);
    // Two texts: one black, one with no colour at all. No colour counts as a choice too, so the
    // second must stay empty and not turn red.
    for (const std::optional<Gradient>& color :
         {std::optional(Gradient(UIColor::black())), std::optional<Gradient>()}) {
        const auto settings = make<ItemAdditionalInfo>();
        settings->currentText = "make a wish";
        const auto element = make<EditorPreviewModel>(make<Font>(fonts[3], color), settings, CATransform3D(),
                                                      CGRect(0.1, 0.1, 0.8, 0.3));
        const auto tools = open(make<PreviewTextContainerView>(element), ToolbarItems::fonts);
        screen.tap(fonts[5]->localizedName());
        screen.wait(0.5);
        ASSERT_EQ(as<Font>(element->item.get())->fontID, fonts[5]->id);
        EXPECT_EQ(as<Font>(element->item.get())->tintColor.get(), color);
        tools->dismiss(false);
        screen.wait(0.5);
    }
    EXPECT_EQ(fonts[5]->tintColor(), red) << "new texts have it";
}

TEST_F(EditToolbar, TheStyleOfCaptionsHasTheirSideAndCase) {
    const auto settings = make<ItemAdditionalInfo>();
    const auto captions =
        make<Subtitles>(std::vector{make<SubtitleSegment>("Night", 0, 1, SubtitleSegmentBreakMode::auto_)}, 1);
    // Ties the captions to the element. The toolbar is opened for the element, but each change
    // must also reach captions->style: the case is checked in both places, and so is the font's
    // alignment.
    settings->subtitles = captions;
    const auto element =
        make<EditorPreviewModel>(captions->style->font.get(), settings, CATransform3D(), CGRect(0, 0.4, 1, 0.2));
    open(make<PreviewSubtitlesView>(element), ToolbarItems::alignment);
    screen.tap("textCase");
    EXPECT_EQ(settings->textCase, TextCase::uppercase);
    EXPECT_EQ(captions->style->textCase, TextCase::uppercase);
    screen.tap("text.alignright");
    EXPECT_EQ(as<Font>(element->item.get())->alignment, NSTextAlignment::right);
    EXPECT_EQ(captions->style->font->alignment, NSTextAlignment::right);
}

TEST_F(EditToolbar, AnyColorIsChosenAboveThePanel) {
    const auto element = picture();
    const auto view = make<PreviewRenderView>(element);
    view->setFrame({45, 80, 300, 200});
    const auto tools = open(view, ToolbarItems::color);
    screen.tap("color wheel");
    screen.wait(1);
    screen.save("tools-color-wheel");
    EXPECT_TRUE(tools->presentedViewController());
}

TEST_F(EditToolbar, AStickerGivesWayToAnotherOne) {
    const auto& packs = ItemsManager::shared()->items->stickers;
    const auto element = make<EditorPreviewModel>(make<Sticker>(packs[0]->stickers[0]), make<ItemAdditionalInfo>(),
                                                  CATransform3D(), CGRect(0.1, 0.1, 0.4, 0.3));
    const auto view = make<PreviewRenderView>(element);
    view->setFrame({95, 80, 200, 200});
    const auto tools = open(view, ToolbarItems::stickers);
    waitForPictures(tools->view());
    screen.save("tools-sticker");
    const Ref<ItemIdentifiable> before = element->item;
    screen.tap("Garden/cherry-blossom.png");
    screen.wait(0.5);
    EXPECT_NE(as<Sticker>(element->item.get())->stickerID, packs[0]->stickers[0]->stickerId);

    // Undo brings another kind of sticker, which has other tools.
    const auto photo = make<Sticker>(make<StickerModel>("photoSticker", "photoSticker"));
    // After each exchange reloadPanels() has to fit the tools to the present item: Photo appears
    // with this sticker, and photoStickers must be gone from availableControls() once the old one
    // is back.
    element->item = photo;
    tools->reloadPanels();
    EXPECT_TRUE(screen.shows("Photo"));
    element->item = before;
    tools->reloadPanels();
    screen.wait(1);
    EXPECT_EQ(std::ranges::count(tools->availableControls(), ToolbarItems::photoStickers), 0);
    EXPECT_TRUE(screen.shows("Garden/cherry-blossom.png"));
}

TEST_F(EditToolbar, APageGetsABackdropAnotherOneAndNone) {
    const auto page = make<EditorModel>();
    page->undoManager = make<UndoManager>();
    const auto tools = make<BackdropToolbarController>(page, ToolbarItems::backdrops);
    // Reads the item afresh at each call, because choices and undo change what the page holds. It
    // needs a backdropModel, so it is not called before the first choice or after Clear.
    const auto backdrop = [&] { return as<Backdrop>(page->backdropModel->item.get()); };
    present(tools);
    waitForPictures(tools->view());
    screen.save("tools-backdrops");
    EXPECT_FALSE(screen.shows("Blur"));

    screen.tap("Colors / Gradients");
    screen.wait(1);
    screen.save("tools-backdrop-colors");
    screen.tap({165, 844 - 390 + 150});
    screen.wait(0.5);
    // Held to tell later whether choosing a picture reuses this element or makes another. Its
    // normalised frame of 1 by 1 covers the whole page.
    const Ref<EditorPreviewModel> element = page->backdropModel;
    ASSERT_TRUE(element);
    EXPECT_NEAR(element->normFrame->width(), 1, 1e-9);
    EXPECT_NEAR(element->normFrame->height(), 1, 1e-9);
    const auto color = backdrop()->gradient.get();
    ASSERT_TRUE(color);
    // The toolbar works on the page model without a view. This one shows the backdrop so that its
    // pixels can be read below.
    const auto view = make<PreviewRenderView>(element);
    view->setFrame({105, 40, 180, 320});
    root->view()->addSubview(view);
    screen.tap("Back");
    screen.wait(1);
    screen.save("tools-backdrop-color-chosen");

    screen.tap("SoftLight/peach.webp");
    screen.wait(1);
    screen.save("tools-backdrop-chosen");
    EXPECT_EQ(page->backdropModel.get(), element);
    ASSERT_TRUE(backdrop()->packID);
    page->undoManager->undo();
    screen.wait(0.5);
    EXPECT_EQ(backdrop()->gradient.get(), color);
    page->undoManager->redo();
    const Ref<UIView> chosen = screen.find("SoftLight/peach.webp");
    tools->reloadPanels();
    screen.wait(0.5);
    EXPECT_EQ(screen.find("SoftLight/peach.webp"), chosen) << "the list stays where it was";

    screen.tap("Color");
    screen.wait(1);
    screen.tap({165, 844 - 390 + 150});
    screen.wait(0.5);
    screen.save("tools-backdrop-tint");
    // The item and its item model have to agree through undo and redo; clearing only the item
    // would leave the colour behind in the pack.
    const auto tint = backdrop()->tintColor.get();
    EXPECT_TRUE(tint);
    EXPECT_EQ(backdrop()->itemModel()->tintColor(), tint);
    page->undoManager->undo();
    screen.wait(0.5);
    EXPECT_FALSE(backdrop()->itemModel()->tintColor()) << "nor does its pack keep it";
    page->undoManager->redo();
    screen.wait(0.5);
    EXPECT_EQ(backdrop()->itemModel()->tintColor(), tint);
    // The view spans x 105 to 285 and y 40 to 360, so (195, 200) is its very middle.
    const auto seen = [&] { return screen.picture(1).pixel(195, 200); };
    const QRgb covered = seen();
    // The picture shines through.
    screen.tap("Blend mode");
    screen.wait(1);
    screen.tap("Multiply");
    screen.wait(0.5);
    screen.save("tools-backdrop-blend");
    EXPECT_NE(seen(), covered);

    // Opens the blur panel and reads one pixel of its samples, at y = 844 - 390 + 120 = 574. The
    // pictures must be complete first, or two readings could differ for want of drawing alone.
    const auto sampleOfBlur = [&](const char* name) {
        tools->setCurrentControl(ToolbarItems::blur);
        screen.wait(1);
        waitForPictures(tools->view());
        screen.save(name);
        return screen.picture(1).pixel(340, 844 - 390 + 120);
    };
    const QRgb sample = sampleOfBlur("tools-backdrop-blur");
    tools->setCurrentControl(ToolbarItems::backdrops);
    screen.wait(1);
    screen.tap("SoftLight/mint.webp");
    screen.wait(1);
    EXPECT_NE(sampleOfBlur("tools-backdrop-blur-other"), sample) << "samples show what is there now";
    tools->setCurrentControl(ToolbarItems::backdrops);
    screen.wait(1);
    screen.tap("SoftLight/lilac.webp");
    screen.wait(1);
    screen.save("tools-backdrop-other");
    screen.tap("Clear");
    screen.wait(1);
    EXPECT_FALSE(page->backdropModel.get());
    EXPECT_TRUE(screen.shows("Colors / Gradients"));
    EXPECT_FALSE(screen.shows("Blur"));
}

TEST_F(EditToolbar, AColorIsTakenFromThePage) {
    const auto element = picture();
    const auto view = make<PreviewRenderView>(element);
    view->setFrame({45, 80, 300, 200});
    root->view()->addSubview(view);
    const auto tools = makeEditToolbar(view, ToolbarItems::color, false);
    // Red above, blue below.
    tools->pagePicture = [] {
        CGContext context(90, 160);
        context.fill({0, 0, 90, 80}, UIColor(1, 0, 0));
        context.fill({0, 80, 90, 80}, UIColor(0, 0, 1));
        return make<UIImage>(context.makeImage());
    };
    present(tools);
    screen.save("tools-color-eyedropper");
    const auto tint = [&] { return as<Sticker>(element->item.get())->tintColor.get(); };

    screen.tap("eyedropper");
    screen.wait(1);
    screen.drag({100, 700}, {0, -200});
    screen.save("eyedropper");
    screen.tap("Done");
    screen.wait(1);
    EXPECT_EQ(tint(), Gradient(UIColor(1, 0, 0)));
    screen.openMenu("eyedropper");
    screen.wait(0.5);
    screen.tap("Keep this color");
    screen.wait(0.5);
    EXPECT_EQ(FavoritesManager::favoriteColors(), std::vector{Gradient(UIColor(1, 0, 0))});

    // Beside the picture there is no colour to take.
    screen.tap("eyedropper");
    screen.wait(1);
    // The tap lands on blue, then the drag goes 400 down, to y = 1000, far past the picture. Done
    // must refuse to close there.
    screen.tap({195, 600});
    screen.drag({195, 600}, {0, 400});
    screen.tap("Done");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Done"));
    // Back on blue. The place belongs to the picture and not to the window, so after the resize
    // Done still has to give blue.
    screen.tap({195, 600});
    // It stays on its colour in a window of another size.
    screen.resize({1000, 844});
    screen.tap("Done");
    screen.wait(1);
    EXPECT_EQ(tint(), Gradient(UIColor(0, 0, 1)));

    // The keys do the same, also when they come from a button of the bar or from the list behind.
    using enum UIKey::Code;
    screen.tap("eyedropper");
    screen.wait(1);
    // Tab moves the focus to a button of the bar, and Escape has to close the eyedropper from
    // there too.
    screen.press(tab);
    screen.press(escape);
    screen.wait(1);
    EXPECT_FALSE(screen.shows("Done"));

    screen.tap("eyedropper");
    screen.wait(1);
    // The loupe begins where blue does.
    screen.press(up, true);
    screen.press(enter);
    screen.wait(1);
    EXPECT_EQ(tint(), Gradient(UIColor(1, 0, 0)));

    // The ways in which it mixes show the element itself.
    screen.tap("Blend mode");
    screen.wait(1);
    waitForPictures(tools->view());
    screen.save("tools-blend");
}
