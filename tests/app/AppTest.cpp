/*
 * Runs the program inside the test process: the delegate starts it, a driver taps and types in its
 * window, and the checks look at what is shown, what is stored and what reaches a local server.
 * The AppTest fixture gives each test its own home folder and new shared managers. Fixed waits let
 * screens settle between steps, while work of unknown length is polled. The tests of the own
 * catalogue, the events and the handover between two runs do without the window. Environment
 * variables, the editor maker and the browser belong to the whole process, so whoever sets one
 * puts it back.
 */
#include "PellamFoundation/Setting.h"
#include "Vantile/admin/AdminSessionStore.h"
#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/app/AppNavigationStore.h"
#include "Vantile/app/EditorScreen.h"
#include "Vantile/app/Feedback.h"
#include "Vantile/app/FeedbackFormVC.h"
#include "Vantile/app/FormParts.h"
#include "Vantile/app/ReviewPrompt.h"
#include "Vantile/app/SystemPresenters.h"
#include "Vantile/app/WindowLookups.h"
#include "Vantile/backend/ServerChecker.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/launch/AppDelegate.h"
#include "Vantile/launch/MainCoordinator.h"
#include "Vantile/launch/OwnCatalogue.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectFolder.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/templates/MainTabView.h"
#include "Vantile/templates/TemplateSender.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/OneInstance.h"
#include "platform/foundation/OpenURL.h"
#include "platform/foundation/URLSession.h"
#include "platform/screens/UIActivityViewController.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UIColorPickerViewController.h"
#include "platform/ui/UINavigationController.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

#include <QCoreApplication>

namespace {

// Sets an environment variable for as long as the object lives. It keeps the bare pointer to the
// name, so the name has to live at least as long; the callers pass literals.
class Setting {
public:
    Setting(const char* name, const QByteArray& value)
        : name(name) {
        qputenv(name, value);
    }
    // The variable is removed, not set back to an earlier value, so two of these for one name must
    // not be nested.
    ~Setting() { qunsetenv(name); }

private:
    const char* const name;
};

class AppTest : public testing::Test {
protected:
    AppTest() {
        // Managers left from an earlier test would still hold the projects of a home folder that
        // is gone. They are dropped before the delegate and the main screen can ask for them.
        ProjectManager::replaceShared(nullptr);
        ItemsManager::replaceShared(nullptr);
        delegate->didFinishLaunching(URLSession::shared());
        make<MainCoordinator>(Ref(&screen.window()))->showMainScreen();
        screen.wait(0.1);
    }
    ~AppTest() override {
        // The screens go first, while the managers that they may still look at exist. Members are
        // destroyed after this body, so the window is still there to be emptied.
        screen.window().setRootViewController(nullptr);
        ProjectManager::replaceShared(nullptr);
        ItemsManager::replaceShared(nullptr);
    }

    // Declared first, so the folder is there before the window and the delegate are made, and it
    // goes last because members are destroyed in reverse order.
    const TemporaryHome home;
    ScreenDriver screen;
    const Ref<AppDelegate> delegate = make<AppDelegate>();
};

} // namespace

TEST_F(AppTest, theFirstScreenLeadsOn) {
    screen.tap("Projects");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("New folder"));
    screen.tap("Back");
    screen.wait(0.5);
    screen.tap("gear");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Reminders"));
    EXPECT_FALSE(screen.shows("Write to us")) << "no address is set";
    screen.tap("Close");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Create"));
}

TEST_F(AppTest, keysHelpAndLeave) {
    UIApplication::shared().openHelp();
    screen.wait(0.5);
    screen.save("app-keys");
    EXPECT_TRUE(screen.shows("Full screen"));
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    // VANTILE_FEEDBACK is not set here, so the form says that there is nobody to write to instead
    // of taking a letter.
    presentFeedbackForm();
    screen.wait(0.5);
    screen.save("app-nobody-to-write-to");
    EXPECT_TRUE(screen.shows("Nobody to write to yet"));
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Create"));
}

