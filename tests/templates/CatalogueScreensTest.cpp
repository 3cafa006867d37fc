#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/FeedView.h"
#include "Vantile/templates/SearchView.h"
#include "Vantile/templates/TemplateDetailView.h"
#include "Vantile/templates/TemplatesHomeView.h"
#include "platform/declarative/Navigation.h"
#include "tests/declarative/Screen.h"
#include "tests/support/TemporaryHome.h"
#include "tests/templates/Catalogue.h"

using namespace Qt::StringLiterals;

namespace {

struct CatalogueScreens : testing::Test {
    TemporaryHome home;
};

// Time also goes by for the backend.
void load(ScreenDriver& screen) {
    for (int i = 0; i < 40; ++i) {
        runUntil([n = 0]() mutable { return ++n > 5; });
        screen.wait(0.1);
    }
}

TEST_F(CatalogueScreens, ShowTheCatalogue) {
    {
        Screen screen{FeedView()};
        load(screen);
        EXPECT_TRUE(screen.shows("Feed"));
        screen.save("templates-feed");
    }
    {
        Screen screen{SearchView()};
        load(screen);
        EXPECT_TRUE(screen.shows("Popular collections"));
        screen.save("templates-search");
        screen.tap("Color");
        load(screen);
        screen.save("templates-colors");
    }
    {
        struct Tab {
            struct State : ObservableObject {
                Published<QString> text;
            };
            View body(const Ref<State>& s) const {
                return NavigationStack(
                    onBlack(View(TemplatesHomeView{s->text}).searchable(s->text, "search.placeholder")));
            }
        };
        Screen screen{Tab()};
        load(screen);
        screen.save("templates-home");
        screen.tap({70, 200});
        load(screen);
        EXPECT_TRUE(screen.shows("Use this template"));
        screen.save("templates-template");
    }
}

} // namespace
