#include "Vantile/canvas/PreviewTextContainerView.h"
#include "Vantile/catalogue/model/Items.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/toolbars/makeEditToolbar.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/ImageData.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"
#include "tests/toolbars/Pictures.h"

namespace {

class EditToolbar : public testing::Test {
protected:
    EditToolbar() {
        ItemsManager::replaceShared(nullptr);
        screen.window().setRootViewController(root);
    }
    ~EditToolbar() override {
        screen.window().setRootViewController(nullptr);
        ItemsManager::replaceShared(nullptr);
    }

    Ref<EditToolbarController> open(const Ref<PreviewView>& view, ToolbarItems item) {
        root->view()->addSubview(view);
        const auto tools = makeEditToolbar(view, item, false);
        const Ref<UISheetPresentationController> sheet = tools->sheetPresentationController();
        sheet->setDetents(toolbarDetents(tools->preferredHeight()));
        sheet->setSelectedDetentIdentifier("panel");
        sheet->setLargestUndimmedDetentIdentifier("panel");
        root->present(tools, true);
        screen.wait(1);
        return tools;
    }

    const TemporaryHome home;
    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
};

// A sun over the sea.
Ref<EditorPreviewModel> picture() {
    CGContext context(600, 400);
    context.fill({0, 0, 600, 240}, UIColor(0.95, 0.6, 0.3));
    context.fill(CGPath::oval({360, 60, 120, 120}), UIColor(1, 0.95, 0.8));
    context.fill({0, 240, 600, 160}, UIColor(0.15, 0.3, 0.35));
    const QString kind = QStringLiteral("photoSticker");
    const auto item = make<Sticker>(make<StickerModel>(kind, kind));
    item->serializedImageData = pngData(context.makeImage());
    return make<EditorPreviewModel>(item, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0.1, 0.1, 0.8, 0.3));
}

} // namespace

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

    tools->setCurrentControl(ToolbarItems::blur);
    screen.wait(1);
    screen.drag({195, 844 - 390 + 120}, {-130, 0});
    screen.wait(1);
    EXPECT_EQ(settings->blurInfo->blurType, BlurInfo::BlurType::gaussian);
    waitForPictures(tools->view());
    screen.save("tools-blur");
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
    screen.tap(fonts[5]->localizedName());
    screen.wait(0.5);
    EXPECT_EQ(as<Font>(element->item.get())->fontID, fonts[5]->id);

    screen.tap("Align");
    screen.wait(1);
    screen.save("tools-align");
    screen.tap("textCase");
    EXPECT_EQ(settings->finalText.get(), "MAKE A WISH");

    for (const auto& [panel, name] :
         {std::pair(ToolbarItems::color, "tools-color"), std::pair(ToolbarItems::textPath, "tools-path"),
          std::pair(ToolbarItems::textBackground, "tools-plate")}) {
        tools->setCurrentControl(panel);
        screen.wait(1);
        screen.save(name);
    }
    screen.drag({200, 546}, {60, 0});
    EXPECT_FALSE(settings->textBackgroundInfo->color.isClear());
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
    screen.tap({195, 600});
    screen.wait(0.5);
    EXPECT_NE(as<Sticker>(element->item.get())->stickerID, packs[0]->stickers[0]->stickerId);
}
