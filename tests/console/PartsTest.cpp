// What all screens of the console are built from.

#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminLookups.h"
#include "Vantile/console/AdminPages.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminPickerSheet.h"
#include "Vantile/console/AdminProjectThumbnailView.h"
#include "Vantile/console/AdminTitles.h"
#include "Vantile/console/AdminTranslations.h"
#include "platform/foundation/Continuation.h"
#include "tests/console/Console.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

// One letter makes one row, so a whole list can be compared as a word. The id is what tells rows
// apart when pages overlap.
struct Letter {
    QString id;
    bool operator==(const Letter&) const = default;
};

// Answers when the test does.
class Letters final : public AdminPages<Letter> {
public:
    // The call is the number of the fetch, counted from 0 in the order they were made. at() throws
    // if that fetch has not happened yet, so the clock has to be advanced first. The total stays 9
    // whatever the page holds.
    void answer(std::size_t call, const QString& letters, bool hasMore = true) {
        std::vector<Letter> page;
        for (const QChar letter : letters)
            page.push_back({letter});
        calls.at(call).resume(Page{page, ApiMeta{.total = 9, .hasMore = hasMore}});
    }
    // Takes the error by its own type, because make_exception_ptr keeps the static type and a
    // handler for just that type has to match.
    template <class E>
    void fail(std::size_t call, const E& error) {
        calls.at(call).fail(std::make_exception_ptr(error));
    }
    // The task holds a reference to the list until the load is over. With reset the list is asked
    // for from the beginning, without it the next page is.
    void start(bool reset) {
        Task<>::start([self = Ref(this), reset] { return self->load(reset); });
    }
    // The first page is there.
    void begin(TestClock& clock) {
        // Advancing by 0 runs what is ready without letting time pass. The first turn brings the
        // load as far as its fetch, without which there would be no call 0 to answer, and the
        // second takes the answer into the rows.
        start(true);
        clock.advance(0);
        answer(0, u"abc"_s);
        clock.advance(0);
    }
    // Puts rows and state into one string: "…" marks a list that is loading and "+" one that is
    // fetching a further page. A comparison with bare letters therefore also proves that nothing
    // is loading any more.
    QString shown() const {
        QString all;
        for (const Letter& letter : items.get())
            all += letter.id;
        return all + (isLoading ? u"…"_s : QString()) + (isLoadingMore ? u"+"_s : QString());
    }

    // Both lists grow by one with each fetch, so the same index names a call and its offset. They
    // are mutable because fetch() is const.
    mutable std::vector<Continuation<Page>> calls;
    mutable std::vector<qint64> offsets;

protected:
    // Notes the offset and then sleeps until the test calls answer() or fail() with the number of
    // this call.
    Task<Page> fetch(qint64 offset) const override {
        offsets.push_back(offset);
        co_return co_await continuation<Page>([this](const Continuation<Page>& page) { calls.push_back(page); });
    }
};

TEST(ConsolePages, ShowOnlyWhatWasAskedForLast) {
    TestClock clock;
    const auto letters = make<Letters>();
    const auto turn = [&] { clock.advance(0); };
    letters->begin(clock);
    EXPECT_EQ(letters->shown(), u"abc");
    // Three rows have come, out of the total of 9 that answer() reports.
    EXPECT_EQ(letters->countText(), u"3/9");

    // The next page is still on its way when another filter is chosen, and the first answer to that is overtaken.
    letters->start(false);
    // Together with the page before, these make calls 1, 2 and 3. The test answers the last one
    // first, and then the two older ones, whose letters must not appear.
    letters->start(true);
    letters->start(true);
    turn();
    letters->answer(3, u"xyz"_s);
    turn();
    letters->answer(2, u"old"_s);
    letters->answer(1, u"def"_s);
    turn();
    EXPECT_EQ(letters->shown(), u"xyz");

    // The server's list has moved on by one.
    letters->start(false);
    turn();
    // The letter z is on the screen already and is dropped, so "xyz" and "zw" make "xyzw". This
    // page also says that nothing follows.
    letters->answer(4, u"zw"_s, false);
    turn();
    letters->start(false);
    turn();
    EXPECT_EQ(letters->shown(), u"xyzw");
    // Five offsets for six starts: the last start asked for nothing, since the page before it had
    // no more behind it.
    EXPECT_EQ(letters->offsets, (std::vector<qint64>{0, 3, 0, 0, 3}));

    // Who leaves is told nothing, and a failure keeps the rows.
    letters->start(true);
    turn();
    // A cancelled load ends without a message, whereas the HTTP error further down has to leave
    // one.
    letters->fail(5, CancellationError());
    turn();
    EXPECT_FALSE(letters->errorMessage.get());
    letters->start(true);
    turn();
    letters->fail(6, TemplatesAPIError(TemplatesAPIError::HTTP{500, u"No way through"_s}));
    turn();
    EXPECT_EQ(letters->errorMessage.get(), u"HTTP 500: No way through"_s);
    EXPECT_EQ(letters->shown(), u"xyzw");
}

