// How projects come into the catalogue, and what an editor does with them there.

#include "Vantile/console/AdminProjectThumbnailView.h"
#include "Vantile/console/projects/AdminProjectUploadSheet.h"
#include "Vantile/console/projects/AdminProjectsView.h"
#include "Vantile/console/projects/AdminUploadsView.h"
#include "tests/console/Console.h"
#include "tests/support/HomeFolder.h"
#include "tests/support/WaitFor.h"

#include <QFile>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

// A home with a project file for each platform, and one that is neither.
struct Files {
    // The four bytes written here are the size 4 that the prepared upload reports further down. A
    // file that can't be written marks the running test as failed but doesn't stop it, so later
    // steps may fail as well.
    Files() {
        for (const char* name : {"Kite.pellamproj", "Kite.apellamproj", "Kite.zip"}) {
            QFile file(folder.filePath(QLatin1String(name)));
            EXPECT_TRUE(file.open(QFile::WriteOnly) && file.write("kite") == 4);
        }
    }

    // Nothing checks that the file exists, so a name that was never written gives a URL too. The
    // test of a missing file relies on that with "gone.pellamproj".
    QUrl operator[](const char* name) const { return QUrl::fromLocalFile(folder.filePath(QLatin1String(name))); }

private:
    // The folder has to be declared before home, because members are initialised in this order and
    // home takes the folder's path. On the way out home goes first, and the folder is deleted
    // after it.
    const QTemporaryDir folder;
    const HomeFolder home{folder.path()};
};

// The whole body is compared as one string, so a key too many fails a test just as a missing one
// does. Keys are expected in alphabetical order, without spaces.
QString textOf(const JSONValue& value) {
    return QString::fromUtf8(writeJSON(value, JSONStyle::compact));
}

constexpr auto ios = V2ProjectPlatform::ios, android = V2ProjectPlatform::android;

TEST(ConsoleProjects, AreNotPlannedForADayThatIsOver) {
    const Console somebodySignedIn{Text(QString())};
    const auto model = make<AdminProjectsViewModel>();
    // Drops the calls recorded so far, so that the null below speaks of this attempt alone.
    Console::sent({});
    // One minute before the app's own clock, not the system's, so the time is past for the model
    // whatever day the tests run on. The refusal has to come before any request goes out.
    waitFor(model->schedule(u"night-train"_s, Clock::current().now().addingTimeInterval(-60)));
    EXPECT_TRUE(model->errorMessage.get());
    EXPECT_TRUE(Console::sent(u"admin/projects/schedule"_s).isNull());
}

TEST(ConsoleProjects, FilterSortAndFind) {
    Console screen{NavigationStack(AdminProjectsView())};
    screen.until(u"slow-sunday"_s);
    screen.save("admin-projects");
    // These are the values a fresh screen asks with: the first 30 templates, newest publication
    // first. There is no "published" key as long as that filter stands on All.
    EXPECT_EQ(textOf(Console::sent(u"admin/projects/list"_s)),
              uR"({"limit":30,"offset":0,"projectType":"template","scheduleState":"all","sort":"publishedAtDesc"})");

    // The second page comes behind the first.
    const QString count = screen.text().section(u"\n30/"_s, 1).section(u'\n', 0, 0);
    screen.tap("Show more");
    // The total is cut out of the screen's own text, between "30/" and the end of that line, so
    // the number of samples may change. With "30/64" on the screen, the wait is for "60/64".
    screen.until(u"60/"_s + count);
    screen.fling({195, 600}, {0, -500});
    screen.wait(1);
    // The project is still loaded, just scrolled out of sight. Top has to bring it back without a
    // search or a reload by hand.
    EXPECT_FALSE(screen.shows("slow-sunday"));
    screen.tap("Top");
    screen.wait(0.6);
    EXPECT_TRUE(screen.shows("slow-sunday"));

    // What is sought is found wherever it is, by whoever made it, too.
    screen.tap("Search projects");
    // Capitals and the accent differ from "slow-sunday" on purpose: the search has to look past
    // both.
    screen.type("SUNDÁY");
    screen.untilGone(u"white-nights"_s);
    EXPECT_TRUE(screen.shows("slow-sunday"));
    EXPECT_FALSE(screen.shows("Show more"));
    // This is added to what already stands in the field, so the search is now for "SUNDÁYx", which
    // nothing matches.
    screen.type("x");
    screen.until(u"Nothing found"_s);
    // Two pages of 30 were loaded before the search, so the next one starts at 60. Without that
    // request, "Nothing found" would hold for the loaded projects alone.
    EXPECT_EQ(Console::sent(u"admin/projects/list"_s)["offset"], Value(60)) << "it was looked for in all of them";
    // Six letters and the x make seven strokes to empty the field.
    for (int i = 0; i < 7; ++i)
        screen.press(UIKey::Code::backspace);
    screen.type("kesha");
    screen.until(u"kesha"_s);
}

