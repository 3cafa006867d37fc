/*
 * Checks what the templates API is asked and what is made of its replies, from the network manager
 * up to the favorites and the home screen. A test sets the answers of a local server, runs a call
 * to its end and compares the result and the JSON body of the last request. State carries over
 * between calls: the store decides the environment and the project type, the defaults hold the
 * user id and the favorites, and the manager remembers the experiment of the latest feed.
 */
#include "Vantile/templates/TemplatesNetworkManager.h"

#include "Vantile/backend/SearchModel.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/templates/TemplatesFavoritesManager.h"
#include "Vantile/templates/TemplatesViewModel.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UserDefaults.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

// The members are made in the order they are declared: the store needs the addresses of the
// server, and the manager needs the store and the defaults. The constructor's body runs after
// that, so the manager exists before the user id is set and has to read it later.
struct Templates : testing::Test {
    Templates() {
        defaults.set(Value("person"), u"templates.publicUserId"_s);
        // Reported events are kept outside the fixture. Taking them here drops those of an earlier
        // test, which would otherwise turn up in this one.
        takeReportedEvents();
    }

    // Wraps raw JSON in the envelope of the API. Answers for one path form a queue whose last one
    // is repeated. After a second answer for a path, the next request still gets the first one,
    // and the requests after it get the second.
    void answer(const QByteArray& path, const QByteArray& data, const QByteArray& meta = "null") {
        server.answer("/api/v2/" + path,
                      {.body = R"({"success": true, "data": )" + data + R"(, "meta": )" + meta + "}"});
    }
    // Needs at least one request to have arrived, since back() of an empty list is undefined.
    JSONValue lastBody() const { return readJSON(server.requests().back().body); }

    TestServer server;
    UserDefaults defaults;
    const Ref<TemplatesConfigStore> store = make<TemplatesConfigStore>(
        defaults,
        std::vector<TemplatesEnvironment>{{.id = u"1"_s, .apiBaseURL = server.url("/"), .apiKey = u"one"_s},
                                          {.id = u"2"_s, .apiBaseURL = server.url("/2"), .apiKey = u"two"_s}});
    const Ref<TemplatesNetworkManager> manager = make<TemplatesNetworkManager>(URLSession::shared(), store, defaults);
};

// Joins the id and the address of the file, as in "p u", so that one comparison covers the order,
// the choice and the address of the projects.
QStringList idsOf(const std::vector<TemplateProject>& projects) {
    QStringList ids;
    for (const auto& project : projects)
        ids += project.id + u' ' + project.projectUrl;
    return ids;
}

// Tests find the sections by their place: the tag at 0, without projects, and the gallery at 1,
// with one project.
const QByteArray feed = R"([
    {"type": "tag", "data": {"_id": "t", "identifier": 4, "translationsMap": {}}},
    {"type": "gallery", "data": {"_id": "g", "name": "G", "translationsMap": {}, "previewProjects": [
        {"_id": "p", "imageUrl": "i", "previewUrl": "v", "projectUrl": "u"}]}}])";
const QByteArray oneProject = R"([{"_id": "q", "imageUrl": "i", "previewUrl": "v", "projectUrl": "u"}])";

TEST_F(Templates, ShowsOnlyProjectsThatCanBeSeenAndUsed) {
    // The url for ios goes before the common one, so "both" is shown with "own". The last two
    // projects lack the preview or the image altogether and are left out.
    answer("projects/random", R"([
        {"_id": "both", "imageUrl": "", "previewUrl": "", "projectUrl": "common", "projectFiles": {"ios": {"url": "own"}}},
        {"_id": "common", "imageUrl": "i", "previewUrl": "v", "projectUrl": "common", "projectFiles": {"ios": {"url": ""}}},
        {"_id": "no file", "imageUrl": "i", "previewUrl": "v", "projectUrl": ""},
        {"_id": "no preview", "imageUrl": "i", "projectUrl": "u"},
        {"_id": "no image", "previewUrl": "v", "projectUrl": "u"}])");
    const auto projects = waitFor(manager->fetchRandomProjects(5, true));
    EXPECT_EQ(idsOf(projects), QStringList({u"both own"_s, u"common common"_s}));
    // Sizes that are absent from the reply become 1 and not 0, and an absent paid is read as
    // false.
    EXPECT_EQ(projects[0].width, 1);
    EXPECT_EQ(projects[0].height, 1);
    EXPECT_FALSE(projects[0].paid);
    // The second argument goes into the filter, and the project type comes from the store.
    EXPECT_EQ(lastBody(), readJSON(R"({"limit": 5, "filter": {"published": true}, "projectType": "template"})"));
}

