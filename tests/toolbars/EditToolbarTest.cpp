#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/toolbars/EditToolbarController.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/ImageData.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"
#include "tests/toolbars/Pictures.h"

namespace {

class EditToolbar : public testing::Test {
protected:
    EditToolbar() { screen.window().setRootViewController(root); }
    ~EditToolbar() override { screen.window().setRootViewController(nullptr); }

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
    root->view()->addSubview(view);
    ASSERT_TRUE(runUntil([&] { return element->thumbnailImage() != nullptr; }));
    const auto settings = element->additionalInfo.get();
    const auto tools = make<EditToolbarController>(view, ToolbarItems::corners, nullptr);
    const Ref<UISheetPresentationController> sheet = tools->sheetPresentationController();
    sheet->setDetents(toolbarDetents(390));
    sheet->setSelectedDetentIdentifier("panel");
    int steps = 0;
    const Token counting = element->isModified.sink([&](bool) { ++steps; });
    root->present(tools, true);
    screen.wait(1);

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