TEST(ConsolePages, AreAllThereForWhoeverComesBack) {
    TestClock clock;
    const auto letters = make<Letters>();
    const auto turn = [&] { clock.advance(0); };
    // On an empty list reload() acts as a first load, and on a filled one it fetches as many pages
    // as are shown.
    const auto comeBack = [&] { Task<>::start([letters] { return letters->reload(); }); };
    comeBack();
    turn();
    letters->answer(0, u"abc"_s);
    turn();
    letters->start(false);
    turn();
    letters->answer(1, u"def"_s);
    turn();

    // One has gone meanwhile.
    comeBack();
    turn();
    letters->answer(2, u"abd"_s);
    turn();
    // The first of two pages is back, yet the old six rows stay, with the mark that the list is
    // loading. Swapping them now would shorten the list under someone who has scrolled down.
    EXPECT_EQ(letters->shown(), u"abcdef…") << "Nothing moves until all of it has come";
    letters->answer(3, u"efg"_s);
    turn();
    // c has gone and the later letters have moved up, so the two pages give "abd" and "efg". Six
    // rows are there again, and the next page is asked for at offset 6.
    EXPECT_EQ(letters->shown(), u"abdefg");
    letters->start(false);
    turn();
    EXPECT_EQ(letters->offsets, (std::vector<qint64>{0, 3, 0, 3, 6}));
}

TEST(ConsolePages, AreSoughtToTheirEndWhateverIsOnItsWay) {
    TestClock clock;
    const auto letters = make<Letters>();
    const auto turn = [&] { clock.advance(0); };
    letters->begin(clock);
    // A further page is already on its way when loadRest() begins, so the two must not get in each
    // other's way or add the same rows twice.
    letters->start(false);
    Task<>::start([letters] { return letters->loadRest([] { return true; }); });
    turn();
    letters->answer(1, u"def"_s);
    turn();
    // The size is read anew in each round because an answer can lead to another fetch. The answer
    // goes by the offset: 3 gets "def" with more to come, and anything else gets "gh" as the end.
    // So it doesn't matter whether loadRest() asks for the second page again or goes straight on
    // to the third.
    for (std::size_t next = 2; next < letters->calls.size(); ++next) {
        letters->answer(next, letters->offsets[next] == 3 ? u"def"_s : u"gh"_s, letters->offsets[next] == 3);
        turn();
    }
    EXPECT_EQ(letters->shown(), u"abcdefgh");
}

TEST(ConsolePages, TellOfChangesUntilTheLastIsDone) {
    TestClock clock;
    const auto letters = make<Letters>();
    std::vector<Continuation<int>> changes;
    // Each change waits in the list until the test ends it, so the test decides which of the two
    // is done first and how it ends.
    const auto change = [&]() -> Task<int> {
        co_return co_await continuation<int>([&](const Continuation<int>& each) { changes.push_back(each); });
    };
    for (int i = 0; i < 2; ++i)
        Task<>::start([&]() -> Task<> { co_await letters->perform(change(), u"Done"_s); });
    clock.advance(0);
    EXPECT_TRUE(letters->isPerforming);
    changes.at(0).fail(std::make_exception_ptr(TemplatesAPIError(TemplatesAPIError::HTTP{500, u"No way through"_s})));
    clock.advance(0);
    // One change has failed and the other is still running. A plain flag cleared by the first to
    // finish would be false here already.
    EXPECT_TRUE(letters->isPerforming);
    EXPECT_FALSE(letters->statusMessage.get());
    changes.at(1).resume(1);
    clock.advance(0);
    EXPECT_FALSE(letters->isPerforming);
    // The message comes from the change that succeeded, and the earlier failure doesn't keep it
    // back.
    EXPECT_EQ(letters->statusMessage.get(), u"Done"_s);
}