TEST(ConsoleProjects, GoByScheduleOrByStateButNeverBoth) {
    Console screen{NavigationStack(AdminProjectsView())};
    screen.until(u"slow-sunday"_s);
    // A tile carries its present value in its title, so the caller has to name the value that
    // stands there now. After "Not scheduled" is chosen, the next call must look for "Schedule:
    // Not scheduled".
    const auto choose = [&](const char* tile, const char* option) {
        screen.tap(tile);
        screen.tap(option);
    };
    choose("Published: All", "Only unpublished");
    screen.until(u"night-train"_s);
    EXPECT_EQ(Console::sent(u"admin/projects/list"_s)["published"], Value(false));

    // Another filter is chosen while the list of the first is still on its way.
    Catalogue::trouble(u"slow=admin/projects/list"_s);
    // The tile changes its title at once, without waiting for the slow list, which is what lets
    // the second choice follow directly. Whatever order the replies come in, the list has to end
    // up as the last choice wants it.
    choose("Schedule: All", "Not scheduled");
    choose("Schedule: Not scheduled", "Scheduled");
    screen.untilGone(u"night-train"_s);
    Catalogue::trouble();
    EXPECT_TRUE(screen.shows("first-frost"));
    const JSONValue body = Console::sent(u"admin/projects/list"_s);
    EXPECT_EQ(body["scheduleState"], Value(u"scheduled"_s));
    // The schedule filter pushes "published" out of the request, although its tile keeps the value
    // chosen before.
    EXPECT_TRUE(body["published"].isNull());
    EXPECT_TRUE(screen.shows("While you filter by schedule, published and unpublished projects show together."));
    screen.save("admin-projects-scheduled");
    // "Only published" is an option of the tile's menu, so it would be seen if the tap had opened
    // the menu.
    screen.tap("Published: Only unpublished");
    EXPECT_FALSE(screen.shows("Only published")) << "the tile is off";

    choose("Schedule: Scheduled", "All");
    screen.until(u"night-train"_s);
    EXPECT_EQ(Console::sent(u"admin/projects/list"_s)["published"], Value(false)) << "as it was before";
}

// One project goes through all of its states here, and each step starts from what the one before
// left in the backend: the plan is lifted before a new one is made, and the Android file goes
// before the last file is asked about. Steps can't be reordered freely.
TEST(ConsoleProjects, ArePlannedPublishedAndTakenAway) {
    Console screen{NavigationStack(AdminProjectsView())};
    screen.until(u"slow-sunday"_s);
    screen.tap("Published: All");
    screen.tap("Only unpublished");
    screen.untilGone(u"slow-sunday"_s);
    screen.tap("paper-boat");
    screen.wait(0.6);
    screen.save("admin-project");
    // The pause lets the scrolling come to rest, since a tap aimed at a moving button could miss
    // it.
    const auto scroll = [&] {
        screen.drag({195, 600}, {0, -450});
        screen.wait(2);
    };
    scroll();
    screen.tap("Unschedule");
    screen.closeAlert("The project is not scheduled anymore.");
    screen.untilGone(u"Planned for"_s);

    // Forgets the requests up to here, so that the body checked below belongs to the new plan.
    Console::sent({});
    screen.tap("Schedule");
    screen.closeAlert("The project is scheduled.");
    // No time is picked in the test, so this is the one the screen proposes by itself. It depends
    // on the clock the tests run with.
    EXPECT_EQ(textOf(Console::sent(u"admin/projects/schedule"_s)),
              uR"({"id":"paper-boat","scheduledAt":"2026-05-12T07:00:00Z"})");

    // One file goes, after a question. What failed leaves the screen as it is.
    scroll();
    screen.save("admin-project-end");
    // The button and the answer to its question have the same title. The first tap opens the
    // question, the second confirms it, and the pause between them lets the question appear.
    const auto remove = [&] {
        screen.tap("Remove the Android file");
        screen.wait(0.6);
        EXPECT_TRUE(screen.shows("Remove the Android file?"));
        screen.tap("Remove the Android file");
    };
    Catalogue::trouble(u"fail=admin/projects/removePlatform"_s);
    remove();
    screen.closeAlert("That didn't work");
    Catalogue::trouble();
    // Running the same steps again without going back is the proof that the failure left the
    // project open with its Android file still listed.
    remove();
    screen.closeAlert("The Android file is removed.");
    // After a removal that worked the app returns to the list, known by its search field, so the
    // project has to be opened again below.
    screen.until(u"Search projects"_s);

    screen.tap("paper-boat");
    screen.wait(0.6);
    scroll();
    scroll();
    // Of two files one is gone, so the iOS file is the last and the screen explains itself instead
    // of offering to remove it.
    EXPECT_TRUE(screen.shows("The last file stays. Delete the project instead."));
    // Again the button first, then the answer with the same words.
    screen.tap("Delete project");
    screen.wait(0.6);
    screen.tap("Delete project");
    screen.closeAlert("The project is deleted.");
    EXPECT_EQ(Console::sent(u"admin/projects/delete"_s)["id"], Value(u"paper-boat"_s));
}

