// What the lists of the catalogue ask for and keep, whoever answers first.

#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/templates/ColorPickerViewModel.h"
#include "Vantile/templates/FeedViewModel.h"
#include "Vantile/templates/FormatFilterOption.h"
#include "Vantile/templates/SearchViewModel.h"
#include "Vantile/templates/SimilarProjects.h"
#include "Vantile/templates/TemplatesList.h"
#include "platform/foundation/CoderTemplates.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UserDefaults.h"
#include "tests/support/FakeTransport.h"
#include "tests/support/TestClock.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Gives the view models a real network manager over a fake transport and a clock that moves only
// when told. Requests are kept in the order they were sent, and a test answers them by index, in
// whatever order it likes.
struct TemplatesLists : testing::Test {
    // In a later turn, as the screens do.
    template <class Model, class Owner, class... Parameter>
    void start(const Ref<Model>& model, Task<> (Owner::*work)(Parameter...),
               std::type_identity_t<Parameter>... values) {
        // The lambda copies the model and the values, so they outlive this call while the task is
        // suspended. Values take no part in template deduction, which lets them convert to the
        // parameter types of the method. Advancing by 0 then runs what is due, up to the first
        // real wait.
        Task<>::start([=] { return ((*model).*work)(values...); });
        clock.advance(0);
    }

    std::size_t requests() const { return network.exchanges.size(); }
    // There must be a request already, as back() has nothing to give on an empty list, and its
    // body must be held as bytes.
    JSONValue lastBody() const { return readJSON(std::get<QByteArray>(network.exchanges.back()->request.body)); }
    QString lastPath() const { return network.exchanges.back()->request.url().path().section(u"/v2/"_s, 1); }

    // Both data and meta are raw JSON put into the reply as they are. The clock is advanced by 0
    // so that the model has taken in the answer when this returns.
    void answer(std::size_t request, const QByteArray& data, const QByteArray& meta = "null") {
        network.exchanges[request]->answer(200, R"({"success": true, "data": )" + data + R"(, "meta": )" + meta + '}');
        clock.advance(0);
    }
    void fail(std::size_t request) {
        network.exchanges[request]->fail(URLError::timedOut);
        clock.advance(0);
    }

    TestClock clock;
    FakeTransport network;
    UserDefaults defaults;
    const Ref<TemplatesNetworkManager> manager = make<TemplatesNetworkManager>(
        make<URLSession>(network.transport()),
        make<TemplatesConfigStore>(defaults,
                                   std::vector<TemplatesEnvironment>{
                                       {.id = u"1"_s, .apiBaseURL = QUrl(u"https://api.test/"_s), .apiKey = u"key"_s}}),
        defaults);
};