TEST_F(Templates, ShowsTheHomeWithoutASectionThatCannotBeRead) {
    // Gives the first section a type that nobody knows. Such an item cannot be decoded by itself,
    // but in a feed it costs only its own place and the gallery after it is still shown.
    answer("feed/get", QByteArray(feed).replace(R"("type": "tag")", R"("type": "newer")"));
    const auto sections = waitFor(manager->fetchFeed());
    ASSERT_EQ(sections.size(), 1u);
    EXPECT_EQ(sections[0].id(), u"g"_s);
}

TEST_F(Templates, SearchesByMeaningWhenThereAreWords) {
    const QByteArray found =
        R"({"items": [{"_id": "a", "score": 1, "imageUrl": "i", "previewUrl": "v", "projectUrl": "u"}],
                                 "total": 9, "hasMore": true})";
    answer("search/semantic", found);
    answer("projects/search", oneProject);
    SearchModel model{.offset = 4, .limit = 2, .query = u" tea "_s, .lang = u"en"_s};
    // The three filters show which of them each kind of search passes on.
    model.filterOptions = FilterOptions{.combineTags = {{2}}, .filterTags = {{1}}, .aspectRatio = {{.min = 0.5}}};
    EXPECT_EQ(idsOf(waitFor(manager->searchProjects(model)).projects), QStringList(u"a u"_s));
    // A search by words sends the aspect ratio beside the query, but neither the tags nor the
    // language. The spaces around the word are sent as they were typed.
    EXPECT_EQ(lastBody(),
              readJSON(R"({"query": " tea ", "projectType": "template", "aspectRatio": {"min": 0.5}, "limit": 2,
                                       "offset": 4})"));
    // The meta of this answer is null, so hasMore is taken from the data, where it lies beside the
    // items.
    EXPECT_TRUE(waitFor(manager->semanticSearch(u"tea"_s, 1, 0)).hasMore);

    // A query of nothing but spaces counts as no words, so the same model now goes to the other
    // search.
    model.query = u" "_s;
    model.sort = u"newest"_s;
    model.published = true;
    store->currentProjectType = V2ProjectType::component;
    EXPECT_EQ(idsOf(waitFor(manager->searchProjects(model)).projects), QStringList(u"q u"_s));
    // This search nests its conditions in a filter and does send the tags and the language. The
    // type is the one just set in the store, as the model has none.
    EXPECT_EQ(lastBody(),
              readJSON(R"({"filter": {"tags": [1], "combineTags": [2], "aspectRatio": {"min": 0.5}, "published": true},
                                       "sort": "newest", "projectType": "component", "limit": 2, "offset": 4, "lang": "en"})"));

    // The sort nearest is not passed on, while newest was. Without conditions the filter is sent
    // as an empty object, and an offset that was not given becomes 0.
    waitFor(manager->searchProjects({.limit = 2, .lang = u"en"_s, .sort = u"nearest"_s}));
    EXPECT_EQ(lastBody(),
              readJSON(R"({"filter": {}, "projectType": "component", "limit": 2, "offset": 0, "lang": "en"})"));
}

