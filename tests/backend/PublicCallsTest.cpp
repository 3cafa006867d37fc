// What each public call of the catalogue sends, and what it makes of the reply.

#include "Vantile/backend/FeedAPI.h"
#include "Vantile/backend/GalleriesAPI.h"
#include "Vantile/backend/RecommendationsAPI.h"
#include "Vantile/backend/TagsAPI.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/backend/VectorSearchAPI.h"
#include "tests/backend/Client.h"
#include "tests/support/WaitFor.h"

#include <set>

using namespace Qt::StringLiterals;

namespace {

using Type = V2ProjectType;

// Sends the call and returns its result as JSON.
using Send = std::function<JSONValue(const APIClient&)>;

// Serves calls that return their data alone. Writing the result back to JSON lets one table hold
// calls with quite different result types.
template <class Result>
JSONValue written(Task<Result> task) {
    return Coder::write(waitFor(std::move(task)), Coder::Dates::iso8601);
}
// More specialised than the one above, so the compiler picks it for replies that carry meta data.
// The total of 7 is what the test's server sends with each reply.
template <class Data>
JSONValue written(Task<DataAndMeta<Data>> task) {
    const auto reply = waitFor(std::move(task));
    EXPECT_TRUE(reply.meta && reply.meta->total == 7);
    return Coder::write(reply.data, Coder::Dates::iso8601);
}

// One row of the table: the path below /api/v2/, the call, the JSON it must send and the data of
// the reply. That data is also the expected result, so it may hold only what the models write
// back.
struct Call {
    const char* path;
    Send send;
    const char* body;
    const char* data;
};

// The ids are out of alphabetical order on purpose, so a client that sorted them would fail.
const char* const projects = R"([{"_id": "b"}, {"_id": "a"}])";
const char* const tags = R"([{"_id": "t", "identifier": 4, "translationsMap": {}}])";
const char* const galleries = R"([{"_id": "g", "name": "G", "translationsMap": {}, "published": true}])";
const char* const found = R"({"items": [{"_id": "a", "score": 0.5}], "total": 1, "hasMore": false})";

// The first row shows the rule for the bodies: an option that is not set does not appear at all,
// not even as null.
const std::vector<Call> calls{
    {"projects/search",
     [](const APIClient& client) { return written(ProjectsAPI{client}.search({.limit = 5, .lang = u"en"_s})); },
     R"({"limit": 5, "lang": "en"})", projects},
    {"projects/search",
     [](const APIClient& client) {
         // An empty list of tags is a set value and is sent as [], unlike one left out. In the
         // doubled braces the outer pair is for the optional and the inner for the list. The range
         // ends at 0.9 seconds, but dates are written in whole seconds and cut down, so both ends
         // read 00:00:00.
         return written(ProjectsAPI{client}.search({
             .filter = ProjectsAPI::Filter{.tags = std::vector<qint64>(),
                                           .combineTags = {{1, 2}},
                                           .excludeTags = {{3}},
                                           .aspectRatio = ProjectsAPI::AspectRatioFilter{0.5, 0.1, 0.2, 2},
                                           .paid = false,
                                           .timeFilter = V2TimeFilter::month3,
                                           .dateRange = ProjectsAPI::DateRange{Date{0}, Date{0.9}},
                                           .published = true},
             .sort = V2SortType::newest,
             .projectType = Type::template_,
             .limit = 5,
             .offset = 0,
             .lang = u"ru"_s,
         }));
     },
     R"({"filter": {"tags": [], "combineTags": [1, 2], "excludeTags": [3],
                    "aspectRatio": {"target": 0.5, "tolerance": 0.1, "min": 0.2, "max": 2}, "paid": false,
                    "timeFilter": "month3", "published": true,
                    "dateRange": {"from": "2001-01-01T00:00:00Z", "to": "2001-01-01T00:00:00Z"}},
         "sort": "newest", "projectType": "template", "limit": 5, "offset": 0, "lang": "ru"})",
     projects},
    {"projects/searchByColor",
     [](const APIClient& client) {
         // Only the tolerance for h is set, so s and v must stay out of the inner object as well.
         return written(ProjectsAPI{client}.searchByColor({.color = {.h = 1, .s = 2, .v = 3},
                                                           .tolerance = ProjectsAPI::ColorTolerance{.h = 4},
                                                           .minWeight = 0.25,
                                                           .limit = 1}));
     },
     R"({"color": {"h": 1, "s": 2, "v": 3}, "tolerance": {"h": 4}, "minWeight": 0.25, "limit": 1})", projects},
    {"projects/searchBySource",
     [](const APIClient& client) {
         return written(ProjectsAPI{client}.searchBySource({.galleryId = u"g"_s, .limit = 2, .offset = 4}));
     },
     R"({"galleryId": "g", "limit": 2, "offset": 4})", projects},
    {"projects/random", [](const APIClient& client) { return written(ProjectsAPI{client}.random(3)); },
     R"({"limit": 3})", projects},
    {"projects/updateRank",
     [](const APIClient& client) { return written(ProjectsAPI{client}.updateRank({u"p"_s, u"u"_s, false, u"en"_s})); },
     R"({"projectId": "p", "userId": "u", "favorite": false, "lang": "en"})",
     R"({"updated": true, "dailyUpdated": false})"},
    {"tags/search",
     [](const APIClient& client) {
         return written(TagsAPI{client}.search({.query = u"caf"_s, .hidden = false, .limit = 9, .lang = u"en"_s}));
     },
     R"({"query": "caf", "hidden": false, "limit": 9, "lang": "en"})", tags},
    {"tags/getByIdentifiers",
     [](const APIClient& client) { return written(TagsAPI{client}.getByIdentifiers({4, 5}, u"en"_s, Type::fontPair)); },
     R"({"identifiers": [4, 5], "lang": "en", "projectType": "fontPair"})", tags},
    {"tags/getByIds", [](const APIClient& client) { return written(TagsAPI{client}.getByIds({u"t"_s}, u"en"_s)); },
     R"({"ids": ["t"], "lang": "en"})", tags},
    {"galleries/search",
     [](const APIClient& client) {
         // The reply has to contain published, since the gallery writes it back.
         return written(GalleriesAPI{client}.search({.lang = u"en"_s, .published = true, .limit = 9}));
     },
     R"({"lang": "en", "published": true, "limit": 9})", galleries},
    {"galleries/getByIds", [](const APIClient& client) { return written(GalleriesAPI{client}.getByIds({})); },
     R"({"ids": []})", galleries},
    {"recommendations/feed",
     [](const APIClient& client) {
         return written(RecommendationsAPI{client}.feed({.userId = u"u"_s, .minScore = 0.5, .limit = 9}));
     },
     R"({"userId": "u", "minScore": 0.5, "limit": 9})", projects},
    {"search/semantic",
     [](const APIClient& client) {
         // The blanks around the query must arrive as they were typed; nothing is trimmed on the
         // way.
         return written(VectorSearchAPI{client}.semantic({.query = u" tea "_s, .userVector = {{0.5, 1}}, .limit = 9}));
     },
     R"({"query": " tea ", "userVector": [0.5, 1], "limit": 9})", found},
    {"search/similar",
     [](const APIClient& client) {
         // Here published is sent as false though the call does not set it, while the semantic
         // search above leaves it out. The rows keep this difference.
         return written(VectorSearchAPI{client}.similar({.projectId = u"p"_s, .limit = 9}));
     },
     R"({"projectId": "p", "limit": 9, "published": false})", found},
};

