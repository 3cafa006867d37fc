/*
 * Tries the first screen as a person uses it: searching, filtering, marking favorites, carrying
 * them about and pressing its buttons. Each test has its own TemporaryHome, declared before the
 * screen so that it outlives it. Where only requests matter, MainScreen notes them in its host;
 * where another screen has to open for real, a MainViewController takes its place.
 */
#include "tests/browser/MainScreen.h"

#include "Vantile/browser/MainViewController.h"
#include "Vantile/catalogue/model/FavoritesManager.h"
#include "Vantile/catalogue/model/Items.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerPackModel.h"

using namespace Qt::StringLiterals;

namespace {

TEST(MainScreen, SearchAFontMarkItAndFindItAfterARestart) {
    const TemporaryHome home;
    {
        // The first screen lives only in this block. Its end drops the ItemsManager while the home
        // stays, so the second screen can know of the heart only from what was stored.
        MainScreen screen;
        screen.save("main");
        EXPECT_TRUE(screen.shows(u"Marck Script"_s)) << screen.text().toStdString();
        screen.tap("magnifyingglass");
        screen.wait(0.6);
        screen.type(u"pacif"_s);
        screen.settle();
        screen.save("main-search");
        EXPECT_FALSE(screen.shows(u"Marck Script"_s));
        screen.tap("heart");
        screen.tap("xmark");
        screen.wait(0.6);
        EXPECT_TRUE(screen.shows(u"Marck Script"_s)) << "closing the search shows everything again";
    }
    MainScreen screen;
    screen.tap("Favorites");
    screen.settle();
    screen.save("main-favorites");
    EXPECT_TRUE(screen.shows(u"Pacifico"_s));
    screen.tap("Pacifico");
    // The log belongs to the second screen's host, so it holds this one tap and nothing from
    // before the restart.
    EXPECT_EQ(screen.host->log, QStringList{u"Pacifico"_s});
}

TEST(MainScreen, EscEndsTheSearchAndNothingOpensOverAnotherScreen) {
    const TemporaryHome home;
    CatalogueScreen screen;
    // The noting host presents nothing, so this test needs the real controller.
    const auto root = make<MainViewController>();
    screen.window().setRootViewController(root);
    screen.settle();
    screen.tap("magnifyingglass");
    screen.wait(0.6);
    screen.type(u"pacif"_s);
    screen.settle();
    EXPECT_FALSE(screen.shows(u"Marck Script"_s));
    screen.press(UIKey::Code::escape);
    screen.settle();
    EXPECT_TRUE(screen.shows(u"Marck Script"_s));

    screen.tap("gear");
    screen.wait(1);
    const auto settings = root->presentedViewController();
    ASSERT_TRUE(settings);
    // The settings cover the list, so the item is opened by a direct call, as a download would do
    // when it ends after the person has moved on.
    root->openItem(ItemsManager::shared()->items->stickers.front());
    screen.wait(1);
    EXPECT_FALSE(settings->presentedViewController()) << "its download has ended late";
}

TEST(MainScreen, EachListKeepsItsFilter) {
    const TemporaryHome home;
    MainScreen screen;
    const auto choose = [&](const char* filter) {
        screen.tap("line.3.horizontal.decrease");
        screen.wait(0.5);
        screen.tap(filter);
        screen.wait(0.5);
        screen.settle();
    };
    // The same steps as in choose, written out to take a picture while the menu is open.
    screen.tap("line.3.horizontal.decrease");
    screen.wait(0.5);
    screen.save("main-filter");
    screen.tap("Mine");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows(u"Bring your own fonts"_s)) << screen.text().toStdString();
    screen.save("main-first-start");
    screen.tap("Stickers");
    screen.settle();
    screen.save("main-stickers");
    EXPECT_FALSE(screen.shows(u"In Motion"_s)) << "begins with those that stand still";
    choose("Animated");
    EXPECT_TRUE(screen.shows(u"In Motion"_s)) << screen.text().toStdString();
    screen.tap("Lettering");
    screen.settle();
    screen.save("main-lettering");
    screen.tap("Backdrops");
    screen.settle();
    screen.save("main-backdrops");
    screen.tap("Stickers");
    screen.settle();
    // Fonts were left at "Mine" and stickers at "Animated", with two other lists visited in
    // between. Both must come back as they were left.
    EXPECT_TRUE(screen.shows(u"In Motion"_s));
    screen.tap("Fonts");
    screen.wait(0.1);
    EXPECT_TRUE(screen.shows(u"Bring your own fonts"_s));
}

TEST(MainScreen, TilesAndButtonsAskTheHost) {
    const TemporaryHome home;
    MainScreen screen;
    for (const char* name : {"New project", "Projects", "gear", "mainview.add_font"})
        screen.tap(name);
    // The word is "project" and not "project in folder", so the main screen passes no folder.
    EXPECT_EQ(screen.host->log, (QStringList{u"project"_s, u"projects"_s, u"settings"_s, u"font"_s}));
}

TEST(Favorites, AreCarriedToAnotherPlaceButNeverAboveTheBackdrops) {
    const TemporaryHome home;
    // Stored before the screen is made, so it starts with these favorites. The backdrop stands
    // among the fonts on purpose, as the order below expects it at the front.
    FavoritesManager::setFavoriteFontNames({u"Pacifico"_s, u"Lobster"_s, u"Patterns/leaves.webp"_s, u"Alice"_s});
    MainScreen screen;
    // A long press of 0.7 picks the thing up, then ten small steps carry it: the third stands at
    // 30 percent of the way. The pause before letting go gives the others time to make room.
    const auto carry = [&](const char* what, CGPoint to) {
        const CGPoint from = screen.place(QString::fromLatin1(what));
        screen.touchDown(what);
        screen.wait(0.7);
        for (int step = 1; step <= 10; ++step) {
            screen.moveTo(from + (to - from) * (step / 10.0));
            screen.wait(0.05);
        }
        screen.wait(0.3);
        screen.touchUp();
        screen.wait(0.6);
    };
    screen.tap("Favorites");
    screen.settle();
    screen.save("favorites-with-backdrops");
    const CGPoint first = screen.place(u"Alice"_s), last = screen.place(u"Pacifico"_s);
    carry("Alice", last);
    screen.settle();
    EXPECT_EQ(screen.place(u"Alice"_s), last);
    EXPECT_EQ(screen.place(u"Lobster"_s), first);
    // The fonts are stored the other way round from how they stand: Lobster, Pacifico, Alice on
    // the screen is Alice, Pacifico, Lobster here.
    const auto order = std::vector{u"Patterns/leaves.webp"_s, u"Alice"_s, u"Pacifico"_s, u"Lobster"_s};
    EXPECT_EQ(FavoritesManager::favoriteFontNames(), order);
    // Letting go there must leave the stored order untouched.
    carry("Alice", {200, 340});
    EXPECT_EQ(FavoritesManager::favoriteFontNames(), order);
}

} // namespace