TEST_F(AppTest, screensEndWhenTheyAreClosed) {
    // The first of the ways below needs projects in the list, as it opens a menu there.
    for (int count = 0; count < 3; ++count)
        waitFor(ProjectManager::shared()->createProject()->save());
    const auto main = screen.window().rootViewController();
    // Each way has to leave a navigation controller presented over the main screen, because the
    // loop takes it from there. The first also opens a menu and closes it again, since a menu
    // could hold on to its screen.
    const std::vector<std::function<void()>> ways{
        [this] {
            screen.tap("Projects");
            screen.wait(0.5);
            screen.tap("ellipsis.circle");
            screen.wait(0.5);
            screen.press(UIKey::Code::escape);
        },
        [this] { screen.tap("gear"); },
        [] { presentFeedbackForm(); },
        [] { presentForm(make<TemplateSender>(QUrl())); },
    };
    for (std::size_t way = 0; way < ways.size(); ++way) {
        ways[way]();
        screen.wait(0.5);
        auto stack = as<UINavigationController>(main->presentedViewController());
        ASSERT_TRUE(stack) << way;
        // A weak reference tells whether the screen has ended without keeping it alive.
        const Weak<UIViewController> shown(stack->topViewController());
        // The stack owns the screen that is watched. Held any longer, it would keep that screen
        // alive and the wait below would run out.
        stack = nullptr;
        main->dismiss(true);
        EXPECT_TRUE(screen.until([&] { return shown.isGone(); })) << way;
    }
}

TEST_F(AppTest, aProjectThatIsHandedInAloneOpens) {
    // A plain controller labelled with the project's name takes the editor's place, so the test
    // sees which project was opened without needing a real editor.
    setEditorMaker([](const Ref<Project>& project, const EditorStart&) {
        const auto editor = make<UIViewController>();
        editor->view()->setAccessibilityLabel("Editing " + project->name);
        return editor;
    });
    const auto project = ProjectManager::shared()->createProject();
    project->name = "Wind";
    waitFor(project->save());
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), "alone.pellamproj");
    waitFor(project->exportArchive(file));
    const auto comes = [this](const char* text) { return screen.until([&] { return screen.shows(text); }); };
    // The file comes as a URL here and as a plain path further down. Both forms have to lead to
    // the editor.
    delegate->open({file.toString()});
    EXPECT_TRUE(comes("Editing Wind"));
    screen.wait(0.5);
    // The first editor has to be gone before the file is opened again, or the next check would
    // find its label and pass at once.
    screen.window().rootViewController()->dismiss(true);
    screen.wait(1);
    EXPECT_FALSE(screen.shows("Editing Wind"));
    delegate->open({file.toLocalFile()});
    EXPECT_TRUE(comes("Editing Wind"));
    // The file was opened twice, yet the count is two and not three: the second opening adds no
    // further copy.
    EXPECT_EQ(ProjectManager::shared()->allProjects->size(), 2u) << "one was made, one came with the file";
    delegate->open({"--unknown"});
    delegate->open({"/gone.pellamproj"});
    EXPECT_TRUE(comes("The project can't be opened"));
    // The maker is shared by the process, and later tests would get the plain controller without
    // this.
    setEditorMaker(nullptr);
}

TEST_F(AppTest, projectsThatAreDroppedLieInTheOpenFolder) {
    const auto project = ProjectManager::shared()->createProject();
    waitFor(project->save());
    QStringList files;
    for (const char* name : {"one.pellamproj", "two.pellamproj"}) {
        const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), name);
        waitFor(project->exportArchive(file));
        files.append(file.toLocalFile());
    }
    const Ref<ProjectFolder> root = ProjectManager::shared()->rootFolder();
    root->addFolder("Summer");
    const Ref<ProjectFolder> summer = root->folders->back();
    // Drops both files and waits until exactly two more projects exist. Both archives hold the
    // same project and the second drop brings the same files again, but nothing is merged: the
    // count goes from 1 to 3 and then to 5.
    const auto drop = [&] {
        const auto before = ProjectManager::shared()->allProjects->size();
        screen.dropFiles(files);
        EXPECT_TRUE(runUntil([&] {
            screen.wait(0.01);
            return ProjectManager::shared()->allProjects->size() == before + 2;
        }));
    };
    screen.tap("Projects");
    screen.wait(0.5);
    screen.tap("Summer");
    screen.wait(0.5);
    drop();
    EXPECT_EQ(summer->projects->size(), 2u);
    // Two presses are needed because the folder was opened from within Projects. After them Summer
    // is closed, so the next two projects go elsewhere and its count stays at 2.
    screen.press(UIKey::Code::escape);
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    drop();
    EXPECT_EQ(summer->projects->size(), 2u) << "nobody looks at it any more";
}