TEST(ConsoleProjects, StayInSightWhenTheyLeaveTheList) {
    Console screen{NavigationStack(AdminProjectsView())};
    screen.until(u"slow-sunday"_s);
    screen.tap("Published: All");
    screen.tap("Only unpublished");
    screen.untilGone(u"slow-sunday"_s);
    screen.tap("green-door");
    screen.wait(0.6);
    screen.tap("Publish now");
    screen.closeAlert("The project is published.");
    // Once published, the project no longer fits the filter "Only unpublished". Its own screen has
    // to stay open and show the new state all the same; it is missing from the list only after
    // escape leads back there.
    screen.until(u"This project is published already."_s);
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    EXPECT_FALSE(screen.shows("green-door"));
}

TEST(ConsoleProjects, ComeWithAFileForEachPlatform) {
    const Files files;
    Console screen{NavigationStack(AdminProjectsView())};
    screen.until(u"slow-sunday"_s);
    screen.tap("New project");
    screen.wait(0.6);
    screen.save("admin-upload-empty");
    // The button is hit by its place and not by a title. The pauses wait for the file chooser to
    // open and to close again.
    const auto choose = [&](double y, const char* file) {
        screen.tap({320, y});
        screen.wait(0.6);
        screen.tap(file);
        screen.wait(0.8);
    };
    // Measured from the lower edge of the heading, so it follows the layout: with a heading that
    // ends at 200, the tap lands at 230. It has to be asked anew before each choice, because a
    // chosen file may move what is below it.
    const auto buttonAt = [&](const char* title) { return screen.place(QString::fromUtf8(title)).maxY() + 30; };
    choose(buttonAt("Android file"), "Kite.apellamproj");
    // The chooser takes the wrong file without complaint. The ending is checked at Save, before
    // anything is prepared on the server.
    choose(buttonAt("iOS file"), "Kite.zip");
    Console::sent({});
    screen.tap("Save");
    screen.closeAlert("A file for iOS ends in .pellamproj");
    EXPECT_TRUE(Console::sent(u"admin/projects/uploads/prepare"_s).isNull());
    choose(buttonAt("iOS file"), "Kite.pellamproj");
    screen.tap("Paid");
    screen.save("admin-upload");

    // What the server refuses stays in the sheet.
    Catalogue::trouble(u"refuse=admin/projects/uploads/prepare"_s);
    // The server's words reach the alert, and the chosen file is still there afterwards, so Save
    // can simply be tapped again.
    screen.tap("Save");
    screen.closeAlert("forbidden: Not for you today.");
    EXPECT_TRUE(screen.shows("Kite.pellamproj"));
    Catalogue::trouble();

    // Leaves the refused attempt out of the count, so the two requests expected below come from
    // this Save.
    Console::sent({});
    screen.tap("Save");
    screen.until(u"Uploading"_s);
    screen.save("admin-upload-busy");
    screen.until(u"Attempts"_s);
    screen.wait(0.6);
    screen.save("admin-upload-detail");
    const auto prepared = Console::allSent(u"admin/projects/uploads/prepare"_s);
    // Has to stop the test if it fails, because both entries are read by index below.
    ASSERT_EQ(prepared.size(), 2u);
    // The iOS file creates the project and carries its metadata. The Android file follows as an
    // update of a project that exists, so it names that project and leaves "paid" out.
    EXPECT_EQ(
        textOf(prepared[0]),
        uR"({"kind":"project-create","mimeType":"application/octet-stream","originalName":"Kite.pellamproj",)"
        uR"("paid":true,"projectType":"template","published":true,"size":4,"targetPlatform":"ios","test":false})");
    EXPECT_EQ(prepared[1]["kind"], Value(u"project-update"_s));
    EXPECT_EQ(prepared[1]["targetPlatform"], Value(u"android"_s));
    EXPECT_TRUE(prepared[1]["targetProjectId"].text());
    EXPECT_TRUE(prepared[1]["paid"].isNull());

    // The backend goes on with it, and the screen with the backend.
    screen.until(u"Result"_s);
    // Closing the upload uncovers the feed, which has to reach Done without being reloaded by
    // hand.
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    screen.until(u"Done"_s);
    EXPECT_TRUE(screen.shows("Uploads"));
    screen.save("admin-uploads-feed");
}

