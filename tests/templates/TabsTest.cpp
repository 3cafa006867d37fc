/*
 * Drives the templates screen as a user would and checks what its tabs show. The fixture presents
 * the controller on a bare root and waits for the first section, so each test begins with a filled
 * catalogue. Selected tab, project type, admin tab and favorites live in shared stores that
 * outlast a test, so they are put back when the fixture goes. The tests change those stores
 * directly or tap the screen, then let the catalogue load before they look.
 */
#include "Vantile/admin/AdminSessionStore.h"
#include "Vantile/app/AppNavigationStore.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/templates/MainTabView.h"
#include "Vantile/templates/TemplatesFavoritesManager.h"
#include "Vantile/templates/TemplatesNetworkManager.h"
#include "platform/declarative/Text.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/WaitFor.h"
#include "tests/templates/Catalogue.h"
#include "tests/templates/CatalogueScreen.h"

using namespace Qt::StringLiterals;

namespace {

struct Tabs : testing::Test {
    Tabs() {
        // The store is shared, so the tab is chosen before the controller is made and does not
        // depend on what was selected earlier.
        AppNavigationStore::shared()->selectedTab = MainTabSelection::templates;
        screen.window().setRootViewController(root);
        root->present(makeTemplatesController([](const Ref<Project>&) {}), true);
        waitFor("🌿 Quiet days");
    }
    ~Tabs() override {
        Catalogue::trouble();
        forgetFavorites();
        setAdminTab({});
        AppNavigationStore::shared()->lockAdminTab();
        AppNavigationStore::shared()->selectedTab = MainTabSelection::templates;
        TemplatesConfigStore::shared()->currentProjectType = V2ProjectType::template_;
    }

    // Toggling takes a favorite out, so the loop ends when the list is empty. The front is copied
    // first because the toggle removes the very entry it is given.
    static void forgetFavorites() {
        const auto& favorites = TemplatesFavoritesManager::shared();
        while (!favorites->favoriteProjects->empty())
            favorites->toggleFavorite(TemplateProject(favorites->favoriteProjects->front()));
    }
    void waitFor(const char* text) {
        EXPECT_TRUE(screen.until([&] { return screen.shows(QString::fromUtf8(text)); })) << screen.text().toStdString();
    }
    CatalogueScreen screen;
    const Ref<UIViewController> root = make<UIViewController>();
};

TEST_F(Tabs, BeginAnewWithAnotherCatalogue) {
    screen.load(1);
    screen.save("templates-tab-home");
    screen.tap("For you");
    screen.load(2);
    screen.save("templates-tab-for-you");
    screen.tap("Templates");
    screen.tap({100, 250});
    waitFor("Use this template");
    EXPECT_FALSE(screen.shows("Favorites")) << "a template has the whole screen";

    // Another project type closes the open template and brings the tab bar back, though nobody
    // went back by hand.
    TemplatesConfigStore::shared()->currentProjectType = V2ProjectType::fontPair;
    screen.load(1);
    EXPECT_FALSE(screen.shows("Use this template"));
    EXPECT_TRUE(screen.shows("Favorites"));
    screen.press(UIKey::Code::escape);
    EXPECT_FALSE(root->presentedViewController()) << "Esc is a way out of every tab";
}

TEST_F(Tabs, HaveOneForWhoRunsTheCatalogue) {
    AppNavigationStore::shared()->unlockAdminTab(u" kite\n"_s);
    screen.wait(0);
    EXPECT_FALSE(screen.shows("Admin")) << "there is no console";

    setAdminTab([] { return Text(u"The console"_s); });
    // Unlocking counts only once a console is registered, so it is repeated here and the
    // controller is built anew. The user id is trimmed: " kite\n" arrives as "kite".
    AppNavigationStore::shared()->unlockAdminTab(u" kite\n"_s);
    root->dismiss(false);
    root->present(makeTemplatesController({}), false);
    waitFor("The console");
    EXPECT_EQ(AdminSessionStore::shared()->signInPrefillUserId.get(), u"kite"_s);
    AppNavigationStore::shared()->lockAdminTab();
    waitFor("🌿 Quiet days");
    EXPECT_FALSE(screen.shows("Admin"));
}

TEST_F(Tabs, ShowAWholeSection) {
    screen.tap("See all");
    waitFor("Close");
    screen.load(1);
    screen.save("templates-category");
    // Each turn of the wheel is followed by a load, so that further pages can come in before the
    // next one.
    for (int i = 0; i < 4; ++i) {
        screen.wheel({195, 400}, {0, 900});
        screen.load(1);
    }
    screen.save("templates-category-end");
    screen.tap("Close");
    EXPECT_FALSE(screen.shows("Close"));
}

TEST_F(Tabs, KeepFavorites) {
    screen.tap("Favorites");
    EXPECT_TRUE(screen.shows("Click the heart on a template, and it stays here."));
    screen.save("templates-no-favorites");
    const auto& favorites = TemplatesFavoritesManager::shared();
    // The leading colons reach the free function, which the fixture's own waitFor would hide. At
    // most 8 tall templates are kept, so one removal below must leave 7.
    for (const TemplateProject& each : ::waitFor(TemplatesNetworkManager::shared()->fetchRandomProjects(80, true))) {
        // Tall ones, so that there is one in the middle above.
        if (each.height > 1.7 * each.width && favorites->favoriteProjects->size() < 8) favorites->toggleFavorite(each);
    }
    screen.load(2);
    // Holding a card for a second opens its menu, which has the entry that removes it.
    screen.hold({195, 200}, 1);
    screen.wait(0.5);
    screen.save("templates-favorites");
    screen.tap("Remove from favorites");
    screen.load(1);
    EXPECT_EQ(favorites->favoriteProjects->size(), 7u);

    forgetFavorites();
    screen.load(1);
    EXPECT_TRUE(screen.shows("Click the heart on a template, and it stays here."));
}

} // namespace
