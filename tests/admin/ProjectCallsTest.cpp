// What the console sends about projects and their uploads, and what it makes of the replies.

#include "Vantile/admin/AdminProjectsAPI.h"
#include "tests/admin/Calls.h"

using namespace Qt::StringLiterals;

namespace {

// Drives the project and upload calls of AdminProjectsAPI through tables handed to `check`. A row
// names an endpoint, gives a lambda that makes one call on the client it receives, and states the
// JSON the request has to carry; the delete row adds `any` for its reply. What the rows pin down
// together is the line between a value left unset, which leaves no member in the body, and one
// that is set but false, zero or empty, which in nearly all cases is still sent.
constexpr auto any = AdminCall::Reply::any;

// Half a second is cut when it is sent.
const Date morning = *dateFromISO8601(u"2026-05-12T07:00:00.500Z");
// A whole second, so the text expected in a body is the very text read here. The parser returns an
// optional, and the dereference relies on a well-formed date.
const Date evening = *dateFromISO8601(u"2026-05-12T20:00:00Z");

// Members that were not given must be absent, not null: the first list call sets only a limit and
// expects nothing else. In the same way, reindex with ids alone sends no `payloadOnly`, while an
// explicit false sends it, and an empty id list goes out as [].
TEST(AdminCalls, Projects) {
    check({
        {"admin/projects/list", [](const APIClient& c) { return written(AdminProjectsAPI{c}.list({.limit = 30})); },
         R"({"limit": 30})"},
        {"admin/projects/list",
         [](const APIClient& c) {
             // All filters at once, with the values that are easily mistaken for unset:
             // `published` false, `offset` 0 and a date of zero. Date counts its seconds from the
             // start of 2001, so Date{0} has to come out as 2001-01-01T00:00:00Z and not as 1970.
             return written(AdminProjectsAPI{c}.list({.published = false,
                                                      .scheduleState = u"scheduled"_s,
                                                      .scheduledFrom = Date{0},
                                                      .scheduledTo = evening,
                                                      .sort = u"scheduledAtAsc"_s,
                                                      .projectType = V2ProjectType::template_,
                                                      .platform = V2ProjectPlatform::ios,
                                                      .limit = 30,
                                                      .offset = 0}));
         },
         R"({"published": false, "scheduleState": "scheduled", "scheduledFrom": "2001-01-01T00:00:00Z",
             "scheduledTo": "2026-05-12T20:00:00Z", "sort": "scheduledAtAsc", "projectType": "template",
             "platform": "ios", "limit": 30, "offset": 0})"},
        {"admin/projects/get", [](const APIClient& c) { return written(AdminProjectsAPI{c}.get(u"paper-boat"_s)); },
         R"({"id": "paper-boat"})"},
        {"admin/projects/update",
         [](const APIClient& c) {
             // An update takes a free set of members instead of a typed request. The empty value
             // given for `author` is written as null, which tells the backend something different
             // from leaving the member out, and the tags stay an array of numbers.
             return written(AdminProjectsAPI{c}.update(
                 {{u"id"_s, u"paper-boat"_s}, {u"author"_s, {}}, {u"tags"_s, readJSON("[4, 2]")}}));
         },
         R"({"id": "paper-boat", "author": null, "tags": [4, 2]})"},
        {"admin/projects/schedule",
         [](const APIClient& c) { return written(AdminProjectsAPI{c}.schedule(u"green-door"_s, morning)); },
         R"({"id": "green-door", "scheduledAt": "2026-05-12T07:00:00Z"})"},
        {"admin/projects/unschedule",
         [](const APIClient& c) { return written(AdminProjectsAPI{c}.unschedule(u"green-door"_s)); },
         R"({"id": "green-door"})"},
        {"admin/projects/publishNow",
         [](const APIClient& c) { return written(AdminProjectsAPI{c}.publishNow(u"green-door"_s)); },
         R"({"id": "green-door"})"},
        {"admin/projects/removePlatform",
         [](const APIClient& c) {
             // The platform travels as its name, in a member beside the id.
             return written(AdminProjectsAPI{c}.removePlatform(u"paper-boat"_s, V2ProjectPlatform::android));
         },
         R"({"id": "paper-boat", "platform": "android"})"},
        {"admin/projects/reindex",
         [](const APIClient& c) { return written(AdminProjectsAPI{c}.reindex({u"friday"_s})); },
         R"({"ids": ["friday"]})"},
        {"admin/projects/reindex", [](const APIClient& c) { return written(AdminProjectsAPI{c}.reindex({}, false)); },
         R"({"ids": [], "payloadOnly": false})"},
        {"admin/projects/delete",
         [](const APIClient& c) { return written(AdminProjectsAPI{c}.delete_(u"night-train"_s)); },
         R"({"id": "night-train"})", any},
    });
}

// The etag is the one text here whose emptiness counts as unset: completing with "W/abc" sends it
// unchanged, while completing with an empty text sends the upload id alone.
TEST(AdminCalls, Uploads) {
    // Several rows capture this by reference, so their lambdas may run only while this test is
    // still in scope.
    const QString id = u"6661ef776c1c89204baed33f"_s;
    check({
        {"admin/projects/uploads/list",
         [](const APIClient& c) { return written(AdminProjectsAPI{c}.listUploads({.limit = 50})); },
         R"({"limit": 50})"},
        {"admin/projects/uploads/list",
         [](const APIClient& c) {
             // The status is passed as plain text and the platform as an enumerator, yet both end
             // up as strings in the body. The offset of 0 is sent, where the row above, which sets
             // only a limit, sends no offset.
             return written(AdminProjectsAPI{c}.listUploads(
                 {.status = u"failed"_s, .platform = V2ProjectPlatform::ios, .limit = 50, .offset = 0}));
         },
         R"({"status": "failed", "platform": "ios", "limit": 50, "offset": 0})"},
        {"admin/projects/uploads/get",
         [&](const APIClient& c) { return written(AdminProjectsAPI{c}.uploadDetails(id)); },
         R"({"uploadId": "6661ef776c1c89204baed33f"})"},
        {"admin/projects/uploads/get",
         [&](const APIClient& c) { return written(AdminProjectsAPI{c}.uploadDetails(u"6602ee06ca00e58b2be4ec51"_s)); },
         R"({"uploadId": "6602ee06ca00e58b2be4ec51"})"},
        {"admin/projects/uploads/prepare",
         [](const APIClient& c) {
             // Another free set of members. The accented letter in the file name has to arrive
             // intact, and the size has to stay the number 12 and not become a text.
             return written(AdminProjectsAPI{c}.prepareUpload(
                 {{u"kind"_s, u"project-create"_s}, {u"originalName"_s, u"Café.pellamproj"_s}, {u"size"_s, 12}}));
         },
         R"({"kind": "project-create", "originalName": "Café.pellamproj", "size": 12})"},
        {"admin/projects/uploads/complete",
         [&](const APIClient& c) { return written(AdminProjectsAPI{c}.completeUpload(id, u"W/abc"_s)); },
         R"({"uploadId": "6661ef776c1c89204baed33f", "etag": "W/abc"})"},
        {"admin/projects/uploads/complete",
         [&](const APIClient& c) { return written(AdminProjectsAPI{c}.completeUpload(id, u""_s)); },
         R"({"uploadId": "6661ef776c1c89204baed33f"})"},
        {"admin/projects/uploads/retry",
         [&](const APIClient& c) { return written(AdminProjectsAPI{c}.retryUploads({id})); },
         R"({"uploadIds": ["6661ef776c1c89204baed33f"]})"},
    });
}

} // namespace