TEST(ConsoleProjects, ChangeByWhatIsDifferentOnly) {
    const Files files;
    const Console somebodySignedIn{Text(QString())};
    const auto model = make<AdminProjectsViewModel>();
    const AdminUploadMetadataInput before{.tags = {1, 2}, .published = false, .author = u"Quiet House"_s};
    AdminUploadMetadataInput after = before;
    // The form is taken by reference, so each call sends "after" as it stands at that moment.
    // Messages and recorded requests are cleared first, or a result of the step before could pass
    // for one of this step.
    const auto update = [&](std::set<V2ProjectPlatform> removals, std::vector<AdminPlatformUploadSelection> added) {
        model->errorMessage = model->statusMessage = model->warningMessage = std::nullopt;
        Console::sent({});
        return waitFor(model->updateProject({.projectId = u"night-train"_s,
                                             .initialMetadata = before,
                                             .metadata = after,
                                             .currentPlatforms = {ios},
                                             .selections = added,
                                             .removals = removals}));
    };
    // Spaces and line breaks around the author don't count as a change. An update without changes
    // is a warning, not an error, and has no outcome.
    after.author = u" Quiet House\n"_s;
    EXPECT_FALSE(update({}, {}));
    EXPECT_EQ(model->warningMessage.get(), u"Nothing was changed."_s);
    // One present file, less one removed, plus none added leaves zero.
    EXPECT_FALSE(update({ios}, {}));
    EXPECT_EQ(model->errorMessage.get(), u"One file has to stay."_s);

    // Tags in another order are a change. The author is missing now and is sent as null, which
    // empties it; "published" is the same as before and is left out.
    after = {.tags = {2, 1}, .paid = true, .published = false};
    auto outcome = update({}, {});
    ASSERT_TRUE(outcome);
    // Nothing was uploaded, so there is no upload to open afterwards.
    EXPECT_FALSE(outcome->focusUploadId());
    EXPECT_EQ(model->statusMessage.get(), u"The project is saved."_s);
    EXPECT_EQ(textOf(Console::sent(u"admin/projects/update"_s)),
              uR"({"author":null,"id":"night-train","paid":true,"tags":[2,1]})");

    // With files, the changes go along with the first one.
    after = before;
    after.test = true;
    // Android is handed over first, yet iOS has to be prepared first: the order of the platforms
    // decides, not that of the selections. The changed "test" travels with the iOS file alone.
    outcome = update({}, {{android, files["Kite.apellamproj"]}, {ios, files["Kite.pellamproj"]}});
    ASSERT_TRUE(outcome);
    EXPECT_EQ(outcome->uploadIds.size(), 2u);
    EXPECT_TRUE(outcome->enqueued);
    const auto prepared = Console::allSent(u"admin/projects/uploads/prepare"_s);
    ASSERT_EQ(prepared.size(), 2u);
    EXPECT_EQ(prepared[0]["targetPlatform"], Value(u"ios"_s));
    EXPECT_EQ(prepared[0]["test"], Value(true));
    EXPECT_TRUE(prepared[1]["test"].isNull());

    // No such file was ever written. The update ends without an outcome, and the message gives the
    // file's name, not its whole path.
    EXPECT_FALSE(update({}, {{ios, files["gone.pellamproj"]}}));
    EXPECT_EQ(model->errorMessage.get(), u"The file gone.pellamproj isn't there anymore."_s);
}