// "ab" stands for the templates "a" and "b".
QByteArray projects(const QByteArray& names) {
    QByteArrayList all;
    for (const char name : names)
        all += QByteArray(R"({"_id": ")") + name + R"(", "imageUrl": "i", "previewUrl": "p", "projectUrl": "u"})";
    return '[' + all.join(',') + ']';
}
// The shape of a search reply: an object with its own hasMore, where projects() gives a bare
// array. Each item gets a score by putting one in front of its imageUrl.
QByteArray found(const QByteArray& names, bool hasMore = false) {
    return R"({"total": 9, "hasMore": )" + QByteArray(hasMore ? "true" : "false") + R"(, "items": )" +
           projects(names).replace(R"("imageUrl")", R"("score": 1, "imageUrl")") + '}';
}
// Exactly as many records as the limit of 20 that the models ask for, so it makes a full page.
const QByteArray twenty = "abcdefghijklmnopqrst";

// Each id is one letter, so the whole list, with its order and any duplicates, can be compared as
// one short string.
QByteArray names(const TemplatesList& list) {
    QByteArray all;
    for (const TemplateProject& project : list.projects.get())
        all += project.id.toLatin1();
    return all;
}

// A search waits for a pause before it asks. The first text is replaced after 0.4 s, and the
// second has also waited only 0.4 s when nothing has been sent yet. After 0.2 s more one request
// goes out, for the trimmed "tea", and "te" is never asked for.
TEST_F(TemplatesLists, AskOnceForEachPauseInTyping) {
    const auto model = make<SearchViewModel>(manager);
    start(model, &SearchViewModel::search, u"te"_s);
    clock.advance(0.4);
    start(model, &SearchViewModel::search, u" tea "_s);
    clock.advance(0.4);
    EXPECT_EQ(requests(), 0u);
    EXPECT_TRUE(model->isLoading);
    clock.advance(0.2);
    ASSERT_EQ(requests(), 1u);
    EXPECT_EQ(lastBody(), readJSON(R"({"query": "tea", "projectType": "template", "limit": 20, "offset": 0})"));
    answer(0, found("ab", true));
    EXPECT_EQ(names(*model), "ab");
    EXPECT_FALSE(model->isLoading);

    // The second call comes while the first is under way and sends nothing, so there are 2
    // requests in all. The offset is 2 for the "ab" already received.
    start(model, &SearchViewModel::loadMore);
    start(model, &SearchViewModel::loadMore);
    ASSERT_EQ(requests(), 2u);
    EXPECT_EQ(lastBody()["offset"], Value(2));
    // A failed page leaves the list alone and can be asked for again. The reply after it says
    // there is no more, so the last loadMore sends nothing and the count stays at 3.
    fail(1);
    EXPECT_EQ(names(*model), "ab");
    start(model, &SearchViewModel::loadMore);
    answer(2, found("c"));
    EXPECT_EQ(names(*model), "abc");
    start(model, &SearchViewModel::loadMore);
    EXPECT_EQ(requests(), 3u);

    // A blank text clears the list without a request, and an empty list counts as "found nothing"
    // only after a real question.
    start(model, &SearchViewModel::search, u" \n"_s);
    clock.advance(1);
    EXPECT_EQ(requests(), 3u);
    EXPECT_EQ(names(*model), "");
    EXPECT_FALSE(model->isLoading || model->foundNothing);
}

// Three questions are asked before any is answered. The replies come as 2, 0, 1, and only number
// 2, the last question, may fill the list. Tags and galleries are asked at once, while a typed
// text first waits for its pause.
TEST_F(TemplatesLists, KeepOnlyWhatTheLastQuestionFinds) {
    const auto model = make<SearchViewModel>(manager);
    start(model, &SearchViewModel::search, u"tea"_s);
    clock.advance(0.5);
    start(model, &SearchViewModel::searchTag, 7);
    EXPECT_EQ(lastPath(), u"projects/searchBySource"_s);
    EXPECT_EQ(lastBody()["tagIdentifier"], Value(7));
    start(model, &SearchViewModel::searchGallery, u"g"_s);
    EXPECT_EQ(lastBody()["galleryId"], Value(u"g"_s));
    answer(2, projects(twenty));
    answer(0, found("x"));
    answer(1, projects("y"));
    EXPECT_EQ(names(*model), twenty);

    // A full page promises another one, which comes too late.
    start(model, &SearchViewModel::loadMore);
    // A bare array carries no hasMore, so a page of 20 is taken as a sign that there are others.
    EXPECT_EQ(lastBody()["offset"], Value(20));
    start(model, &SearchViewModel::searchFormats, std::vector{203, 916});
    EXPECT_EQ(lastPath(), u"projects/search"_s);
    // Of the two formats only one ratio goes into the filter, 9 / 16 = 0.5625.
    EXPECT_EQ(lastBody()["filter"],
              readJSON(R"({"aspectRatio": {"target": 0.5625, "tolerance": 0.01}, "published": true})"));
    // Request 3 is the next page of the gallery, which is no longer wanted, so "z" is dropped.
    // Request 4 belongs to the formats, and its empty array is what sets foundNothing.
    answer(3, projects("z"));
    answer(4, "[]");
    EXPECT_EQ(names(*model), "");
    EXPECT_TRUE(model->foundNothing);

    // A new question takes back foundNothing before its answer is there.
    start(model, &SearchViewModel::searchTag, 8);
    EXPECT_FALSE(model->foundNothing);
    fail(5);
    EXPECT_EQ(model->errorMessage.get(), u"The connection is too slow just now. Try again."_s);
    // Reload repeats the last question, here tag 8, and clears the error at once.
    start(model, &SearchViewModel::reload);
    EXPECT_FALSE(model->errorMessage.get());
    answer(6, projects("t"));
    EXPECT_EQ(names(*model), "t");
}

// Discovery needs three replies: tags, a mixed list of tags and galleries, and galleries. A second
// call during the first adds no requests, so there are 3 and not 6.
TEST_F(TemplatesLists, ProposeTagsAndCollections) {
    const auto model = make<SearchViewModel>(manager);
    start(model, &SearchViewModel::loadDiscover);
    start(model, &SearchViewModel::loadDiscover);
    ASSERT_EQ(requests(), 3u);
    // Of five tags two remain. "tea" repeats "Tea" but for its case, "Stories 9 × 16" is a format
    // label, and the fourth has a blank English title, which its Russian one does not make up for.
    answer(0, R"([{"_id": "1", "identifier": 1, "translationsMap": {"en": "Tea"}, "colorBackground": "#112233"},
                  {"_id": "2", "identifier": 2, "translationsMap": {"en": "tea"}},
                  {"_id": "3", "identifier": 3, "translationsMap": {"en": "Stories 9 × 16"}},
                  {"_id": "4", "identifier": 4, "translationsMap": {"en": " ", "ru": "Чай"}},
                  {"_id": "5", "identifier": 5, "translationsMap": {"en": "Café"}}])");
    answer(1, R"([{"type": "tag", "data": {"_id": "1", "identifier": 1, "translationsMap": {}}},
                  {"type": "gallery", "data": {"_id": "g", "name": "Rain", "translationsMap": {}, "projectIds": ["1", "2", "3", "4", "5", "6"],
                   "previewProjects": )" +
                  projects("abcde") + R"(}}])");
    // Gallery "g" was in the reply before and is not listed twice, and "i" has no previews and is
    // left out. That leaves "g" and "h", the latter titled by its translation "Breeze" and not by
    // its name.
    answer(2, R"([{"_id": "g", "name": "Rain again", "translationsMap": {}, "previewProjects": )" + projects("a") +
                  R"(},
                  {"_id": "h", "name": "Wind", "translationsMap": {"en": "Breeze"}, "previewProjects": )" +
                  projects("ab") + R"(},
                  {"_id": "i", "name": "Nothing", "translationsMap": {}}])");
    QStringList tags;
    for (const PopularTagItem& tag : model->popularTags.get())
        tags += tag.title;
    EXPECT_EQ(tags, QStringList({u"Tea"_s, u"Café"_s}));

    // Then it asks how many templates each collection has.
    EXPECT_EQ(lastBody(), readJSON(R"({"galleryId": "g", "projectType": "template", "limit": 1, "offset": 0})"));
    // The counts are asked for one after another: request 4, for "h", follows only when 3 is
    // answered. The total of 31 comes from meta. Where the count fails, the number of previews
    // stands in for it, 2 for "h". Of the five previews of "g" four are kept.
    answer(3, projects("a"), R"({"total": 31})");
    fail(4);
    ASSERT_EQ(model->popularCollections->size(), 2u);
    const auto& collections = model->popularCollections.get();
    EXPECT_EQ(collections[0].itemCount, 31);
    EXPECT_EQ(collections[0].previewProjects.size(), 4u);
    EXPECT_EQ(collections[1].title, u"Breeze"_s);
    EXPECT_EQ(collections[1].itemCount, 2);
    EXPECT_FALSE(model->isLoadingDiscover);
}

