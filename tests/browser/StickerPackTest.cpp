/*
 * Drives the screens of a sticker pack and a background pack with taps, then checks what reached
 * the pasteboard, the editor handler and the pack's own tint. The first test presents the pack
 * screens itself over a plain root, while the second goes through MainViewController::openItem.
 * Both take their packs from the shared ItemsManager, and the waits between steps let a screen and
 * its pictures arrive before the next tap or saved picture relies on them.
 */
#include "Vantile/browser/MainViewController.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/Items.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/stickers/StickerPackViewController.h"
#include "platform/ui/UIPasteboard.h"
#include "tests/browser/MainScreen.h"
#include "tests/toolbars/Pictures.h"

TEST(StickerPack, AStickerIsCopiedAndABackgroundBeginsAProject) {
    const TemporaryHome home;
    CatalogueScreen screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    const auto& items = *ItemsManager::shared()->items.get();
    // Returns the controller it has presented, so that a caller can wait for its pictures or give
    // it a handler.
    const auto open = [&](const Ref<ItemModel>& pack) {
        const auto shown = make<StickerPackViewController>(pack);
        shown->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
        root->present(shown, false);
        screen.wait(0.5);
        waitForPictures(shown->view());
        return shown;
    };
    const auto stickers = open(items.stickers.front());
    screen.save("sticker-pack");
    screen.tap("square.grid.2x2.fill");
    screen.tap("Garden/butterfly.png");
    screen.wait(0.7);
    waitForPictures(stickers->view());
    EXPECT_TRUE(UIPasteboard::general().hasImages());
    screen.save("sticker-copied");
    screen.press(UIKey::Code::escape);
    screen.wait(1);

    // Stays empty until the handler runs during the tap on "New project", so a handler that is not
    // called fails the comparison at the end.
    Ref<ItemModel> chosen;
    open(items.backgrounds.front())->openEditorHandler = [&](const Ref<ItemModel>& background) { chosen = background; };
    screen.save("background-pack");
    screen.tap("SoftLight/peach.webp");
    screen.tap("New project");
    EXPECT_EQ(chosen, items.backgrounds.front()->members().front());
}

TEST(StickerPack, AllItsStickersTakeAColorAndMixItInOneWay) {
    const TemporaryHome home;
    CatalogueScreen screen;
    const auto root = make<MainViewController>();
    screen.window().setRootViewController(root);
    const auto pack = ItemsManager::shared()->items->stickers.front();
    root->openItem(pack);
    screen.wait(1);
    screen.tap("Color");
    screen.wait(0.6);
    // Tapped at a point and not by name, so this depends on where the panel lays out its colors.
    screen.tap({286, 328}); // red
    screen.wait(0.3);
    waitForPictures(screen.find("Garden/butterfly.png"));
    screen.save("sticker-pack-color");
    // Fatal, because the next line reads through the tint.
    ASSERT_TRUE(pack->tintColor());
    EXPECT_EQ(pack->tintColor()->blendMode, CGBlendMode::normal);
    screen.tap("Blend mode");
    screen.wait(0.3);
    screen.tap("Multiply");
    screen.save("sticker-pack-blend");
    EXPECT_EQ(pack->tintColor()->blendMode, CGBlendMode::multiply);
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    waitForPictures(root->presentedViewController()->view());
    screen.save("sticker-pack-colored");
    // Multiplying takes the product of each channel, so a red with little blue darkens the blue of
    // whatever it covers: 200 in the petal and 50 in the tint give 200 * 50 / 255, about 39.
    const QColor petal = screen.picture(1).pixelColor(290, 200);
    EXPECT_LT(petal.blue(), 60);
}
