// From a tap on a template to its project, whatever becomes of the network.

#include "Vantile/document/EditorModel.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/templates/TemplateDetailView.h"
#include "Vantile/templates/TemplateUse.h"
#include "Vantile/templates/TemplatesFavoritesManager.h"
#include "Vantile/templates/TemplatesNetworkManager.h"
#include "platform/declarative/Navigation.h"
#include "platform/declarative/UIHostingController.h"
#include "tests/support/WaitFor.h"
#include "tests/templates/Catalogue.h"
#include "tests/templates/CatalogueScreen.h"

using namespace Qt::StringLiterals;

namespace {

// Shows the detail view of a template inside a navigation stack and keeps the project that it
// opens. The templates are fetched before the screen is made, as members are initialised in the
// order they are declared.
struct UsingATemplate : testing::Test {
    UsingATemplate()
        : templates(waitFor(TemplatesNetworkManager::shared()->fetchRandomProjects(4, true))) {
        ProjectManager::replaceShared(nullptr);
    }
    // The shared project manager and the trouble set on the catalogue would outlast the test, so
    // both are reset.
    ~UsingATemplate() override {
        // Messages leave.
        screen.wait(5);
        Catalogue::trouble();
        ProjectManager::replaceShared(nullptr);
    }

    void show(const std::vector<TemplateProject>& around) {
        // The view hands over its project through the environment, so this closure takes the place
        // of whatever would open an editor. It writes to the fixture, which therefore has to
        // outlive the screen's work.
        const OpenTemplateProject open = [this](const Ref<Project>& project) { opened = project; };
        const View detail = TemplateDetailView{templates[1], around};
        screen.window().setRootViewController(
            make<UIHostingController>(NavigationStack(detail).environment(openTemplateProjectFile, open)));
        screen.load(1);
    }

    const std::vector<TemplateProject> templates;
    CatalogueScreen screen;
    Ref<Project> opened;
};

// The view begins with templates[1]. Which card is in the middle is read from the favorites: a tap
// on the heart adds the id of that card, and a second tap takes it out so that the next check
// begins clean.
TEST_F(UsingATemplate, OpensTheOneInTheMiddle) {
    const auto& favorites = TemplatesFavoritesManager::shared()->favoriteProjectIds;
    show(templates);
    // A swipe of 200 points to the left goes one card on, from 1 to 2.
    screen.drag({195, 400}, {-200, 0});
    screen.load(1);
    screen.tap("heart");
    EXPECT_TRUE(favorites->contains(templates[2].id));
    screen.tap("heart");
    EXPECT_FALSE(favorites->contains(templates[2].id));
    // A finger that holds the cards between two of them is not hurried.
    screen.touchDown({195, 400});
    screen.moveTo({150, 400});
    screen.moveTo({95, 400});
    screen.wait(1);
    // The finger went 100 points to the left, rested for a second and came back to 185, only 10
    // from where it began. So card 2 is still the middle one when the finger lifts, and the wheel
    // then leads to card 3.
    screen.moveTo({185, 400});
    screen.touchUp();
    screen.load(1);
    // One notch of the wheel leads to the next one.
    screen.wheel({195, 400}, {0, 60});
    screen.load(1);
    screen.tap("heart");
    EXPECT_TRUE(favorites->contains(templates[3].id));
    screen.tap("heart");
    screen.save("templates-template");

    // The download is slowed so that its progress is on screen long enough to be seen. The trouble
    // names the file of templates[3], the card now in the middle.
    Catalogue::trouble(u"slow="_s + templates[3].projectUrl);
    screen.tap("Use this template");
    screen.load(0.5);
    EXPECT_TRUE(screen.shows("Downloading"));
    ASSERT_TRUE(screen.until([&] { return opened != nullptr; }));
    EXPECT_FALSE(opened->model(0)->previewModels->empty());
    EXPECT_GT(opened->createdDate, Date());
    screen.load(0.5);
    EXPECT_FALSE(screen.shows("Downloading"));
}

// Each kind of trouble is set for the one file that is about to be used, and must end in its own
// message, with the button back and no project opened. A reply that is empty gets other advice
// than one that fails, as trying again would not help.
TEST_F(UsingATemplate, SaysWhatHelpsWhenItDoesNotCome) {
    const QString file = templates[1].projectUrl;
    for (const auto& [trouble, message] : std::vector<std::pair<QString, const char*>>{
             {u"fail="_s, "The template did not load. Try again."},
             {u"html="_s, "The template did not load. Try again."},
             {u"empty="_s, "This template is empty. Choose another one."},
             {u"cut="_s, "The templates are out of reach. Try again in a while."},
             {u"refuse="_s, "The template did not load. Try again."}}) {
        Catalogue::trouble(trouble + file);
        // No neighbours are given, so the view has just templates[1], whose file is the one in
        // trouble.
        show({});
        screen.tap("Use this template");
        EXPECT_TRUE(screen.until([&] { return screen.shows(message); }))
            << trouble.toStdString() << screen.text().toStdString();
        screen.load(0.5);
        EXPECT_TRUE(screen.shows("Use this template")) << screen.text().toStdString();
        screen.save("templates-not-used");
        EXPECT_FALSE(opened);
        // The next one may say the same.
        screen.wait(5);
    }
}

} // namespace
