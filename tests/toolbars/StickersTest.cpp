/*
 * Tests choosing a symbol, drawing one as a sticker picture and picking a sticker for a mask. The
 * fixture offers a screen with a bare root controller: symbol pickers are presented from it, the
 * sticker panel is laid into its view, and choices come back through callbacks that write to local
 * variables. The shared items manager is dropped before and after each test, so that none is
 * carried over to the next.
 */
#include "Vantile/catalogue/model/Items.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/stickers/StickersView.h"
#include "Vantile/stickers/SymbolPickerView.h"
#include "Vantile/stickers/SymbolSticker.h"
#include "Vantile/toolbars/base/ToolbarHeaderView.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/graphics/CGImage.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"
#include "tests/toolbars/Pictures.h"

using namespace Qt::StringLiterals;

namespace {

class Stickers : public testing::Test {
protected:
    Stickers() {
        // The temporary home is a member and exists by now, so a manager made from here on finds
        // it in place.
        ItemsManager::replaceShared(nullptr);
        screen.window().setRootViewController(root);
        root->view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    }
    ~Stickers() override {
        screen.window().setRootViewController(nullptr);
        // This body runs before the members are destroyed, so the manager is let go while the
        // temporary home is still there.
        ItemsManager::replaceShared(nullptr);
    }

    const TemporaryHome home;
    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
};

} // namespace

TEST_F(Stickers, ASymbolIsSoughtAndChosen) {
    QString chosen;
    const auto open = [&] {
        root->present(makeSymbolPicker({u"tree"_s, [&](const QString& name) { chosen = name; }}), false);
        screen.wait(0.5);
    };
    open();
    screen.save("symbols");
    screen.tap("Search symbols");
    screen.type("heart");
    screen.wait(0.3);
    screen.save("symbols-found");
    // The picker was opened with tree as its symbol, so its absence shows that a search filters
    // out the current choice as well.
    EXPECT_FALSE(screen.shows("tree"));
    // Selects the text in the field, so that what is typed next replaces the old search and is not
    // added to it.
    screen.shortcut('a');
    screen.type("сердеч");
    screen.wait(0.3);
    EXPECT_TRUE(screen.shows("heart")) << "by a word in another language";
    EXPECT_FALSE(screen.shows("tree"));
    screen.shortcut('a');
    screen.type("weather");
    screen.wait(0.3);
    EXPECT_TRUE(screen.shows("sun.max")) << "by its kind";
    screen.shortcut('a');
    screen.type("qqq");
    screen.wait(0.3);
    EXPECT_TRUE(screen.shows("Nothing found"));
    screen.shortcut('a');
    screen.type("heart");
    screen.wait(0.3);
    screen.tap("heart.fill");
    screen.wait(1);
    EXPECT_EQ(chosen, "heart.fill");
    EXPECT_FALSE(screen.shows("Choose a symbol"));
    open();
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    EXPECT_FALSE(screen.shows("Choose a symbol"));
}

TEST_F(Stickers, AMaskIsChosenAmongFilledShapes) {
    for (const bool isForMask : {false, true}) {
        root->present(makeSymbolPicker({.isForMask = isForMask}), false);
        screen.wait(0.5);
        // Without a search, heart.fill is in sight only when a mask is sought. The first picker
        // has to be closed before the second is presented from the same controller.
        EXPECT_EQ(screen.shows("heart.fill"), isForMask);
        screen.tap("Close");
        screen.wait(0.5);
    }
}

TEST_F(Stickers, ASymbolFillsItsPictureAndGetsBolder) {
    const auto area = [](UIImageSymbolWeight weight) {
        const Ref<CGImage> picture = renderSymbolStickerImage(u"arrow.right"_s, weight)->cgImage();
        // The arrow is wider than it is high, and a picture cut to the symbol's shape must be too;
        // a square one would fail.
        EXPECT_GT(picture->width(), picture->height());
        const QImage pixels = picture->pixels();
        // Counts pixels that are at least half opaque, so the faint part of a soft edge does not
        // count as ink.
        qint64 opaque = 0;
        for (int y = 0; y < pixels.height(); ++y)
            for (int x = 0; x < pixels.width(); ++x)
                opaque += qAlpha(pixels.pixel(x, y)) > 127;
        return opaque;
    };
    EXPECT_GT(area(UIImageSymbolWeight::black), 2 * area(UIImageSymbolWeight::thin));
}

TEST_F(Stickers, AMaskIsAStickerNoneOrWhatLiesAroundOne) {
    const auto panel = make<StickersView>(false);
    const auto header = make<ToolbarHeaderView>();
    QStringList told;
    panel->showEmptySticker = true;
    // A null sticker is what the empty cell reports.
    panel->stickerChanged = [&](const Ref<StickerModel>& sticker) { told << (sticker ? "sticker" : "none"); };
    panel->maskStatusChanged = [&](bool isInverted) { told << (isInverted ? "inverted" : "normal"); };
    // The inset equals the header's height of 68, so the panel's contents begin below the header
    // that lies over its top.
    root->setAdditionalSafeAreaInsets({68, 0, 0, 0});
    panel->setFrame({0, 0, 390, 500});
    header->setFrame({0, 0, 390, 68});
    root->view()->addSubview(panel);
    root->view()->addSubview(header);
    panel->setHeaderView(header);
    panel->configureHeader();
    screen.wait(1);
    waitForPictures(panel);
    screen.save("stickers");

    // The name depends on the language, so it is read from the manager. This first pack must hold
    // the butterfly tapped below.
    const QString pack = ItemsManager::shared()->items->stickers.front()->localizedName();
    screen.tap(pack);
    screen.wait(1);
    waitForPictures(panel);
    screen.save("stickers-pack");
    screen.tap("Garden/butterfly.png");
    screen.tap("empty");
    screen.tap("Inverted");
    // One entry for each tap, in order: the butterfly, the empty cell, then the switch to what
    // lies around the shape.
    EXPECT_EQ(told, QStringList({"sticker", "none", "inverted"}));
    screen.tap("Back");
    screen.wait(1);
    EXPECT_TRUE(screen.shows(pack));
    // The empty cell belongs to the page of a pack and not to the list of packs.
    EXPECT_FALSE(screen.shows("empty"));
}
