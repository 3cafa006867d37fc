// What an editor of the catalogue does with its galleries.

#include "Vantile/console/galleries/AdminGalleriesView.h"
#include "Vantile/console/galleries/AdminGalleryEditorSheet.h"
#include "tests/console/Console.h"
#include "tests/support/WaitFor.h"

#include <limits>

using namespace Qt::StringLiterals;

namespace {

using Payload = AdminGalleryEditorPayload;

// Compact JSON with dates in ISO 8601. As the texts are compared whole, the order of the fields
// and those left out are checked as well.
template <class Record>
QString textOf(const Record& record) {
    return QString::fromUtf8(encodeJSON(record, JSONStyle::compact, Coder::Dates::iso8601));
}

// Shows what is further down and waits until the movement has run out.
void scroll(Console& screen) {
    screen.drag({195, 700}, {0, -500});
    screen.wait(1);
}

// A gallery with something for both modes: tags and a project for the one, a query and a threshold
// for the other. The blanks in name and query are there to be cut off.
Payload walls() {
    return {.name = u" Walls "_s,
            .filterTags = {2, 1},
            .projectIds = {u"osen"_s},
            .vectorQuery = u" "_s,
            .similarityThreshold = 0.5};
}

TEST(ConsoleGalleries, SendWhatTheirModeNeeds) {
    Payload payload = walls();
    // In the mode for tags the query goes out as an empty text and the threshold is left out.
    // Without an ID this is a new gallery, and the name loses its blanks.
    EXPECT_EQ(textOf(makeUpsertRequest({}, {}, payload)),
              uR"({"projectType":"template","name":"Walls","pin":false,"published":true,"filterTags":[2,1],)"
              uR"("combineTags":[],"projectIds":["osen"],"projectSort":"popular","filterMode":"tags",)"
              uR"("vectorQuery":"","timeFilter":"all","favorite":false,"test":false})");
    // A preview has no name and no query here but does carry the threshold, along with the part of
    // the result that is wanted: 20 projects after the first 40.
    EXPECT_EQ(textOf(makePreviewRequest(payload, 20, 40)),
              uR"({"projectType":"template","filterTags":[2,1],"projectIds":["osen"],"projectSort":"popular",)"
              uR"("filterMode":"tags","similarityThreshold":0.5,"timeFilter":"all","favorite":false,"test":false,)"
              uR"("limit":20,"offset":40})");

    // The other way round: tags and projects are now sent as empty lists, so that none stay behind
    // on the server, and query and threshold are filled in.
    payload.filterMode = V2GalleryFilterMode::vector;
    payload.vectorQuery = u" old walls"_s;
    payload.timeFilter = V2TimeFilter::custom;
    // The dates are in the wrong order on purpose, 2 January before 1 January. The request turns
    // them round.
    payload.dateFrom = Date::since1970(86400);
    payload.dateTo = Date::since1970(0);
    EXPECT_EQ(textOf(makeUpsertRequest(u"w"_s, V2ProjectType::template_, payload)),
              uR"({"id":"w","name":"Walls","pin":false,"published":true,"filterTags":[],"combineTags":[],)"
              uR"("projectIds":[],"projectSort":"popular","filterMode":"vector","vectorQuery":"old walls",)"
              uR"("similarityThreshold":0.5,"timeFilter":"custom",)"
              uR"("dateRange":{"from":"1970-01-01T00:00:00Z","to":"1970-01-02T00:00:00Z"},)"
              uR"("favorite":false,"test":false})");

    // Tags and projects of one type mean nothing to another.
    const auto other = makeUpsertRequest(u"w"_s, V2ProjectType::calendar, payload);
    // The second argument is the type the gallery had so far. As it differs from the one in the
    // form, the three lists are missing from the request, which is not the same as being empty.
    EXPECT_EQ(other.projectType, V2ProjectType::template_);
    EXPECT_FALSE(other.selection.filterTags || other.selection.combineTags || other.selection.projectIds);
}

TEST(ConsoleGalleries, AreCheckedBeforeTheyAreSent) {
    // Changes one thing in a payload that is otherwise good and returns the last part of the key
    // of the message, or an empty text if there is nothing to complain about.
    const auto problem = [](auto change) {
        Payload payload = walls();
        change(payload);
        return validationKey(payload).value_or(QString()).section(u'.', -1);
    };
    EXPECT_EQ(problem([](Payload&) {}), u"");
    EXPECT_EQ(problem([](Payload& p) { p.name = u" "_s; }), u"nameRequired");
    // The query of walls() is blank. That is fine for tags, but a search by vector needs one.
    EXPECT_EQ(problem([](Payload& p) { p.filterMode = V2GalleryFilterMode::vector; }), u"vectorQueryRequired");
    // NaN is neither below 0 nor above 1, so a check that looks for just these two would let it
    // pass.
    for (const double threshold : {-0.1, 1.01, std::numeric_limits<double>::quiet_NaN()})
        EXPECT_EQ(problem([=](Payload& p) { p.similarityThreshold = threshold; }), u"similarityRange") << threshold;
    // The upper end belongs to the range.
    EXPECT_EQ(problem([](Payload& p) { p.similarityThreshold = 1; }), u"");
}

TEST(ConsoleGalleries, OpenInTheEditorAsTheyAre) {
    // The state of the editor is made without a screen, so the fields can be read as they are
    // filled at the start.
    const auto stateOf = [](const V2Gallery& gallery) {
        return make<AdminGalleryEditorSheet::State>(AdminGalleryEditorSheet{gallery, make<AdminGalleriesViewModel>()});
    };
    // A stored gallery with contradictions and gaps: a query although the mode says tags, an
    // unknown sort order, and one date where a range needs two.
    const auto s = stateOf({.translationsMap = {{u"fr"_s, u"Murs"_s}, {u"de"_s, u"Mauern"_s}},
                            .projectSort = u"?"_s,
                            .filterMode = V2GalleryFilterMode::tags,
                            .vectorQuery = u"walls"_s,
                            .similarityThreshold = 1,
                            .timeFilter = u"month3"_s,
                            .timeCustomFilter = std::vector<Date>{Date()}});
    // The query wins over the stored mode. The unknown order becomes "popular", and instead of the
    // incomplete range the form offers seven days, 7 × 86400 = 604800 seconds. The translations
    // are sorted by language, so "de" comes before "fr".
    EXPECT_EQ(s->form->filterMode, V2GalleryFilterMode::vector);
    EXPECT_EQ(s->form->projectSort, V2SortType::popular);
    EXPECT_EQ(s->form->timeFilter, V2TimeFilter::month3);
    EXPECT_EQ(s->form->dateTo.timeIntervalSince(s->form->dateFrom), 604800);
    EXPECT_EQ(s->similarityThresholdText.get(), u"1.0");
    EXPECT_EQ(s->translationRows->front().lang, u"de");
    // A comma will do as the decimal point and blanks are ignored. Text that is a number only in
    // part gives no threshold at all, not 0.3.
    const struct {
        const char* text;
        std::optional<double> threshold;
    } cases[]{{" 0,35 ", 0.35}, {"1e-1", 0.1}, {"0.3x", {}}, {"", {}}};
    for (const auto& [text, threshold] : cases) {
        s->similarityThresholdText = QString::fromLatin1(text);
        EXPECT_EQ(s->makePayload().similarityThreshold, threshold) << text;
    }
    // A blank query doesn't count, so the mode stays with the tags.
    EXPECT_EQ(stateOf({.vectorQuery = u" "_s})->form->filterMode, V2GalleryFilterMode::tags);
}

TEST(ConsoleGalleries, AreIndexedAndTranslatedAgain) {
    Console screen{NavigationStack(AdminGalleriesView())};
    screen.until(u"🥐 Open a café"_s);
    screen.save("admin-galleries");
    // What the list asks for without any filter chosen: published galleries that are not for
    // tests. Later tests depend on it, as a gallery that is no longer published drops out.
    EXPECT_EQ(Console::sentText(u"galleries/search"_s),
              uR"({"lang":"en","limit":50,"offset":0,"projectType":"template","published":true,"test":false})");
    // Chooses two galleries, then taps the action twice, once to open the question and once to
    // answer it. A success empties the choice but not the mode for choosing, so the next call can
    // start with its taps right away.
    const auto work = [&](const char* action, const char* question, const char* result) {
        screen.tap("🥐 Open a café");
        screen.tap("🚲 Out of town");
        screen.save("admin-galleries-chosen");
        screen.tap(action);
        screen.wait(0.6);
        EXPECT_TRUE(screen.shows(question));
        screen.tap(action);
        screen.closeAlert(result);
        EXPECT_TRUE(screen.shows("0 chosen"));
    };
    screen.tap("Choose several");
    work("Index again", "Index the chosen galleries again?", "Sent to be indexed again: 2");
    work("Translate again", "Translate the chosen galleries again?", "Sent to be translated again: 2");
    EXPECT_EQ(Console::sentText(u"admin/galleries/retranslate"_s),
              uR"({"ids":["open-a-cafe","out-of-town"],"overwrite":false})");
    screen.tap("Done");

    // A filter that is chosen during a load has the last word.
    Catalogue::trouble(u"slow=galleries/search"_s);
    screen.tap("Test: Live");
    screen.tap("Test");
    screen.tap("Published: Published");
    screen.tap("Unpublished");
    screen.until(u"No galleries yet"_s);
    Catalogue::trouble();
    // The last request has to carry both filters, although the second was chosen while the list
    // was still loading for the first.
    const JSONValue body = Console::sent(u"galleries/search"_s);
    EXPECT_EQ(body["test"], Value(true));
    EXPECT_EQ(body["published"], Value(false));
}

TEST(ConsoleGalleries, AreMadePreviewedChangedAndTakenAway) {
    Console screen{NavigationStack(AdminGalleriesView())};
    screen.until(u"🥐 Open a café"_s);
    screen.tap("New gallery");
    screen.wait(0.6);
    screen.tap("Name");
    screen.type(u"Morning"_s);
    screen.save("admin-gallery-new");
    scroll(screen);
    // The field for the tags lies below its label, so the tap goes 30 under the label's lower
    // edge.
    screen.tap({100, screen.place(u"Filter tags"_s).maxY() + 30});
    screen.until(u"☕️ Cafés and kitchens"_s);
    screen.tap("☕️ Cafés and kitchens");
    // This Save belongs to the choice of tags and leads back to the form. The gallery itself is
    // not sent yet.
    screen.tap("Save");
    screen.wait(0.6);
    EXPECT_TRUE(screen.shows("☕️ Cafés and kitchens"));
    screen.save("admin-gallery-tags");
    scroll(screen);
    Console::sent({});
    screen.tap("Show the projects");
    screen.until(u"slow-sunday"_s);
    screen.save("admin-gallery-preview");
    // The first call is meant, not the last one: a list that loads further pages would send more
    // of them, with higher offsets.
    EXPECT_EQ(Console::allSent(u"admin/galleries/preview"_s).at(0)["offset"], Value(0));
    screen.tap("Cancel");
    screen.wait(0.6);

    Catalogue::trouble(u"fail=admin/galleries/create"_s);
    // The creation fails, and the form has to stay open with what was typed, since the second Save
    // goes out without anything being entered again.
    screen.tap("Save");
    screen.closeAlert("That didn't work");
    Catalogue::trouble();
    screen.tap("Save");
    screen.closeAlert("The gallery is created.");
    const JSONValue made = Console::sent(u"admin/galleries/create"_s);
    EXPECT_EQ(made["name"], Value(u"Morning"_s));
    EXPECT_EQ(made["filterTags"].entries().size(), 1u);

    screen.tap("Search galleries");
    screen.type(u"morning"_s);
    // The search waits for Enter. Once the other gallery is gone, the list shows what was found.
    screen.press(UIKey::Code::enter);
    screen.untilGone(u"🥐 Open a café"_s);
    screen.tap("Morning");
    screen.wait(0.6);
    screen.save("admin-gallery");

    // Another type is a question. The list then no longer has it.
    scroll(screen);
    screen.tap("Edit");
    screen.wait(0.6);
    screen.save("admin-gallery-editor");
    screen.tap("Template");
    screen.tap("Calendar");
    EXPECT_TRUE(screen.shows("Edit gallery"));
    Console::sent({});
    screen.tap("Save");
    screen.wait(0.6);
    screen.save("admin-gallery-type");
    EXPECT_TRUE(screen.shows("Save with another project type?"));
    // The question alone sends nothing. The update follows after OK.
    EXPECT_TRUE(Console::sent(u"admin/galleries/update"_s).isNull());
    screen.tap("OK");
    screen.closeAlert("The gallery is saved.");
    const JSONValue update = Console::sent(u"admin/galleries/update"_s);
    EXPECT_EQ(update["projectType"], Value(u"calendar"_s));
    // The tag chosen before belongs to templates, so the request leaves the tags out when the type
    // changes.
    EXPECT_TRUE(update["filterTags"].isNull());
    screen.untilGone(u"Edit gallery"_s);

    scroll(screen);
    screen.tap("Delete gallery");
    screen.wait(0.6);
    screen.save("admin-gallery-delete");
    screen.tap("Delete gallery");
    screen.closeAlert("The gallery is deleted.");
    EXPECT_EQ(Console::sent(u"admin/galleries/delete"_s)["id"], update["id"]);
}

// Two editors have the same gallery open. What one of them empties stays empty.
TEST(ConsoleGalleries, KeepWhatSomebodyElseHasChangedMeanwhile) {
    // Puts the sample data back, here and at the end, since this test changes a gallery that
    // others look for by name.
    Catalogue::renew();
    const Console somebodySignedIn{Text(QString())};
    const auto model = make<AdminGalleriesViewModel>();
    waitFor(model->load(true));
    // Returns a copy of the gallery as the model has it at this moment, so "opened" keeps its old
    // state through the updates. The gallery has to be in the list, as the result of the search is
    // used unchecked.
    const auto now = [&] { return *std::ranges::find(model->items.get(), u"open-a-cafe"_s, &V2Gallery::id); };
    const V2Gallery opened = now();
    // Both forms start from the same state, and each update is told that state along with the
    // form. It can thus send what its own editor has changed: the second one still has the old
    // name and emoji, but doesn't write them back.
    Payload one = Payload::of(opened), other = one;
    one.name = u"Open a bakery"_s;
    one.emoji = QString();
    other.author = u"Mila"_s;
    EXPECT_TRUE(waitFor(model->update(opened, one)));
    EXPECT_TRUE(waitFor(model->update(opened, other)));
    EXPECT_EQ(now().name, one.name);
    EXPECT_FALSE(now().emoji);
    EXPECT_EQ(now().author, other.author);

    // What the form has shown is what visitors get.
    V2Gallery mixed = now();
    // Stored with the mode for tags, but with a query, which the form shows as a search by vector.
    mixed.filterMode = V2GalleryFilterMode::tags;
    mixed.filterTags = std::vector<qint64>{1};
    mixed.vectorQuery = u"coffee"_s;
    Console::sent({});
    // Nothing was changed in the form, and yet the mode goes out as "vector" and the tags as an
    // empty list, because the form differs from what was stored.
    EXPECT_TRUE(waitFor(model->update(mixed, Payload::of(mixed))));
    const JSONValue body = Console::sent(u"admin/galleries/update"_s);
    EXPECT_EQ(body["filterMode"], Value(u"vector"_s));
    EXPECT_EQ(textOf(body["filterTags"]), u"[]");
    Catalogue::renew();
}

// Otherwise the next change would take back the one before.
TEST(ConsoleGalleries, AreShownAsTheyAreWhenTheListHasLostThem) {
    Catalogue::renew();
    Console screen{NavigationStack(AdminGalleriesView())};
    screen.until(u"🥐 Open a café"_s);
    screen.tap("🥐 Open a café");
    screen.wait(0.6);
    scroll(screen);
    Console::sent({});
    // The first round takes the gallery off the list, which asks for published ones. The second
    // goes on from the screen that is still open.
    for (const char* const field : {"Published", "Pinned"}) {
        screen.tap("Edit");
        screen.wait(0.6);
        screen.tap(field);
        screen.tap("Save");
        screen.closeAlert("The gallery is saved.");
    }
    // Both bodies come from one look, as a second would find the record empty. Each has the ID and
    // the one field that was changed, so setting the pin says nothing about "published".
    const auto updates = Console::allSent(u"admin/galleries/update"_s);
    ASSERT_EQ(updates.size(), 2u);
    EXPECT_EQ(textOf(updates[0]), uR"({"id":"open-a-cafe","published":false})");
    EXPECT_EQ(textOf(updates[1]), uR"({"id":"open-a-cafe","pin":true})");
    Catalogue::renew();
}

} // namespace