TEST(OwnCatalogueTest, servesWhoHasNoOther) {
    // A folder without a catalogue is no error: use() returns and leaves the address unset.
    OwnCatalogue missing("/nowhere");
    missing.use();
    EXPECT_TRUE(setting("VANTILE_API_GE").isEmpty());

    OwnCatalogue catalogue(QCoreApplication::applicationDirPath() + "/..");
    catalogue.use();
    const QString address = setting("VANTILE_API_GE");
    const QString key = setting("VANTILE_API_KEY"), assets = setting("VANTILE_ASSETS");
    EXPECT_TRUE(setting("VANTILE_PRIMARY_HOST").isEmpty()) << "speech stays on this computer";
    // One that finds no catalogue must leave the address of the first in place.
    OwnCatalogue second("/nowhere");
    second.use();
    EXPECT_EQ(setting("VANTILE_API_GE"), address);
    // The values are already in local variables. The environment is cleared before the checks that
    // can still fail, so that later tests don't turn to this catalogue, which itself stays alive
    // to the end of the test.
    for (const char* name :
         {"VANTILE_API_GE", "VANTILE_API_US", "VANTILE_API_KEY", "VANTILE_ASSETS", "VANTILE_CONTENT_HOSTS"})
        qunsetenv(name);

    // The path is simply appended, so the address has to end with a slash.
    URLRequest request(QUrl(address + "api/v2/projects/random"));
    request.method = "POST";
    request.headers = {{"api-key", key}};
    request.body = QByteArray(R"({"limit": 1, "projectType": "template"})");
    const JSONValue reply = readJSON(waitFor(URLSession::shared()->data(request)).data);
    // The preview may be given relative to the assets, so it is resolved against their address
    // before it is fetched.
    const QUrl picture = QUrl(assets).resolved(QUrl(reply["data"].entries().front()["previewUrl"].text().value_or("")));
    EXPECT_EQ(waitFor(URLSession::shared()->data(URLRequest(picture))).response.status, 200);
}

TEST_F(AppTest, aLinkFillsInWhoSignsInAndNoMore) {
    // The value decodes to " anna+1 " and is then trimmed to "anna+1". The plus is written as %2B
    // so that it can't be taken for a space.
    delegate->open({"orvane.stories://admin-login?userid=%20anna%2B1%20"});
    screen.wait(1);
    EXPECT_TRUE(screen.shows("anna+1"));
    EXPECT_TRUE(screen.shows("Sign in"));
    screen.save("app-admin-link");
    EXPECT_EQ(AppNavigationStore::shared()->selectedTab, MainTabSelection::admin);
    EXPECT_EQ(AdminSessionStore::shared()->signInPrefillUserId, std::optional<QString>("anna+1"));
    // The link brings a name but no key, so the person still has to sign in.
    EXPECT_FALSE(AdminSessionStore::shared()->adminKey.get().has_value());
    // Kept to compare identity: a second link must leave this very controller on top and not
    // present another.
    const Ref<UIViewController> templates(topPresentedViewController());
    EXPECT_TRUE(isTemplatesController(*templates));
    delegate->open({"orvane.stories://admin-login"});
    EXPECT_EQ(topPresentedViewController(), templates) << "one is enough";
    // When access is refused the tab is locked, and the selection has to move too, or a tab that
    // is no longer offered would stay selected.
    AdminSessionStore::shared()->tabAccess.send(false);
    EXPECT_FALSE(AppNavigationStore::shared()->isAdminTabUnlocked);
    EXPECT_EQ(AppNavigationStore::shared()->selectedTab, MainTabSelection::templates);
}