TEST(ConsoleTitles, TakeTheFirstNameThatThereIs) {
    const std::map<QString, QString> both{{u"de"_s, u"Wind (de)"_s}, {u"en"_s, u"Wind (en)"_s}};
    // The name itself goes first. An empty one counts as missing and gives way to the English
    // translation, although "de" comes earlier in the map. Without English, a translation that
    // exists is taken before the fallback "?".
    EXPECT_EQ(adminName(V2Tag{.name = u"Wind"_s, .translationsMap = both}, u"?"_s), u"Wind");
    EXPECT_EQ(adminName(V2Tag{.name = u""_s, .translationsMap = both}, u"?"_s), u"Wind (en)");
    EXPECT_EQ(adminName(V2Gallery{.translationsMap = {{u"fr"_s, u"Vent"_s}}}, u"?"_s), u"Vent");
    // A tag without name and translations is called by its number, with the emoji still in front.
    EXPECT_EQ(adminDisplayTitle(V2Tag{.identifier = 7, .emoji = u"💨"_s}), u"💨 #7");

    // Languages are trimmed and put in lower case, so " DE " and "de" are the same and the later
    // entry wins: "Sturm" replaces "Wind". The French one holds just a space and is left out.
    const AdminTranslationFields fields{
        {u"1"_s, u" DE "_s, u"Wind"_s}, {u"2"_s, u"fr"_s, u" "_s}, {u"3"_s, u"de"_s, u"Sturm"_s}};
    EXPECT_EQ(translationsFrom(fields), (std::map<QString, QString>{{u"de"_s, u"Sturm"_s}}));
}

struct Parts : ObservableObject {
    Published<V2ProjectType> type = V2ProjectType::template_;
    Published<AdminPlatformFilter> platform = AdminPlatformFilter::ios;
    Published<AdminTranslationFields> translations = translationFields({{u"en"_s, u"Wind"_s}, {u"ru"_s, u"Ветер"_s}});
    Published<bool> isChoosing = false;
    // Tag 2 is one that the catalogue knows and 77 is not, which tries a choice whose name can't
    // be looked up.
    Published<std::vector<qint64>> tags = std::vector<qint64>{2, 77};
    // A plain list, as nothing on the screen is drawn from it. The test reads it to see which
    // closures ran, and in what order.
    QStringList taps;
};

struct PartsScreen {
    Ref<Parts> s;

    View body() const {
        const Views chips{StatusChip(u"Published"_s, AdminColor::green()), StatusChip(u"Live"_s, AdminColor::blue()),
                          StatusChip(u"Template"_s, AdminColor::purple()), StatusChip(u"Android"_s, AdminColor::teal()),
                          StatusChip(u"Pinned"_s, AdminColor::pink())};
        const AdminRow row{.title = u"Slow mornings"_s, .chips = chips, .captions = {u"Updated Dec 28, 2025"_s}};
        // The same row without the sign of a link, because a tap on it runs a closure and leads
        // nowhere.
        AdminRow plain = row;
        plain.isLink = false;
        // The closures below copy the reference to the state instead of capturing this, since they
        // can run after this short-lived view is gone.
        const View list =
            List({Section(SectionTitle("Filters", u"iOS"_s),
                          {FilterBar({projectTypeTile(s->type), platformTile(s->platform)}).listRowInsets({})}),
                  Section(SectionTitle("Galleries", u"30/120"_s),
                          {NavigationLink(row, [] { return Text("detail"); }),
                           AdminSelectableRow(true, plain, [s = s] { s->taps << u"row"_s; }), AdminLoadingRow("more")}),
                  Section("Translations", {AdminTranslationRows(s->translations, "admin.tags.editor.lang",
                                                                "admin.tags.editor.translationValue",
                                                                "admin.tags.editor.noTranslations")}),
                  Section("Tags", {Button("Choose tags", [s = s] { s->isChoosing = true; })})});
        return adminScreenChrome(list, u"Parts"_s)
            .toolbar(Trailing,
                     {AdminSelectionToggleToolbarButton(true, "Select", "Done", [s = s] { s->taps << u"done"_s; })})
            .safeAreaInset(
                Bottom, AdminFeedQuickActionsBar([s = s] { s->taps << u"top"_s; }, [s = s] { s->taps << u"more"_s; }))
            .sheet(s->isChoosing, [s = s] {
                // The sheet begins with the tags chosen so far, and its callback replaces the
                // whole list with the one it hands back.
                return AdminTagPickerSheet("Tags", V2ProjectType::template_, s->tags, {},
                                           [s = s](const auto& chosen, const auto&) { s->tags = chosen; });
            });
    }
};

TEST(ConsoleParts, FindAndChooseTags) {
    const auto parts = make<Parts>();
    Console screen{NavigationStack(PartsScreen{parts})};
    screen.wait(0.3);
    screen.save("console-parts");
    screen.tap("Top");
    screen.tap("Done");
    EXPECT_EQ(parts->taps.join(u' '), u"top done");

    screen.tap("Choose tags");
    screen.until(u"🎈 Invitations"_s);
    screen.tap("🎈 Invitations");
    EXPECT_TRUE(screen.shows("#77")) << "it is chosen, though nobody knows it";
    screen.save("console-tag-picker");

    // Three letters are one search, and what is chosen stays in sight.
    Console::sent(u"tags/search"_s);
    screen.tap("Search tags");
    screen.type("shop");
    screen.untilGone(u"☕️ Cafés and kitchens"_s);
    // The log was emptied before typing, so this request comes from the search field and carries
    // the whole word.
    EXPECT_EQ(Console::sent(u"tags/search"_s)["query"], Value(u"shop"_s));
    EXPECT_TRUE(screen.shows("🎈 Invitations"));
    screen.tap("Save");
    screen.wait(0.6);
    // The new tag goes to the end, and the earlier ones keep their order. 77 survives the saving,
    // though the catalogue can't name it.
    EXPECT_EQ(parts->tags, (std::vector<qint64>{2, 77, 3}));
}