// A saturation of 10 still counts as grey and 10.5 no longer does. For a grey the tolerance has no
// hue at all, though the hue of the colour is still sent.
TEST_F(Templates, GreysMatchByLightnessAlone) {
    answer("projects/searchByColor", oneProject, R"({"hasMore": true})");
    // The projects are a bare list here, so hasMore comes from the meta, unlike in the search by
    // meaning.
    EXPECT_TRUE(waitFor(manager->searchByColor({200, 10, 50, 1}, 2, 0)).hasMore);
    EXPECT_EQ(lastBody(),
              readJSON(R"({"color": {"h": 200, "s": 10, "v": 50}, "tolerance": {"s": 22, "v": 30}, "minWeight": 0,
                                       "projectType": "template", "limit": 2, "offset": 0})"));
    waitFor(manager->searchByColor({200, 10.5, 50, {}}, 2, 0));
    // A real colour gets a range for the hue, 26, and its other two ranges grow from 22 and 30 to
    // 50.
    EXPECT_EQ(lastBody()["tolerance"], readJSON(R"({"h": 26, "s": 50, "v": 50})"));
    EXPECT_EQ(lastBody()["minWeight"], Value(0.01));
}

TEST_F(Templates, AsksForTheRest) {
    answer("tags/search", R"([{"_id": "t", "identifier": 4, "translationsMap": {"en": "T"}, "emoji": "e"}])");
    // The language is for the server. The title is chosen later from the map, which has only
    // English, so a request in Russian still shows T.
    EXPECT_EQ(waitFor(manager->fetchTags(3, u"ru"_s)).at(0).displayTitle(), u"e T"_s);
    EXPECT_EQ(lastBody(),
              readJSON(R"({"hidden": false, "projectType": "template", "limit": 3, "offset": 0, "lang": "ru"})"));

    answer("galleries/search", R"([{"_id": "g", "name": "", "translationsMap": {}}])");
    // The reply has no previewProjects, yet the gallery comes out with a list of them and not with
    // none.
    EXPECT_TRUE(waitFor(manager->fetchGalleries(3, u"ru"_s)).at(0).previewProjects);
    EXPECT_EQ(lastBody(),
              readJSON(R"({"lang": "ru", "projectType": "template", "published": true, "limit": 3, "offset": 0})"));

    answer("recommendations/feed", oneProject);
    // With a null meta there is nothing more to load.
    EXPECT_FALSE(waitFor(manager->fetchRecommendations(3, 6, 0.5)).hasMore);
    EXPECT_EQ(lastBody(),
              readJSON(R"({"userId": "person", "projectType": "template", "minScore": 0.5, "limit": 3, "offset": 6})"));
}

TEST_F(Templates, FollowsTheEnvironment) {
    answer("projects/random", "[]");
    server.answer("/2/api/v2/projects/random", {.body = R"({"success": true, "data": []})"});
    waitFor(manager->fetchRandomProjects(1, {}));
    EXPECT_EQ(server.requests().back().header("api-key"), "one");
    // The manager looks at the store for each request, so the same manager takes up the new key
    // and the new address at once.
    store->selectEnvironment(u"2"_s);
    waitFor(manager->fetchRandomProjects(1, {}));
    EXPECT_EQ(server.requests().back().header("api-key"), "two");
    // The base address has no trailing slash, and its path is still kept in front of api/v2.
    EXPECT_EQ(server.requests().back().target, "/2/api/v2/projects/random");
}

TEST_F(Templates, NameTheInstallationOnce) {
    EXPECT_EQ(manager->publicUserId(), u"person"_s);
    // An id of spaces counts as none. A new one is made in its place and kept, so the next call
    // gives the same.
    defaults.set(Value("  "), u"templates.publicUserId"_s);
    const QString made = manager->publicUserId();
    EXPECT_EQ(made.size(), 36);
    EXPECT_EQ(manager->publicUserId(), made);
}

// Takes the events out as it reads them, so each is seen once, and a call whose result is ignored
// clears the list.
QStringList eventsSince() {
    QStringList events;
    for (const auto& event : takeReportedEvents())
        events += event.name + u' ' + QString::fromUtf8(writeJSON(event.parameters));
    return events;
}

