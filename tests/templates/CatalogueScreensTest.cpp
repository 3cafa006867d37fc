/*
 * Walks through the catalogue's screens as a person would, by tapping, typing and scrolling,
 * against the running backend. Each test shows one view in the fixture's window, lets time pass
 * until contents have come, then checks the texts in sight and saves pictures on the way. The
 * backend is shared by the program, so trouble caused in one test has to be taken back.
 */
#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/FeedView.h"
#include "Vantile/templates/HueSlider.h"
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
    // Also runs when a test has failed halfway, so the next one does not inherit its trouble.
    ~CatalogueScreens() override { Catalogue::trouble(); }

    void show(const View& view) {
        screen.window().setRootViewController(make<UIHostingController>(view));
        screen.load(2);
    }

    CatalogueScreen screen;
};

// The search field and the home view are given the same text, so typing changes what the home
// shows.
struct HomeTab {
    struct State : ObservableObject {
        Published<QString> text;
    };
    View body(const Ref<State>& s) const {
        return NavigationStack(onBlack(View(TemplatesHomeView{s->text}).searchable(s->text, "search.placeholder")));
    }
};

TEST_F(CatalogueScreens, TheHomeHasSectionsAndFindsInPlace) {
    // Has to come before the view is shown, or the first request would succeed.
    Catalogue::trouble(u"fail=feed/get"_s);
    show(HomeTab());
    EXPECT_TRUE(screen.until([&] { return screen.shows("The templates are out of reach. Try again in a while."); }));
    screen.save("templates-failed");
    Catalogue::trouble();
    screen.tap("Try again");
    EXPECT_TRUE(screen.until([&] { return screen.shows("🌿 Quiet days"); }));
    screen.load(2);
    screen.save("templates-home");

    screen.tap("Search templates");
    screen.type(u"coffee"_s);
    // Waits for a section to go, since the found templates replace the sections in place.
    EXPECT_TRUE(screen.until([&] { return !screen.shows("🌿 Quiet days"); }));
    screen.load(2);
    screen.save("templates-home-found");
    // Selects the old text, so that typing replaces it instead of adding to it.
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
    // Tags belong to the empty search; they make way for results and return when the field is
    // cleared.
    EXPECT_FALSE(screen.shows("Tags"));
    screen.save("templates-search-found");
    screen.tap("Find templates");
    screen.shortcut('a');
    screen.press(UIKey::Code::backspace);
    screen.load(1);
    EXPECT_TRUE(screen.shows("Tags"));

    screen.tap("Color");
    screen.load(2);
    screen.save("templates-colors");
    screen.drag({100, 121}, {120, 0});
    screen.load(3);
    screen.save("templates-colors-blue");
}

TEST_F(CatalogueScreens, TheStripRunsFromBlackThroughAllHuesToWhite) {
    struct Model : ObservableObject {
        Published<UIColor> color = UIColor::hsb(0.5, 1, 1);
    };
    const auto model = make<Model>();
    // The place and size of the strip in the window. The middle of the thumb can only reach from
    // left + 14 to left + 286.
    constexpr double left = 45, width = 300, thumb = 28;
    show(View(HueSlider{model->color}).frame(width, 24));
    screen.save("templates-strip");
    // Parts of the thumb's way with the colour expected there: greys at both ends, full hues
    // between them.
    for (const auto& [part, color] : std::vector<std::pair<double, UIColor>>{{0, UIColor::black()},
                                                                             {0.06, UIColor::gray(0.14)},
                                                                             {0.29, UIColor::hsb(0.25, 1, 1)},
                                                                             {0.46, UIColor::hsb(0.5, 1, 1)},
                                                                             {0.9, UIColor::gray(0.8)},
                                                                             {1, UIColor::white()}}) {
        // For part 0.29 this is 45 + 14 + 0.29 * 272 = 137.88.
        screen.tap({left + thumb / 2 + part * (width - thumb), 422});
        for (const auto component : {&UIColor::red, &UIColor::green, &UIColor::blue})
            EXPECT_NEAR((model->color.get().*component)(), (color.*component)(), 0.02) << part;
    }
}

TEST_F(CatalogueScreens, TheFeedGoesOn) {
    show(FeedView());
    screen.save("templates-feed");
    const Ref<UIScrollView> grid = screen.scrollViewAt({195, 400});
    // The height of the contents before any scrolling. An offset beyond it can only be reached
    // once more cards have been added below.
    const double first = grid->contentSize().height;
    EXPECT_TRUE(screen.until([&] {
        // On a busy computer a page may come too late for the clock of tests; the next card in sight asks again.
        screen.wheel({195, 400}, {0, -900});
        // Further down than the step before went up, so each round gains up to 600 while cards
        // leave the sight and come back.
        screen.wheel({195, 400}, {0, 1500});
        return grid->contentOffset().y > first;
    }));
    screen.load(1);
    screen.save("templates-feed-far");
}

} // namespace