TEST_F(AppTest, aLetterReachesUsWithWhatHelps) {
    TestServer server;
    server.answer("/bot1/sendMessage", {.body = "{}"});
    // Answers for one path are used up in order: the first picture is refused with 500 and the
    // next one is accepted.
    server.answer("/bot1/sendPhoto", {.status = 500});
    server.answer("/bot1/sendPhoto", {.body = "{}"});
    const Setting address("VANTILE_FEEDBACK", server.url("/bot1").toEncoded()), chat("VANTILE_FEEDBACK_CHAT", "42");
    // The quotes and the space in the name would show up in the body of the upload if the name
    // were passed on, which the last check looks for.
    const QUrl picture = appendingPathComponent(FileManager::temporaryDirectory(), "my \"photo\".png");
    FileManager::write("pixels", picture);

    delegate->open({"--action", "feedBackAction"});
    screen.wait(0.5);
    screen.tap("Send");
    EXPECT_TRUE(server.requests().empty()) << "there is nothing to send yet";
    // Puts the cursor into the text of the letter; typing would have no target otherwise.
    screen.tap({195, 300});
    screen.type("It bends!");
    screen.tap("Send");
    EXPECT_TRUE(screen.until([&] { return screen.shows("Thank you. Your letter is on its way."); }));
    ASSERT_EQ(server.requests().size(), 1u);
    const Value message = readJSON(server.requests()[0].body);
    EXPECT_EQ(message["chat_id"].text(), "42");
    EXPECT_TRUE(message["text"].text()->startsWith("Hello, Vantile.\nIt bends!\n"));
    EXPECT_TRUE(message["text"].text()->contains("Vantile 1.0"));

    const Feedback::Letter letter{"me@x.io", "Look", {picture}};
    EXPECT_THROW(waitFor(Feedback::send(letter, URLSession::shared())), Error);
    waitFor(Feedback::send(letter, URLSession::shared()));
    // Request 0 is the letter from the form, 1 the words of the second letter, 2 its refused
    // picture and 3 the picture again. Sending the words anew would make it five.
    ASSERT_EQ(server.requests().size(), 4u) << "the words don't arrive twice";
    EXPECT_TRUE(readJSON(server.requests()[1].body)["text"].text()->contains("me@x.io"));
    EXPECT_TRUE(server.requests()[3].body.contains("\r\n\r\npixels\r\n"));
    EXPECT_FALSE(server.requests()[3].body.contains("my ")) << "names of files stay at home";
}

TEST_F(AppTest, opinionsAreKeptForTheVersion) {
    auto& defaults = UserDefaults::standard();
    ReviewPrompt::ask();
    screen.wait(0.5);
    ReviewPrompt::ask();
    screen.tap("Not really");
    screen.wait(1);
    EXPECT_TRUE(screen.shows("Write to us")) << "so that we learn why";
    EXPECT_EQ(defaults.integer("rateAppState"), 2);
    EXPECT_TRUE(defaults.bool_("dontLikeApp"));
    // The stored version is still the current one, so the answer stays. Once 0.9 is stored in its
    // place, the same call sets the state back to 0.
    ReviewPrompt::noteVersion();
    EXPECT_EQ(defaults.integer("rateAppState"), 2);
    defaults.set("0.9", "rateAppVersion");
    ReviewPrompt::noteVersion();
    EXPECT_EQ(defaults.integer("rateAppState"), 0);
}