TEST_F(Templates, ReportWhatPeopleDoWithTheFeedOfAnExperiment) {
    const QByteArray experiment = R"({"experiment": {"key": "order", "variant": "b", "configId": "7"}})";
    // Compared as text, so the order of the parameters matters: those of the experiment, then the
    // person, the language and the project type, with the project last where there is one.
    const QString who =
        u"\"experimentKey\":\"order\",\"variant\":\"b\",\"configId\":\"7\",\"userId\":\"person\",\"lang\":\"en\","
        "\"projectType\":\"template\""_s;
    // No feed has been fetched yet, so no experiment is known and there is nothing to report. The
    // path has no answer either, and the call still ends without an exception.
    waitFor(manager->updateRank(u"p"_s, true));
    EXPECT_EQ(eventsSince(), QStringList());

    answer("feed/get", feed, experiment);
    EXPECT_EQ(waitFor(manager->fetchFeed()).size(), 2u);
    EXPECT_EQ(lastBody(),
              readJSON(R"({"limit": 20, "offset": 0, "lang": "en", "projectType": "template", "userId": "person"})"));
    // Fetching a feed that belongs to an experiment counts as one impression.
    EXPECT_EQ(eventsSince(), QStringList(u"feed_ab_impression {"_s + who + u'}'));

    // The rank is not counted, and the event is reported all the same.
    server.answer("/api/v2/projects/updateRank", {.status = 500});
    // The id is trimmed before it is sent and reported: " p\n" becomes p. With false the event is
    // a download, with true a favorite.
    waitFor(manager->updateRank(u" p\n"_s, false));
    EXPECT_EQ(lastBody(), readJSON(R"({"projectId": "p", "userId": "person", "favorite": false, "lang": "en"})"));
    waitFor(manager->updateRank(u"p"_s, true));
    const QString withProject = who + u",\"projectId\":\"p\"}"_s;
    EXPECT_EQ(eventsSince(),
              QStringList({u"feed_ab_download {"_s + withProject, u"feed_ab_favorite {"_s + withProject}));

    const auto sent = server.requests().size();
    // Nothing is left of this id after trimming, so no request is made.
    waitFor(manager->updateRank(u" "_s, true));
    EXPECT_EQ(server.requests().size(), sent);

    // This joins the queue behind the feed with the experiment, so the first fetch below still
    // gets the old answer and only the second gets this one.
    answer("feed/get", feed);
    waitFor(manager->fetchFeed());
    waitFor(manager->fetchFeed()); // the second reply has no experiment
    // Drops the impression of the first of the two fetches, so that the check below sees only what
    // the favorite reports.
    eventsSince();
    // A feed without an experiment makes the manager forget the last one, so the favorite is no
    // longer reported.
    waitFor(manager->updateRank(u"p"_s, true));
    EXPECT_EQ(eventsSince(), QStringList());
}

TEST_F(Templates, HomeKeepsWhatItShowsWhenTheNetworkFails) {
    const auto home = make<TemplatesViewModel>(manager);
    // No answer is set for the feed yet, so the first load fails with nothing to show. Only then
    // does the person get the message.
    waitFor(home->load());
    EXPECT_EQ(home->errorMessage, std::optional(u"The templates are out of reach. Try again in a while."_s));
    EXPECT_FALSE(home->isLoading);

    answer("feed/get", feed);
    // Queued behind the good feed: the load below succeeds and clears the message, and the one
    // after it fails.
    server.answer("/api/v2/feed/get", {.status = 500});
    waitFor(home->load());
    EXPECT_EQ(home->sections->size(), 2u);
    EXPECT_EQ(home->errorMessage, std::nullopt);
    // With sections on the screen a failure is silent: they stay, and no message appears.
    waitFor(home->load());
    EXPECT_EQ(home->sections->size(), 2u);
    EXPECT_EQ(home->errorMessage, std::nullopt);
}

