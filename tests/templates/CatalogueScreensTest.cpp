#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/FeedView.h"
#include "Vantile/templates/SearchView.h"
#include "Vantile/templates/TemplatesHomeView.h"
#include "platform/declarative/Navigation.h"
#include "platform/declarative/UIHostingController.h"
#include "tests/templates/Catalogue.h"
#include "tests/templates/CatalogueScreen.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct CatalogueScreens : testing::Test {
    ~CatalogueScreens() override { Catalogue::trouble(); }

    void show(const View& view) {
        screen.window().setRootViewController(make<UIHostingController>(view));
        screen.load(2);
    }

    CatalogueScreen screen;
};

struct HomeTab {
    struct State : ObservableObject {
        Published<QString> text;
    };
    View body(const Ref<State>& s) const {
        return NavigationStack(onBlack(View(TemplatesHomeView{s->text}).searchable(s->text, "search.placeholder")));
    }
};

TEST_F(CatalogueScreens, TheHomeHasSectionsAndFindsInPlace) {
    Catalogue::trouble(u"fail=feed/get"_s);
    show(HomeTab());
    EXPECT_TRUE(screen.shows("The templates are out of reach. Try again in a while."));
    screen.save("templates-failed");
    Catalogue::trouble();
    screen.tap("Try again");
    screen.load(2);
    EXPECT_TRUE(screen.shows("🌿 Quiet days"));
    screen.save("templates-home");

    screen.tap("Search templates");
    screen.type(u"coffee"_s);
    screen.load(3);
    EXPECT_FALSE(screen.shows("🌿 Quiet days"));
    screen.save("templates-home-found");
    screen.shortcut('a');
    screen.type(u"zzz"_s);
    EXPECT_TRUE(screen.until([&] { return screen.shows("Nothing found"); }));
    screen.save("templates-home-nothing");
    screen.shortcut('a');
    screen.press(UIKey::Code::backspace);
    screen.load(1);
    EXPECT_TRUE(screen.shows("🌿 Quiet days"));

    screen.tap("Formats");
    screen.load(1);
    screen.save("templates-formats");
    screen.tap("1:1");
    screen.load(2);
    EXPECT_TRUE(screen.shows("Results"));
    screen.save("templates-results");
}

TEST_F(CatalogueScreens, TheSearchProposesAndTakesColours) {
    show(SearchView());
    screen.save("templates-search");
    screen.tap("Quiet days");
    screen.load(2);
    EXPECT_FALSE(screen.shows("Popular tags"));
    screen.save("templates-search-found");
    screen.tap({100, 70});
    screen.shortcut('a');
    screen.press(UIKey::Code::backspace);
    screen.load(1);
    EXPECT_TRUE(screen.shows("Popular tags"));

    screen.tap("Color");
    screen.load(2);
    screen.save("templates-colors");
    screen.drag({100, 118}, {120, 0});
    screen.load(3);
    screen.save("templates-colors-blue");
}

TEST_F(CatalogueScreens, TheFeedGoesOn) {
    show(FeedView());
    screen.save("templates-feed");
    for (int i = 0; i < 8; ++i) {
        screen.wheel({195, 400}, {0, 600});
        screen.load(1);
    }
    screen.save("templates-feed-far");
}

} // namespace