TEST_F(AppTest, colorsAndSharedFilesHaveTheComputersOwnScreens) {
    presentSystemColorPicker(UIColor(1, 0, 0), nullptr);
    screen.wait(0.5);
    const auto picker = as<UIColorPickerViewController>(topPresentedViewController());
    ASSERT_TRUE(picker);
    EXPECT_EQ(picker->selectedColor(), UIColor(1, 0, 0));
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), "wind.pellamproj");
    FileManager::write("x", file);
    presentShareSheet(file);
    screen.wait(0.5);
    screen.tap("Save to Downloads");
    screen.wait(0.7);
    EXPECT_TRUE(screen.shows("Saved. Click to open the folder."));
    QStringList asked;
    // Returning false says that no program could open the folder, and the path is noted for the
    // checks. The function refers to a local list, so the former browser has to return before the
    // test ends.
    const Browser former = replaceBrowser([&](const QUrl& url) {
        asked.append(url.toLocalFile());
        return false;
    });
    screen.tap("Saved. Click to open the folder.");
    screen.wait(0.7);
    replaceBrowser(former);
    ASSERT_EQ(asked.size(), 1);
    EXPECT_TRUE(screen.shows(asked.first().toUtf8().constData())) << "where no program shows folders";
    // Removing succeeds only if the file is there, so this proves that it was saved and also
    // tidies up.
    EXPECT_TRUE(QFile::remove(asked.first() + "/wind.pellamproj"));
}

TEST(AnalyticsProviderTest, eachEventHasOneParameter) {
    // Taking the events empties the list, so those of earlier tests don't get into the comparison.
    takeReportedEvents();
    AnalyticsProvider::reportEvent("Projects", "Open");
    AnalyticsProvider::reportEvent("Search", "Filter", "New");
    AnalyticsProvider::reportEvent("Export", "Seconds", {}, 2);
    AnalyticsProvider::reportEvent("Export", "Kind", "GIF", 3);
    std::vector<QByteArray> parameters;
    for (const auto& event : takeReportedEvents())
        parameters.push_back(writeJSON(event.parameters));
    // With neither value nor number the parameter is an empty string. A value or a number alone
    // stands directly under the name, and both together nest: GIF and 3 become {"Kind":{"GIF":3}}.
    EXPECT_EQ(parameters, (std::vector<QByteArray>{R"({"Open":""})", R"({"Filter":"New"})", R"({"Seconds":2})",
                                                   R"({"Kind":{"GIF":3}})"}));
}

TEST(OneInstanceTest, laterRunsHandTheirArgumentsToTheFirst) {
    using Entry = OneInstance::Entry;
    const QTemporaryDir home;
    // More than the address of a socket has room for.
    const QString folder = home.filePath(QString(200, u'a'));
    QDir().mkpath(folder);
    std::vector<QStringList> received;
    QByteArray token;
    {
        OneInstance first(folder);
        EXPECT_EQ(first.enter({"a"}), Entry::first);
        // Setting this after enter() is early enough, because arguments are delivered on the main
        // loop, which first runs in the waitFor below.
        first.receive = [&](const QStringList& arguments) {
            received.push_back(arguments);
            token = qgetenv("XDG_ACTIVATION_TOKEN");
        };
        // It is busy, and learns of the other run when it has time again.
        EXPECT_EQ(OneInstance(folder).enter({"early"}, 0.05), Entry::unanswered);
        // The first one answers on the main loop, so the other run is on another thread.
        const Setting clicked("XDG_ACTIVATION_TOKEN", "by a click");
        // Starts with a value other than the expected one, so the check fails if the other run
        // never sets it.
        auto entry = Entry::first;
        waitFor(onPool([&] { entry = OneInstance(folder).enter({"Wind.pellamproj", "юг"}); }));
        EXPECT_EQ(entry, Entry::handedOver);
    }
    // The early run gave up after 0.05 seconds, but its arguments were not lost: they are
    // delivered first, ahead of the later ones.
    EXPECT_EQ(received, (std::vector<QStringList>{{"early"}, {"Wind.pellamproj", "юг"}}));
    EXPECT_EQ(token, "by a click") << "so the first one may come forward";
    EXPECT_EQ(OneInstance(folder).enter({}), Entry::first) << "the other has ended";
}