TEST(ConsoleProjects, KeepTheFormerFileUntilTheNewOneIsThere) {
    const Files files;
    Console screen{Text(QString())};
    const auto model = make<AdminProjectsViewModel>();
    // Removing the only present file is allowed here because another comes in: one, plus one, less
    // one. The removal must wait for the upload, or the project would have no file if that failed.
    const AdminProjectUpdate update{.projectId = u"friday"_s,
                                    .currentPlatforms = {ios},
                                    .selections = {{android, files["Kite.apellamproj"]}},
                                    .removals = {ios}};
    const auto run = [&] {
        // The task holds this pointer too, so it still has a place to write its outcome if it ends
        // after run has returned.
        const auto outcome = std::make_shared<std::optional<AdminProjectUploadOutcome>>();
        Task<>::start([model, update, outcome]() -> Task<> { *outcome = co_await model->updateProject(update); });
        // Either an outcome or an error ends the wait. An update that is refused sets only the
        // error.
        screen.until([&] { return outcome->has_value() || model->errorMessage.get(); });
        return *outcome;
    };
    Catalogue::trouble(u"refuse=admin/projects/uploads/get"_s);
    Console::sent({});
    EXPECT_FALSE(run());
    // The state of the upload can't be read, so nobody knows whether the new file arrived, and the
    // old one has to stay.
    EXPECT_TRUE(Console::sent(u"admin/projects/removePlatform"_s).isNull());
    Catalogue::trouble();

    // With the message of the first run still there, the wait inside run could end before the
    // second has an outcome.
    model->errorMessage = std::nullopt;
    const auto outcome = run();
    ASSERT_TRUE(outcome);
    EXPECT_FALSE(outcome->focusUploadId()) << "there is nothing left to watch";
    EXPECT_EQ(textOf(Console::sent(u"admin/projects/removePlatform"_s)), uR"({"id":"friday","platform":"ios"})");
}

TEST(ConsoleProjects, AreChangedInASheetThatKnowsOnlyTheirId) {
    const auto model = make<AdminProjectsViewModel>();
    // Stands before the screen because the sheet's callback keeps a reference to it, and so it is
    // destroyed after the screen.
    std::vector<AdminProjectUploadOutcome> outcomes;
    Console screen{AdminProjectUploadSheet{AdminProjectUploadMode::update(u"first-frost"_s), model,
                                           [&](const auto& outcome) { outcomes.push_back(outcome); }}};
    // The sheet is given an id and no project, so it has to fetch the present values before it can
    // tell what was changed.
    screen.until(u"🌿 Quiet days"_s);
    screen.save("admin-upload-change");
    Console::sent({});
    screen.tap("Save");
    EXPECT_TRUE(outcomes.empty()) << "nothing has changed";
    screen.tap("Remove the present iOS file");
    screen.tap("Save");
    EXPECT_TRUE(outcomes.empty()) << "one file has to stay";
    screen.save("admin-upload-removal");
    // A second tap takes the removal back. The update at the end therefore has the author and the
    // tags to send, and no file to remove.
    screen.tap("Remove the present iOS file");

    screen.tap("Author");
    screen.type("Anna");
    screen.tap("Delete");
    Catalogue::trouble(u"refuse=admin/projects/update"_s);
    screen.tap("Save");
    screen.closeAlert("forbidden: Not for you today.");
    Catalogue::trouble();
    EXPECT_TRUE(screen.shows("Anna"));
    // The alert takes the error with it when it closes, so it can't come up again by itself, while
    // what was typed stays.
    EXPECT_FALSE(model->errorMessage.get());
    screen.tap("Save");
    // The callback is for an update that went through: the three attempts before left the list
    // empty, and this one adds a single outcome.
    EXPECT_TRUE(screen.until([&] { return outcomes.size() == 1; }));
    EXPECT_EQ(textOf(Console::sent(u"admin/projects/update"_s)), uR"({"author":"Anna","id":"first-frost","tags":[7]})");
}

