// What the console sends to arrange the catalogue, and what it makes of the replies.

#include "Vantile/admin/AdminFeedConfigsAPI.h"
#include "Vantile/admin/AdminGalleriesAPI.h"
#include "Vantile/admin/AdminTagsAPI.h"
#include "Vantile/admin/PromotionsAPI.h"
#include "tests/admin/Calls.h"

using namespace Qt::StringLiterals;

namespace {

using Type = V2ProjectType;
// For calls that are content without data: check then expects an empty result both from the sample
// reply and from one whose data is null. Here it goes with the delete calls.
constexpr auto any = AdminCall::Reply::any;

// Half a second is cut when it is sent.
const Date morning = *dateFromISO8601(u"2026-05-12T07:00:00.500Z");
// Has no fraction, so it is sent as it stands. It differs from morning, so a body shows when the
// two ends of a range have changed places.
const Date evening = *dateFromISO8601(u"2026-05-12T20:00:00Z");

// Members that are not set stay out of the body: the update names only id and name. The exception
// is overwrite, which autoTranslate sends as false though it is not set, while retranslate, given
// only ids, sends none.
TEST(AdminCalls, Tags) {
    check({
        {"admin/tags/create",
         [](const APIClient& c) {
             // Sets each member that the expected body lists, among them hidden, whose false must
             // arrive and not be dropped. The language and its text become an object with "ru" as
             // the key.
             return written(AdminTagsAPI{c}.create({.projectType = Type::template_,
                                                    .name = u"Sunset"_s,
                                                    .translations = {{{u"ru"_s, u"Закат"_s}}},
                                                    .emoji = u"🌅"_s,
                                                    .colorText = u"#FFE9C7"_s,
                                                    .colorBackground = u"#8A4B2E"_s,
                                                    .hidden = false}));
         },
         R"({"projectType": "template", "name": "Sunset", "translations": {"ru": "Закат"}, "emoji": "🌅",
             "colorText": "#FFE9C7", "colorBackground": "#8A4B2E", "hidden": false})"},
        {"admin/tags/update",
         [](const APIClient& c) { return written(AdminTagsAPI{c}.update({.id = u"calm"_s, .name = u"Calm"_s})); },
         R"({"id": "calm", "name": "Calm"})"},
        {"admin/tags/autoTranslate",
         [](const APIClient& c) { return written(AdminTagsAPI{c}.autoTranslate({.id = u"calm"_s})); },
         R"({"id": "calm", "overwrite": false})"},
        {"admin/tags/retranslate",
         [](const APIClient& c) { return written(AdminTagsAPI{c}.retranslate({.ids = {u"calm"_s}})); },
         R"({"ids": ["calm"]})"},
        {"admin/tags/delete", [](const APIClient& c) { return written(AdminTagsAPI{c}.delete_(u"calm"_s)); },
         R"({"id": "calm"})", any},
    });
}