struct Choice : ObservableObject {
    // Starts with an id that no listed project has, to see that choosing another one doesn't drop
    // it.
    Published<std::vector<QString>> projects = std::vector<QString>{u"unknown"_s};
    Published<QString> gallery;
    Published<bool> isChoosingProjects = false, isChoosingGallery = false, isBusy = false;
};

struct ChoiceScreen {
    Ref<Choice> choice;

    View body() const {
        const V2Project tall{
            .id = u"slow-sunday"_s, .previewUrl = u"previews/slow-sunday.webp"_s, .width = 1080, .height = 1920};
        // Has neither preview nor size, so the thumbnail has to do without both, next to a project
        // that has them.
        const V2Project nowhere{.id = u"nowhere"_s};
        // Makes the action for a button that opens a sheet. The closure keeps a Binding to the
        // flag, as it runs long after the call that made it has returned.
        const auto set = [](Published<bool>& flag) { return [flag = Binding<bool>(flag)] { flag.set(true); }; };
        return List({Section("Projects",
                             {HStack(12, {AdminProjectThumbnailView{tall}, AdminProjectThumbnailView{nowhere}}),
                              AdminProjectDetailPreviewView(tall)}),
                     Section("Choose", {Button("Projects of it", set(choice->isChoosingProjects)),
                                        Button("Its gallery", set(choice->isChoosingGallery))})})
            .sheet(choice->isChoosingProjects,
                   [choice = choice] { return AdminProjectPickerSheet(V2ProjectType::template_, choice->projects); })
            .sheet(choice->isChoosingGallery,
                   [choice = choice] { return AdminGalleryPickerSheet(V2ProjectType::template_, choice->gallery); })
            .overlay(when(choice->isBusy, [] {
                return AdminBusyCard("Uploading the project", "Keep this window open for a moment.");
            }));
    }
};

TEST(ConsoleParts, FindProjectsAndGalleries) {
    const auto choice = make<Choice>();
    Console screen{ChoiceScreen{choice}};
    screen.tap("Projects of it");
    screen.until(u"slow-sunday"_s);
    screen.save("console-project-picker");
    screen.tap("Search");
    // Capitals find "lemonade" as well, so the search takes no notice of case.
    screen.type("LEMON");
    screen.untilGone(u"slow-sunday"_s);
    // The place is noted before the tap, because a row that moved to the chosen ones at once would
    // slip away from under the pointer.
    const double place = screen.place(u"lemonade"_s).midY();
    screen.tap("lemonade");
    EXPECT_EQ(screen.place(u"lemonade"_s).midY(), place) << "another click would mean the same one";
    screen.tap("Save");
    screen.wait(0.6);
    EXPECT_EQ(choice->projects, (std::vector<QString>{u"unknown"_s, u"lemonade"_s}));
    const auto search = make<ProjectSearch>(V2ProjectType::template_);
    // The word for the type must not match by itself. If it did, searching for "Template" would
    // bring back as many projects as searching for nothing.
    EXPECT_LT(waitFor(search->find(u"Template"_s)).size(), waitFor(search->find({})).size()) << "all are templates";

    Catalogue::trouble(u"fail=galleries/search"_s);
    screen.tap("Its gallery");
    screen.until(u"No galleries found"_s);
    screen.save("console-gallery-picker-failed");
    Catalogue::trouble();
    screen.tap("Search galleries");
    // The field is still empty. Pressing enter has to search again all the same, since this is the
    // way out after a failed load.
    screen.press(UIKey::Code::enter);
    screen.until(u"🛋️ Lazy weekends"_s);
    screen.save("console-gallery-picker");
    screen.tap("🛋️ Lazy weekends");
    screen.wait(0.6);
    // Only one gallery can be chosen, so the tap on it is enough and no "Save" is needed.
    EXPECT_EQ(choice->gallery, u"lazy-weekends");
    EXPECT_FALSE(screen.shows("Search galleries")) << "the first choice closes the sheet";
    // Nothing in this screen sets the flag, so the test does it to bring up the card that covers
    // the rest.
    choice->isBusy = true;
    screen.wait(0.3);
    screen.save("console-busy");
}

} // namespace