TEST(ConsoleProjects, LoseTheirTagsWithTheirType) {
    Console screen{
        AdminProjectUploadSheet{AdminProjectUploadMode::update(u"lemonade"_s), make<AdminProjectsViewModel>()}};
    screen.until(u"Choose tags"_s);
    // Loading the project sets its type in the form. Were that taken for a change of type, the
    // tags just loaded would be lost.
    EXPECT_FALSE(screen.shows("No tags yet")) << "the first type is no change";
    // The first tap opens the choice of types on its present value, the second picks another. Tags
    // belong to a type, so the old ones can't stay.
    screen.tap("Template");
    screen.tap("Calendar");
    EXPECT_TRUE(screen.shows("No tags yet"));
}

TEST(ConsoleUploads, AreWatchedUntilTheyAreDone) {
    Console screen{NavigationStack(AdminUploadsView())};
    screen.until(u"project-create"_s);
    screen.save("admin-uploads");
    screen.tap("Status: All");
    screen.tap("Failed");
    screen.untilGone(u"project-create"_s);
    EXPECT_EQ(textOf(Console::sent(u"admin/projects/uploads/list"_s)), uR"({"limit":30,"offset":0,"status":"failed"})");
    screen.tap("6661ef776c1c89204baed33f");
    screen.until(u"What went wrong"_s);
    screen.save("admin-upload-failed");

    // Tried again, it goes through its states by itself.
    while (!screen.shows("Try again"))
        screen.drag({195, 600}, {0, -300});
    screen.tap("Try again");
    // Nothing is tapped after "Try again", so the result can appear only because the screen keeps
    // asking for the state.
    screen.until(u"Result"_s);
    EXPECT_FALSE(screen.shows("Try again"));
    // From here on the upload is finished, and ten seconds without a request show that the asking
    // has ended.
    Console::sent({});
    screen.wait(10);
    EXPECT_TRUE(Console::sent(u"admin/projects/uploads/get"_s).isNull());
}

TEST(ConsoleUploads, AreNotWatchedByAnybodyWhoLeft) {
    Console screen{NavigationStack(AdminProjectsView{AdminProjectsFeedMode::uploads})};
    screen.until(u"project-create"_s);
    screen.tap("Search projects");
    // The search finds uploads by their state as well, in capitals or not. One that is still
    // pending is needed, since a finished one would not be watched in the first place.
    screen.type("PENDING");
    screen.untilGone(u"Done"_s);
    Catalogue::trouble(u"fail=admin/projects/uploads/get"_s);
    screen.tap("66c0e0e81f181dd57c59ca1d");
    // The first upload is left after its request failed, the second while it is being watched.
    // Neither may go on asking afterwards.
    screen.until(u"That didn't work"_s);
    screen.tap("OK");
    Catalogue::trouble();
    screen.wait(0.6);
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    screen.tap("662ff169b223a07aad14b10b");
    screen.until(u"Attempts"_s);
    screen.press(UIKey::Code::escape);
    // Gives a request that was already on its way time to go out, before the record is cleared and
    // the ten quiet seconds begin.
    screen.wait(1);
    Console::sent({});
    screen.wait(10);
    EXPECT_TRUE(Console::sent(u"admin/projects/uploads/get"_s).isNull());
}

TEST(ConsoleProjects, HaveTheirPicturesInBounds) {
    const auto width = [](std::optional<qint64> width, std::optional<qint64> height) {
        return AdminProjectThumbnailView{V2Project{.width = width, .height = height}}.frameWidth();
    };
    EXPECT_EQ(width({}, {}), 64.5);
    // A width of zero or a negative height counts as no size at all and gives the same 64.5 as a
    // missing one.
    EXPECT_EQ(width(0, -5), 64.5);
    EXPECT_EQ(width(1080, 1920), 58);
    // The width follows the shape only within bounds. This picture is about 3.6 times as wide for
    // its height as the one above, 2 against 0.5625, but its frame is just 1.6 times as wide, 92
    // against 58.
    EXPECT_EQ(width(2000, 1000), 92);
}

} // namespace