// create and the second preview share one selection, so its members are checked in two requests;
// the first preview leaves it out and must send none of them. reembed differs: given nothing, it
// still sends an empty list of ids.
TEST(AdminCalls, Galleries) {
    // The two vectors are spelled out to mean a list that is given but empty, which has to arrive
    // as []. False is a set value too, so favorite and test are both sent. In dateRange the half
    // second of morning is gone: "from" is 07:00:00Z.
    const AdminGalleriesAPI::Selection selection{.filterTags = {{1, 2}},
                                                 .combineTags = std::vector<qint64>(),
                                                 .projectIds = std::vector<QString>(),
                                                 .projectSort = V2SortType::newest,
                                                 .filterMode = u"vector"_s,
                                                 .vectorQuery = u"coffee"_s,
                                                 .similarityThreshold = 0.75,
                                                 .timeFilter = V2TimeFilter::custom,
                                                 .dateRange = AdminGalleriesAPI::DateRange{morning, evening},
                                                 .favorite = false,
                                                 .test = false};
    // Some lambdas take the selection by reference. That holds because check runs them all before
    // it returns, while the selection is still alive.
    check({
        {"admin/galleries/create",
         [&](const APIClient& c) {
             // The selection is a member of the request but not of the body: its members stand
             // beside name and emoji, with no object around them. The empty authorUrl is sent as
             // an empty string.
             return written(AdminGalleriesAPI{c}.create({.projectType = Type::template_,
                                                         .name = u"Slow mornings"_s,
                                                         .translations = {{{u"ru"_s, u"Неспешное утро"_s}}},
                                                         .emoji = u"☕️"_s,
                                                         .pin = true,
                                                         .published = true,
                                                         .author = u"Quiet House"_s,
                                                         .authorUrl = u""_s,
                                                         .selection = selection}));
         },
         R"({"projectType": "template", "name": "Slow mornings", "translations": {"ru": "Неспешное утро"},
             "filterTags": [1, 2], "combineTags": [], "projectIds": [], "projectSort": "newest", "emoji": "☕️",
             "filterMode": "vector", "vectorQuery": "coffee", "similarityThreshold": 0.75, "pin": true,
             "published": true, "test": false, "timeFilter": "custom", "favorite": false, "author": "Quiet House",
             "dateRange": {"from": "2026-05-12T07:00:00Z", "to": "2026-05-12T20:00:00Z"}, "authorUrl": ""})"},
        {"admin/galleries/update",
         [](const APIClient& c) {
             // pin is false and still sent, since it was set. Nothing else that create takes may
             // appear.
             return written(AdminGalleriesAPI{c}.update({.id = u"out-of-town"_s, .pin = false}));
         },
         R"({"id": "out-of-town", "pin": false})"},
        {"admin/galleries/preview",
         [](const APIClient& c) {
             return written(AdminGalleriesAPI{c}.preview({.projectType = Type::template_, .limit = 9}));
         },
         R"({"projectType": "template", "limit": 9})"},
        {"admin/galleries/preview",
         [&](const APIClient& c) {
             // The same path with the selection laid out flat next to limit. An offset of 0 is
             // sent, whereas the call above sets none and has no such member.
             return written(AdminGalleriesAPI{c}.preview(
                 {.projectType = Type::template_, .selection = selection, .limit = 9, .offset = 0}));
         },
         R"({"projectType": "template", "filterTags": [1, 2], "combineTags": [], "projectIds": [], "projectSort": "newest",
             "filterMode": "vector", "vectorQuery": "coffee", "similarityThreshold": 0.75, "timeFilter": "custom",
             "dateRange": {"from": "2026-05-12T07:00:00Z", "to": "2026-05-12T20:00:00Z"}, "favorite": false,
             "test": false, "limit": 9, "offset": 0})"},
        {"admin/galleries/autoTranslate",
         [](const APIClient& c) {
             // Here overwrite is true, against the false that the tag call sends unasked, so the
             // body shows that a given value gets through.
             return written(AdminGalleriesAPI{c}.autoTranslate(
                 {.id = u"out-of-town"_s, .sourceText = u"Out"_s, .overwrite = true, .langs = {{u"de"_s}}}));
         },
         R"({"id": "out-of-town", "sourceText": "Out", "overwrite": true, "langs": ["de"]})"},
        {"admin/galleries/retranslate",
         [](const APIClient& c) {
             // The values go by position: ids, overwrite, langs. Both ids and langs arrive as
             // lists of strings, and the expected body tells them apart by name.
             return written(AdminGalleriesAPI{c}.retranslate({{u"out-of-town"_s}, false, {{u"de"_s}}}));
         },
         R"({"ids": ["out-of-town"], "overwrite": false, "langs": ["de"]})"},
        {"admin/galleries/reembed", [](const APIClient& c) { return written(AdminGalleriesAPI{c}.reembed({})); },
         R"({"ids": []})"},
        {"admin/galleries/delete",
         [](const APIClient& c) { return written(AdminGalleriesAPI{c}.delete_(u"out-of-town"_s)); },
         R"({"id": "out-of-town"})", any},
    });
}

// create sends projectType, isActive, main and test although none of them is set here; update
// sends just the id and the isActive it was given. getAll takes nothing and sends an empty object.
TEST(AdminCalls, FeedLayouts) {
    using Feeds = AdminFeedConfigsAPI;
    check({
        {"admin/feed/configs/getAll", [](const APIClient& c) { return written(Feeds{c}.getAll()); }, "{}"},
        {"admin/feed/configs/create",
         [](const APIClient& c) {
             // Three rows for three forms of config: one id for the gallery, a list of ids for the
             // tags, and none at all. For the last, config must be missing, neither null nor an
             // empty object.
             return written(Feeds{c}.create(
                 {.name = u"Home, winter"_s,
                  .lang = u"en"_s,
                  .contentLayout = {
                      {u"morning-row"_s, Feeds::ContentType::gallery, Feeds::ContentConfig{.id = u"out-of-town"_s}},
                      {u"tags-top"_s, Feeds::ContentType::tag, Feeds::ContentConfig{.ids = {{u"calm"_s, u"food"_s}}}},
                      {u"empty"_s, Feeds::ContentType::tag, {}}}}));
         },
         R"({"name": "Home, winter", "lang": "en", "projectType": "template", "isActive": false, "main": false,
             "test": false, "contentLayout": [
                 {"id": "morning-row", "type": "gallery", "config": {"id": "out-of-town"}},
                 {"id": "tags-top", "type": "tag", "config": {"ids": ["calm", "food"]}},
                 {"id": "empty", "type": "tag"}]})"},
        {"admin/feed/configs/update",
         [](const APIClient& c) { return written(Feeds{c}.update({.id = u"home-en"_s, .isActive = false})); },
         R"({"id": "home-en", "isActive": false})"},
        {"admin/feed/configs/delete", [](const APIClient& c) { return written(Feeds{c}.delete_(u"home-en"_s)); },
         R"({"id": "home-en"})", any},
    });
}

