// What the console sends about users and reviews, and what it makes of the replies.

#include "Vantile/admin/AdminReviewsAPI.h"
#include "Vantile/admin/AdminUserAccessAPI.h"
#include "tests/admin/Calls.h"

using namespace Qt::StringLiterals;

namespace {

// For calls that return nothing although the reply must hold data: check expects an empty value
// from the sample reply and an error when the data is null.
constexpr auto anyData = AdminCall::Reply::anyData;

// The id is kept as text; 11873302001 would not fit into 32 bits. A key is sent as three members,
// either flat in the body or as an object in reviewKeys.
const AdminReviewKey silentVideo{u"vantile"_s, AdminReviewStore::appstore, u"11873302001"_s};
const AdminReviewKey lostFonts{u"vantile"_s, AdminReviewStore::rustore, u"9004388107"_s};

// A search without a query leaves that member out. The search for nobody must still be answered
// with data that is not null.
TEST(AdminCalls, UserAccess) {
    using Access = AdminUserAccessAPI;
    // A pointer to a literal, so several calls can share it as their body without owning it.
    const auto ofLamp = R"({"userId": "lamp-0093"})";
    // grant, rotate and revoke follow one another on the same user and backend process, and each
    // has to bring data.
    check({
        {"admin/access/users/search", [](const APIClient& c) { return written(Access{c}.searchUsers({.limit = 20})); },
         R"({"limit": 20})"},
        {"admin/access/users/search",
         [](const APIClient& c) { return written(Access{c}.searchUsers({u"nobody"_s, 20})); },
         R"({"query": "nobody", "limit": 20})"},
        {"admin/access/users/get", [](const APIClient& c) { return written(Access{c}.getUser({u"lamp-0093"_s})); },
         ofLamp},
        {"admin/access/grant", [](const APIClient& c) { return written(Access{c}.grant({u"lamp-0093"_s})); }, ofLamp},
        {"admin/access/rotate", [](const APIClient& c) { return written(Access{c}.rotate({u"lamp-0093"_s})); }, ofLamp},
        {"admin/access/revoke", [](const APIClient& c) { return written(Access{c}.revoke({u"lamp-0093"_s})); }, ofLamp},
    });
}

TEST(AdminCalls, Session) {
    // status takes nothing and must still send an empty object as its body.
    check({{"admin/session/status", [](const APIClient& c) { return written(AdminSessionAPI{c}.status()); }, "{}"}});
}

// Answered, edited since, with a draft, and one whose reply did not reach the store.
TEST(AdminCalls, ReviewsOfAllKinds) {
    // The store and the id are copied into the lambda because it runs later, inside check, when
    // the arguments of get are gone. The body may stay a pointer, as the callers pass literals.
    const auto get = [](AdminReviewStore store, const QString& id, const char* body) {
        return AdminCall{"admin/reviews/get",
                         [=](const APIClient& c) { return written(AdminReviewsAPI{c}.get({u"vantile"_s, store, id})); },
                         body};
    };
    // The requests differ only in store and id; the replies are the point. Each must come back
    // from the result type with no member lost, whatever state its review is in.
    check({
        get(AdminReviewStore::rustore, u"9004402214"_s,
            R"({"appKey": "vantile", "store": "rustore", "externalReviewId": "9004402214"})"),
        get(AdminReviewStore::appstore, u"11866010742"_s,
            R"({"appKey": "vantile", "store": "appstore", "externalReviewId": "11866010742"})"),
        get(AdminReviewStore::rustore, u"9004417720"_s,
            R"({"appKey": "vantile", "store": "rustore", "externalReviewId": "9004417720"})"),
        get(AdminReviewStore::rustore, u"9004388107"_s,
            R"({"appKey": "vantile", "store": "rustore", "externalReviewId": "9004388107"})"),
    });
}

// A filter is sent in two ways: search spreads its members over the body, while enrich keeps them
// in an object called filter.
TEST(AdminCalls, Reviews) {
    using Reviews = AdminReviewsAPI;
    check({
        {"admin/reviews/search",
         [](const APIClient& c) {
             // The word "all" is sent as a value and is no reason to leave the member out; rating,
             // query and the others that are not set do stay out.
             return written(Reviews{c}.search(
                 {.filter = {.store = u"all"_s, .answered = u"all"_s, .hasAi = u"all"_s}, .limit = 40}));
         },
         R"({"store": "all", "answered": "all", "hasAi": "all", "limit": 40})"},
        {"admin/reviews/search",
         [](const APIClient& c) {
             // The filter goes by position, and all its values but the rating are strings, which
             // the compiler would let change places. Each value in it is different, so the body
             // shows such a swap.
             return written(Reviews{c}.search(
                 {.filter = {u"vantile"_s, u"rustore"_s, 5, u"answered"_s, u"no"_s, u"praise"_s, u"спокойно"_s},
                  .responseOutdated = u"no"_s,
                  .responseStateGroup = u"published"_s,
                  .limit = 40,
                  .offset = 0}));
         },
         R"({"appKey": "vantile", "store": "rustore", "rating": 5, "answered": "answered", "hasAi": "no",
             "responseOutdated": "no", "responseStateGroup": "published", "reviewType": "praise", "query": "спокойно",
             "limit": 40, "offset": 0})"},
        {"admin/reviews/get", [](const APIClient& c) { return written(Reviews{c}.get(silentVideo)); },
         R"({"appKey": "vantile", "store": "appstore", "externalReviewId": "11873302001"})"},
        {"admin/reviews/ai/enrich",
         [](const APIClient& c) {
             // includeAnswered and force are sent as false without being set. reviewKeys,
             // regenerate and reasoningEffort are not set either, and must be missing.
             return written(Reviews{c}.enrich({.filter = Reviews::EnrichFilterRequest{.appKey = u"vantile"_s,
                                                                                      .store = u"all"_s,
                                                                                      .rating = 3,
                                                                                      .answered = u"unanswered"_s,
                                                                                      .hasAi = u"no"_s,
                                                                                      .query = u"x"_s},
                                               .limit = 20,
                                               .mode = u"missing"_s,
                                               .variantCount = 3}));
         },
         R"({"filter": {"appKey": "vantile", "store": "all", "rating": 3, "answered": "unanswered", "hasAi": "no",
                        "query": "x"},
             "limit": 20, "includeAnswered": false, "force": false, "mode": "missing", "variantCount": 3})"},
        {"admin/reviews/ai/enrich",
         [](const APIClient& c) {
             // Chooses the review by key, so the body has no filter. regenerate becomes an object
             // of its own, in which the index 0 has to stay: variantIndexes is [0, 2].
             return written(
                 Reviews{c}.enrich({.reviewKeys = {{silentVideo}},
                                    .limit = 1,
                                    .includeAnswered = true,
                                    .force = true,
                                    .mode = u"regenerate"_s,
                                    .regenerate = Reviews::RegenerateRequest{u"selected_variants"_s, {{0, 2}}},
                                    .variantCount = 3,
                                    .reasoningEffort = u"low"_s}));
         },
         R"({"reviewKeys": [{"appKey": "vantile", "store": "appstore", "externalReviewId": "11873302001"}], "limit": 1,
             "includeAnswered": true, "force": true, "mode": "regenerate",
             "regenerate": {"scope": "selected_variants", "variantIndexes": [0, 2]}, "variantCount": 3,
             "reasoningEffort": "low"})"},
        {"admin/reviews/enrichment/setSelectedVariant",
         [](const APIClient& c) { return written(Reviews{c}.setSelectedVariant({silentVideo, 1})); },
         R"({"appKey": "vantile", "store": "appstore", "externalReviewId": "11873302001", "variantIndex": 1})",
         anyData},
        {"admin/reviews/enrichment/updateDraft",
         [](const APIClient& c) { return written(Reviews{c}.updateDraft({silentVideo, u"Thank you"_s})); },
         R"({"appKey": "vantile", "store": "appstore", "externalReviewId": "11873302001", "text": "Thank you"})",
         anyData},
        {"admin/reviews/sendResponse",
         [](const APIClient& c) { return written(Reviews{c}.sendResponse({lostFonts, u"Спасибо"_s})); },
         R"({"appKey": "vantile", "store": "rustore", "externalReviewId": "9004388107", "responseText": "Спасибо"})",
         anyData},
        {"admin/reviews/sendResponseBatch",
         [](const APIClient& c) {
             // The last value is the variant index. Empty braces leave it unset and out of the
             // body, while the next call gives 0 and must send 0. That call also has no keys and
             // sends an empty list for them.
             return written(Reviews{c}.sendResponseBatch(
                 {{silentVideo, {u"vantile"_s, AdminReviewStore::rustore, u"9004402214"_s}}, u"draft"_s, {}}));
         },
         R"({"reviewKeys": [{"appKey": "vantile", "store": "appstore", "externalReviewId": "11873302001"},
                            {"appKey": "vantile", "store": "rustore", "externalReviewId": "9004402214"}],
             "source": "draft"})"},
        {"admin/reviews/sendResponseBatch",
         [](const APIClient& c) { return written(Reviews{c}.sendResponseBatch({{}, u"ai_variant"_s, 0})); },
         R"({"reviewKeys": [], "source": "ai_variant", "variantIndex": 0})"},
        {"admin/reviews/config/get",
         [](const APIClient& c) { return written(Reviews{c}.getConfig({u"vantile"_s, AdminReviewStore::rustore})); },
         R"({"appKey": "vantile", "store": "rustore"})"},
        {"admin/reviews/config/upsert",
         [](const APIClient& c) {
             // An empty promptExtra is sent as an empty text, not left out. The reply must hold
             // data, but the call returns none of it.
             return written(Reviews{c}.upsertConfig({u"vantile"_s, AdminReviewStore::rustore, u""_s}));
         },
         R"({"appKey": "vantile", "store": "rustore", "promptExtra": ""})", anyData},
    });
}

} // namespace