// A cancelled visit must not leave the model believing that it is still loading, or the next visit
// would send nothing. Each visit sends its own three requests, so there are 6, and those of the
// second are numbers 3 to 5.
TEST_F(TemplatesLists, ProposeAgainToWhoLeftTooSoon) {
    const auto model = make<SearchViewModel>(manager);
    TaskHandle visit = Task<>::start([model] { return model->loadDiscover(); });
    clock.advance(0);
    visit.cancel();
    clock.advance(0);
    start(model, &SearchViewModel::loadDiscover);
    ASSERT_EQ(requests(), 6u);
    answer(3, R"([{"_id": "1", "identifier": 1, "translationsMap": {"en": "Tea"}}])");
    answer(4, "[]");
    answer(5, "[]");
    EXPECT_EQ(model->popularTags->size(), 1u);
}

// Batches may repeat what is already listed, and only new templates are added. "aba" gives a and
// b, two batches bring nothing, and "bc" brings c, which starts the count of fruitless batches
// again. Three more without anything new end the feed.
TEST_F(TemplatesLists, EndTheFeedWhenNothingNewComes) {
    const auto feed = make<FeedViewModel>(manager);
    start(feed, &FeedViewModel::loadMore);
    fail(0);
    EXPECT_TRUE(feed->errorMessage.get());
    std::size_t request = 0;
    // Counts up before it answers, so the first batch answers request 1, as request 0 has failed
    // above.
    const auto next = [&](const QByteArray& batch) {
        start(feed, &FeedViewModel::loadMore);
        answer(++request, projects(batch));
    };
    next("aba");
    EXPECT_FALSE(feed->errorMessage.get());
    next("ba");
    next("ab");
    next("bc");
    for (int i = 0; i < 3; ++i)
        next("cab");
    EXPECT_EQ(names(*feed), "abc");
    start(feed, &FeedViewModel::loadMore);
    EXPECT_EQ(requests(), request + 1) << "it has ended";

    // Pulled down, it begins anew; what fails or is empty changes nothing.
    start(feed, &FeedViewModel::refresh);
    // Refreshing works even after the feed has ended, but an empty reply does not replace the
    // list. With "cd" the list is replaced, and "a" counts as new again, so "da" adds only that.
    answer(++request, "[]");
    EXPECT_EQ(names(*feed), "abc");
    start(feed, &FeedViewModel::refresh);
    answer(++request, projects("cd"));
    EXPECT_EQ(names(*feed), "cd");
    next("da");
    EXPECT_EQ(names(*feed), "cda");
}