// A span of time goes by different names: fromDate and toDate when asking for a list or calendar,
// startDate and endDate when a promotion is placed or checked for conflicts. The bodies pin these
// names down.
TEST(AdminCalls, Promotions) {
    using Source = PromotionsAPI::PromotionSourceType;
    check({
        {"promotions/list", [](const APIClient& c) { return written(PromotionsAPI{c}.list({})); }, "{}"},
        {"promotions/list",
         [](const APIClient& c) {
             // Both flags are set to false, which is not the same as leaving them unset: they are
             // sent here and absent in the call above. The enumeration values become the words
             // template and manual.
             return written(PromotionsAPI{c}.list({.activeOnly = false,
                                                   .currentOnly = false,
                                                   .fromDate = morning,
                                                   .toDate = evening,
                                                   .galleryId = u"open-a-cafe"_s,
                                                   .projectType = Type::template_,
                                                   .sourceType = Source::manual,
                                                   .holidayKey = u"may"_s}));
         },
         R"({"activeOnly": false, "currentOnly": false, "fromDate": "2026-05-12T07:00:00Z",
             "toDate": "2026-05-12T20:00:00Z", "galleryId": "open-a-cafe", "projectType": "template",
             "sourceType": "manual", "holidayKey": "may"})"},
        {"promotions/upcoming",
         [](const APIClient& c) {
             return written(PromotionsAPI{c}.upcoming({.days = 365, .projectType = Type::template_}));
         },
         R"({"days": 365, "projectType": "template"})"},
        {"promotions/calendar",
         [](const APIClient& c) {
             // projectType is not set and not sent, whereas create below fills it in by itself.
             return written(PromotionsAPI{c}.calendar({.fromDate = morning, .toDate = evening}));
         },
         R"({"fromDate": "2026-05-12T07:00:00Z", "toDate": "2026-05-12T20:00:00Z"})"},
        {"promotions/holidays", [](const APIClient& c) { return written(PromotionsAPI{c}.holidays({.year = 2027})); },
         R"({"year": 2027})"},
        {"promotions/create",
         [](const APIClient& c) {
             // projectType is in the body although it is not set here. dateRanges is a list with
             // one range, whose ends are called startDate and endDate, unlike the "from" and "to"
             // of a gallery's dateRange.
             return written(PromotionsAPI{c}.create(
                 {.galleryId = u"open-a-cafe"_s, .position = 1, .dateRanges = {{{morning, evening}}}}));
         },
         R"({"projectType": "template", "galleryId": "open-a-cafe", "position": 1,
             "dateRanges": [{"startDate": "2026-05-12T07:00:00Z", "endDate": "2026-05-12T20:00:00Z"}]})"},
        {"promotions/update",
         [](const APIClient& c) {
             // Here the empty description and the false of repeatAnnually must be sent like the
             // rest. If empty or false values were dropped, an update could not clear a text or
             // switch something off.
             return written(PromotionsAPI{c}.update({.id = u"may-holidays"_s,
                                                     .projectType = Type::template_,
                                                     .galleryId = u"open-a-cafe"_s,
                                                     .position = 2,
                                                     .priority = 100,
                                                     .startDate = morning,
                                                     .endDate = evening,
                                                     .name = u"May"_s,
                                                     .description = u""_s,
                                                     .sourceType = Source::holiday,
                                                     .holidayKey = u"may"_s,
                                                     .repeatAnnually = false,
                                                     .isActive = true}));
         },
         R"({"id": "may-holidays", "projectType": "template", "galleryId": "open-a-cafe", "position": 2,
             "priority": 100, "startDate": "2026-05-12T07:00:00Z", "endDate": "2026-05-12T20:00:00Z", "name": "May",
             "description": "", "sourceType": "holiday", "holidayKey": "may", "repeatAnnually": false,
             "isActive": true})"},
        {"promotions/checkConflicts",
         [](const APIClient& c) {
             // Only the position and the two dates are set, and unlike create this call adds no
             // projectType.
             return written(PromotionsAPI{c}.checkConflicts({.position = 1, .startDate = morning, .endDate = evening}));
         },
         R"({"position": 1, "startDate": "2026-05-12T07:00:00Z", "endDate": "2026-05-12T20:00:00Z"})"},
        {"promotions/setActive",
         [](const APIClient& c) { return written(PromotionsAPI{c}.setActive(u"may-holidays"_s, false)); },
         R"({"id": "may-holidays", "isActive": false})"},
        {"promotions/delete", [](const APIClient& c) { return written(PromotionsAPI{c}.delete_(u"may-holidays"_s)); },
         R"({"id": "may-holidays"})", any},
    });
}

} // namespace
