// The catalogue in a wide window.

#include "Vantile/templates/MainTabView.h"
#include "Vantile/templates/TemplateSectionView.h"
#include "Vantile/templates/TemplatesFavoritesManager.h"
#include "Vantile/templates/TemplatesNetworkManager.h"
#include "platform/declarative/Navigation.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/declarative/declarative.h"
#include "tests/support/WaitFor.h"
#include "tests/templates/Catalogue.h"
#include "tests/templates/CatalogueScreen.h"

using namespace Qt::StringLiterals;

// Works out where each card of a row should be from the sizes of the projects, clicks there, and
// checks by the heart that this very card has opened. A row that laid out its cards differently
// would open a neighbour.
TEST(WideTemplates, AClickOpensTheCardThatWasClicked) {
    const auto projects = waitFor(TemplatesNetworkManager::shared()->fetchRandomProjects(14, true));
    ASSERT_GE(projects.size(), 10U);
    const TemplateSection section{TagModel{.id = u"row"_s, .previewProjects = projects}};
    CatalogueScreen screen({1366, 768});
    screen.window().setRootViewController(
        make<UIHostingController>(NavigationStack(ScrollView(TemplateSectionView{section, [] {}}))));
    screen.load(2);

    const auto& favorites = TemplatesFavoritesManager::shared()->favoriteProjectIds;
    // The row begins 20 points in, its cards are 200 high and 12 apart. A square project is 200
    // wide, so the card after it would begin at 20 + 200 + 12 = 232.
    double place = 20;
    for (std::size_t i = 0; i < 10; ++i) {
        const double width = 200 * double(projects[i].width) / double(projects[i].height);
        // Only cards 6 to 10 are clicked, but the widths of the first five have to be added up to
        // know where those are.
        if (i >= 5) {
            const Ref<UIScrollView> row = screen.scrollViewAt({683, 150});
            // Brings the card to the middle of the window, 1366 / 2 = 683, but never scrolls to
            // before the start of the row.
            row->setContentOffset({std::max(place + width / 2 - 683, 0.0), 0});
            screen.load(0.5);
            // Reads the offset again instead of using the one asked for, so the click fits
            // wherever the row came to rest.
            screen.tap({place + width / 2 - row->contentOffset().x, 150});
            screen.load(1.5);
            // What is like it is looked at, and left again.
            if (i == 7) {
                screen.tap("More like this");
                screen.load(1);
                screen.press(UIKey::Code::escape);
                screen.load(1);
                // Going narrow and wide again must not change which template is open, and the
                // heart below checks that.
                screen.resize({900, 700});
                screen.load(1);
                screen.resize({1366, 768});
                screen.load(1);
            }
            screen.tap("heart");
            EXPECT_TRUE(favorites->contains(projects[i].id)) << "card " << i + 1;
            screen.tap("heart");
            screen.press(UIKey::Code::escape);
            screen.load(1);
        }
        place += width + 12;
    }
}

// In a wide window the tabs and the search share the top row. At 390 points the tabs move to the
// bottom, so "Feed" is below 700 of 844. The typed text has to survive both changes of layout.
TEST(WideTemplates, TheTopRowHasTheTabsTheSearchAndTheWayOut) {
    CatalogueScreen screen({1366, 768});
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    root->present(makeTemplatesController([](const Ref<Project>&) {}), true);
    ASSERT_TRUE(screen.until([&] { return screen.shows(u"🌿 Quiet days"_s); }));
    const auto isInTopRow = [&](const char* name) { return screen.placeOf(name).y < 76; };
    EXPECT_TRUE(isInTopRow("Feed"));
    EXPECT_TRUE(isInTopRow("Search templates"));
    screen.tap("Search templates");
    screen.type(u"coffee"_s);
    screen.load(2);
    screen.resize({390, 844});
    screen.load(1);
    EXPECT_TRUE(screen.shows("coffee")) << "what was typed stays";
    EXPECT_GT(screen.placeOf("Feed").y, 700);
    screen.resize({1366, 768});
    screen.load(1);
    EXPECT_TRUE(screen.shows("coffee"));
    for (const char* tab : {"Feed", "For you", "Search", "Favorites"}) {
        screen.tap(tab);
        screen.load(1);
        // The way out is there in each tab, and the last tap shows that it closes the whole
        // controller.
        EXPECT_TRUE(screen.shows("Back")) << tab;
        screen.save((u"wide-"_s + QLatin1String(tab)).toUtf8());
    }
    screen.tap("Back");
    screen.load(1);
    EXPECT_FALSE(root->presentedViewController());
}
