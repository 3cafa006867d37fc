/*
 * Builds the tabbed catalogue and the full-screen controller that shows it.
 * makeTemplatesController() hosts MainTabView in a TemplatesScreen, or, on systems before 17, puts
 * a TemplatesViewController into a navigation controller. body() lists five fixed tabs and adds
 * one for admins if setAdminTab() has supplied its content and it is either unlocked or an admin
 * key is present. The identities of the fixed screens contain the current project type, so a
 * change of type gives them new state.
 */
#include "Vantile/templates/MainTabView.h"

#include "Vantile/admin/AdminSessionStore.h"
#include "Vantile/app/AppNavigationStore.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/FavoritesView.h"
#include "Vantile/templates/FeedView.h"
#include "Vantile/templates/RecommendationsView.h"
#include "Vantile/templates/SearchView.h"
#include "Vantile/templates/TemplatesHomeView.h"
#include "Vantile/templates/TemplatesViewController.h"
#include "platform/declarative/Navigation.h"
#include "platform/declarative/TabView.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/ProcessInfo.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UINavigationController.h"

using namespace Qt::StringLiterals;

namespace {

// Empty until setAdminTab() fills it. As a static inside a function it is made at first use, so it
// can be set whatever the order of initialisation.
std::function<View()>& adminTab() {
    static auto& content = *new std::function<View()>;
    return content;
}

// Another type of projects is another catalogue: its screens begin anew.
QString nameOfScreen(const char* name) {
    // The name keeps the tabs apart and the type keeps the catalogues apart: a raw value of abc
    // with feed gives public-abc-feed.
    const QString type = rawValue(TemplatesConfigStore::shared()->currentProjectType.get());
    return u"public-"_s + type + u'-' + QLatin1String(name);
}

template <class Content>
std::function<View()> screen(const char* name) {
    // The identity is worked out when the screen is built, not when the tabs are listed, so it
    // goes by the type of that moment.
    return [name] { return NavigationStack(WithWayOut{Content()}).id(nameOfScreen(name)); };
}

// Only its first tab has a way out to tap.
class TemplatesScreen final : public UIHostingController {
public:
    using UIHostingController::UIHostingController;

    bool keyPressed(const UIKey& key) override {
        // The hosted views come first, so Escape closes the catalogue only if they have not used
        // it. Other keys are passed on as not handled.
        if (UIHostingController::keyPressed(key)) return true;
        if (key.code == UIKey::Code::escape) dismiss(true);
        return key.code == UIKey::Code::escape;
    }
};

// The search field writes into this state and the home view is built from it. It lies below the
// identity of the stack, so another project type starts with an empty search.
struct HomeTab {
    struct State : ObservableObject {
        Published<QString> searchText;
    };

    View body(const Ref<State>& s) const {
        return onBlack(View(TemplatesHomeView{s->searchText}).searchable(s->searchText, "search.placeholder"));
    }
};

} // namespace

View MainTabView::body() const {
    using enum MainTabSelection;
    const auto home = [] { return NavigationStack(HomeTab()).id(nameOfScreen("templates")); };
    std::vector<std::pair<MainTabSelection, Tab>> tabs{
        {templates,
         {"tab.templates", u"rectangle.portrait.on.rectangle.portrait.angled.fill"_s, home,
          u"rectangle.portrait.on.rectangle.portrait.angled"_s}},
        {feed, {"tab.feed", u"square.grid.2x2.fill"_s, screen<FeedView>("feed"), u"square.grid.2x2"_s}},
        {recommendations,
         {"tab.search.ai", u"sparkles"_s, screen<RecommendationsView>("recommendations"), u"sparkles.outline"_s}},
        {search, {"nav.search", u"magnifyingglass"_s, screen<SearchView>("search")}},
        {favorites, {"tab.favorites", u"heart.fill"_s, screen<FavoritesView>("favorites"), u"heart"_s}},
    };
    const bool isSignedIn = AdminSessionStore::shared()->adminKey.get().has_value();
    const Ref<AppNavigationStore>& navigation = AppNavigationStore::shared();
    if (adminTab() && (navigation->isAdminTabUnlocked || isSignedIn))
        tabs.push_back({admin, {"tab.admin", u"person.badge.key.fill"_s, adminTab(), u"person.badge.key"_s}});
    // Does here what yellow does elsewhere.
    const UIColor orange = UIColor::named(u"systemOrange"_s).withAlphaComponent(0.9);
    return TabView(navigation->selectedTab, tabs, {.chosen = orange, .floor = UIColor::black()})
        .tint(orange)
        .environment(openTemplateProjectFile, openProjectFile);
}

// openProject can be moved in both branches below, because only the chosen one is evaluated.
Ref<UIViewController> makeTemplatesController(OpenTemplateProject openProject) {
    const bool isOlderSystem = ProcessInfo::processInfo().operatingSystemVersion < OperatingSystemVersion{17};
    const Ref<UIViewController> controller =
        isOlderSystem
            ? Ref<UIViewController>(make<UINavigationController>(make<TemplatesViewController>(std::move(openProject))))
            : make<TemplatesScreen>(MainTabView{std::move(openProject)});
    controller->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    return controller;
}

// False for the controller made on older systems, which is a UINavigationController.
bool isTemplatesController(const UIViewController& screen) {
    return dynamic_cast<const TemplatesScreen*>(&screen) != nullptr;
}

// An empty function takes the tab away the next time body() runs.
void setAdminTab(std::function<View()> content) {
    adminTab() = std::move(content);
}