TEST_F(Templates, HomeGrowsOneSectionAtATime) {
    answer("feed/get", feed);
    answer("projects/searchBySource", oneProject);
    const auto home = make<TemplatesViewModel>(manager);
    waitFor(home->load());

    // A copy of the section as it was first loaded, with one project. It does not grow with the
    // one in the home.
    const auto gallery = std::get<GalleryModel>(home->sections->at(1).content);
    waitFor(home->loadMore(gallery));
    // The offset is the number of projects the section already has, 1 here. What comes back is put
    // after them.
    EXPECT_EQ(lastBody(), readJSON(R"({"galleryId": "g", "projectType": "template", "limit": 15, "offset": 1})"));
    EXPECT_EQ(idsOf(*std::get<GalleryModel>(home->sections->at(1).content).previewProjects),
              QStringList({u"p u"_s, u"q u"_s}));

    waitFor(home->loadMore(std::get<TagModel>(home->sections->at(0).content)));
    // The tag came without projects, so its offset is 0, and it is named by its identifier and not
    // by its id.
    EXPECT_EQ(lastBody(), readJSON(R"({"tagIdentifier": 4, "projectType": "template", "limit": 15, "offset": 0})"));
    EXPECT_EQ(std::get<TagModel>(home->sections->at(0).content).previewProjects.size(), 1u);

    // A section that has gone meanwhile, and a failure.
    waitFor(home->loadMore(TagModel{.id = u"g"_s}));
    server.answer("/api/v2/projects/searchBySource", {.status = 500});
    waitFor(manager->fetchProjects({}, {}, 0, 1)); // takes the last of the good answers
    // This failure reaches the caller as no exception, and the two projects the gallery has by now
    // stay.
    waitFor(home->loadMore(gallery));
    EXPECT_EQ(std::get<GalleryModel>(home->sections->at(1).content).previewProjects->size(), 2u);
}

TEST_F(Templates, FavoritesAreStoredAndNewOnesCounted) {
    answer("projects/updateRank", R"({"updated": true, "dailyUpdated": true})");
    const TemplateProject one{.id = u"1"_s, .imageUrl = u"i"_s};
    const TemplateProject two{.id = u"2"_s};
    const auto favorites = make<TemplatesFavoritesManager>(defaults, manager);
    // Creating the manager only reads. The defaults are not written before the first change.
    EXPECT_TRUE(defaults.object(u"favoriteProjects"_s).isNull());
    favorites->toggleFavorite(one);
    favorites->toggleFavorite(two);
    // The toggles return before their requests are done, so the test waits until both have
    // arrived.
    ASSERT_TRUE(runUntil([&] { return server.requests().size() == 2; }));
    EXPECT_EQ(lastBody()["favorite"], Value(true));

    // A second manager over the same defaults finds what the first one stored, with the fields of
    // the project and in the order of adding.
    const auto later = make<TemplatesFavoritesManager>(defaults, manager);
    EXPECT_EQ(idsOf(later->favoriteProjects), QStringList({u"1 "_s, u"2 "_s}));
    EXPECT_EQ(later->favoriteProjects->at(0).imageUrl, u"i"_s);
    later->toggleFavorite(later->favoriteProjects->at(0));
    EXPECT_EQ(later->favoriteProjectIds, std::set{u"2"_s});

    // The first manager does not notice what the second one changed until it loads again.
    favorites->loadFavorites();
    EXPECT_EQ(idsOf(favorites->favoriteProjects), QStringList(u"2 "_s));
    // Still the two requests from above: removing a favorite is stored but not sent to the server.
    EXPECT_EQ(server.requests().size(), 2u);

    // The projects and their ids are stored apart. When the projects cannot be read the list is
    // empty, but the ids are still there, so what was a favorite is not forgotten.
    defaults.set(Value(QByteArray("damaged")), u"favoriteProjects"_s);
    const auto damaged = make<TemplatesFavoritesManager>(defaults, manager);
    EXPECT_TRUE(damaged->favoriteProjects->empty());
    EXPECT_EQ(damaged->favoriteProjectIds, std::set{u"2"_s});
}

} // namespace