// Hue is sent as 0 to 360 and the others as 0 to 100, rounded: 0.9999 * 360 = 359.964 becomes 360,
// and 0.204 becomes 20. A saturation of 4 percent is taken as grey, so hue and saturation are both
// sent as 0, while 8 percent still counts as a colour.
TEST_F(TemplatesLists, SendColoursInDegreesAndPercent) {
    const auto model = make<ColorPickerViewModel>(manager);
    const std::vector<std::pair<UIColor, QByteArray>> colors{
        {UIColor::hsb(0.9999, 1, 0.5), R"({"h": 360, "s": 100, "v": 50})"},
        {UIColor::hsb(0.5, 0.08, 1), R"({"h": 180, "s": 8, "v": 100})"},
        {UIColor::hsb(0.5, 0.04, 0.204), R"({"h": 0, "s": 0, "v": 20})"},
    };
    for (const auto& [color, sent] : colors) {
        start(model, &ColorPickerViewModel::search, color);
        EXPECT_EQ(lastBody()["color"], readJSON(sent));
        answer(requests() - 1, "[]");
    }
}

// A format may be written with x, a slash, × or the Cyrillic letter that looks like x, and may
// have words before it. A slash between numbers is not enough, as 24/7 shows.
TEST(Formats, AreKnownHoweverTheyAreWritten) {
    for (const char* title : {"16 x 9", "3/4", "Stories 9×16", "1 / 1", "2х3"})
        EXPECT_TRUE(isFormatLabel(QString::fromUtf8(title))) << title;
    for (const char* title : {"", "Xmas", "24/7", "Mix 1"})
        EXPECT_FALSE(isFormatLabel(QString::fromUtf8(title))) << title;
    // Labels come in an order of their own, not that of the argument, and 5, which is no known
    // format, is left out.
    EXPECT_EQ(formatLabels({304, 916, 5}), u"9:16 3:4"_s);
}

TEST_F(TemplatesLists, GoOnBehindARecordThatCannotBeRead) {
    // Turns the string id of "c" into a number, so that this one record cannot be decoded while
    // the rest of the reply is sound.
    const auto damaged = [](QByteArray reply) { return reply.replace(R"("_id": "c")", R"("_id": 3)"); };
    const auto model = make<SearchViewModel>(manager);
    start(model, &SearchViewModel::searchTag, 7);
    answer(0, damaged(projects(twenty)));
    EXPECT_EQ(names(*model), QByteArray(twenty).replace("c", ""));
    start(model, &SearchViewModel::loadMore);
    ASSERT_EQ(requests(), 2u) << "the page was full";
    // The offset counts the records received, not those shown. 19 are listed, but the next page
    // begins at 20. With 19 the last record would come twice, and the page would not count as
    // full.
    EXPECT_EQ(lastBody()["offset"], Value(20));

    start(model, &SearchViewModel::search, u"tea"_s);
    clock.advance(0.5);
    answer(2, damaged(found("abcd", true)));
    EXPECT_EQ(names(*model), "abd");
    start(model, &SearchViewModel::loadMore);
    // The same for a search: 4 records came and 3 are shown.
    EXPECT_EQ(lastBody()["offset"], Value(4));
}

// The template itself, "s", and repeated ones are left out of its similar ones, so "sabba" shows
// as "ab". The offset still moves by all 5 records.
TEST_F(TemplatesLists, ShowWhatIsSimilarOnce) {
    const auto similar = make<SimilarProjects>(u"s"_s, manager);
    const auto pages = make<TemplatePages>();
    Task<>::start([=] { return pages->load([=](qint64 offset) { return similar->page(offset); }); });
    clock.advance(0);
    answer(0, found("sabba", true));
    EXPECT_EQ(names(*pages), "ab");

    start(pages, &TemplatePages::loadMore);
    EXPECT_EQ(lastBody(), readJSON(R"({"projectId": "s", "limit": 20, "offset": 5, "published": true,
                                       "projectType": "template"})"));
    // Nothing in "ba" is new, so the next page is asked for without another call, at 5 + 2 = 7.
    answer(1, found("ba", true));
    EXPECT_EQ(lastBody()["offset"], Value(7)) << "a page without anything new is no page";
    answer(2, found("c", true));
    EXPECT_EQ(names(*pages), "abc");

    // A failed reload keeps both the list and the place: 5 + 2 + 1 = 8 records have come, and the
    // next page begins there.
    start(pages, &TemplatePages::reload);
    fail(3);
    EXPECT_EQ(names(*pages), "abc");
    start(pages, &TemplatePages::loadMore);
    EXPECT_EQ(lastBody()["offset"], Value(8)) << "what failed changes nothing";
    // An empty page ends the list even if it says that there is more. Otherwise the same offset
    // would be asked for again and again.
    answer(4, found("", true));
    start(pages, &TemplatePages::loadMore);
    EXPECT_EQ(requests(), 5u);
}

} // namespace