// Runs each row against a server of its own, so the first recorded request is sure to belong to
// that row.
TEST(PublicCalls, SendWhatTheBackendExpectsAndKeepItsOrder) {
    for (const Call& call : calls) {
        // Names the row in every failure below, which otherwise would all point to the same lines.
        SCOPED_TRACE(call.path);
        TestServer server;
        const QByteArray target = QByteArray("/api/v2/") + call.path;
        server.answer(target,
                      {.body = R"({"success": true, "meta": {"total": 7}, "data": )" + QByteArray(call.data) + "}"});
        // Compares after reading and writing the data, which checks fields and order together.
        EXPECT_EQ(call.send(clientOf(server)), readJSON(call.data));

        // Exactly one request: a retry or an extra call would fail here. It stops the test, since
        // the next line needs the entry.
        ASSERT_EQ(server.requests().size(), 1u);
        const auto request = server.requests()[0];
        EXPECT_EQ(request.method, "POST");
        EXPECT_EQ(request.target, target);
        // Both sides are parsed, so spacing and the order of the keys do not matter.
        EXPECT_EQ(readJSON(request.body), readJSON(call.body)) << request.body.data();

        // Names of headers may come in any case, so they are lowered before the comparison, while
        // values must match exactly. Further headers are allowed.
        std::set<QByteArray> headers;
        for (const auto& [name, value] : request.headers)
            headers.insert(name.toLower() + ": " + value);
        for (const char* expected :
             {"accept: application/json", "content-type: application/json", "api-key: key", "x-client-platform: ios"})
            EXPECT_TRUE(headers.contains(expected)) << expected;
    }
}

// A reply that claims success but has no data must be an error for every call. Otherwise a list
// would look empty, as if the catalogue had nothing to show.
TEST(PublicCalls, FailWithoutData) {
    for (const Call& call : calls) {
        TestServer server;
        server.answer(QByteArray("/api/v2/") + call.path, {.body = R"({"success": true})"});
        EXPECT_THROW(call.send(clientOf(server)), TemplatesAPIError) << call.path;
    }
}

TEST(PublicCalls, TheFeedMixesTagsAndGalleries) {
    TestServer server;
    // Registers the given items as the feed and fetches them. The client is made anew each time,
    // but the server keeps its record of requests.
    const auto ask = [&](const QByteArray& items) {
        server.answer("/api/v2/feed/get", {.body = R"({"success": true, "data": )" + items + "}"});
        return waitFor(
            FeedAPI{clientOf(server)}.get({.limit = 20, .lang = u"en"_s, .configId = u"c"_s, .userId = u"u"_s}));
    };
    // The gallery comes first and has neither a published field nor a name with any letters, and
    // must still be read.
    const auto feed = ask(R"([{"type": "gallery", "data": {"_id": "g", "name": "", "translationsMap": {}}},
                              {"type": "tag", "data": {"_id": "t", "identifier": 1, "translationsMap": {}}}])");
    ASSERT_EQ(feed.data.size(), 2u);
    // Asking for the wrong kind throws, so these lines check the type and the place of each entry
    // as well as its id.
    EXPECT_EQ(std::get<V2Gallery>(feed.data[0]).id, u"g"_s);
    EXPECT_EQ(std::get<V2Tag>(feed.data[1]).id, u"t"_s);
    // Other than data, meta may be absent without an error.
    EXPECT_FALSE(feed.meta);
    EXPECT_EQ(readJSON(server.requests()[0].body),
              readJSON(R"({"limit": 20, "lang": "en", "configId": "c", "userId": "u"})"));
}

} // namespace
