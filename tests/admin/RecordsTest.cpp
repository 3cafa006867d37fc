// Where the records of the console are stricter, or more forgiving, than their members say.

#include "Vantile/admin/AdminFeedConfigsAPI.h"
#include "Vantile/admin/AdminReview.h"
#include "Vantile/admin/AdminStatsProject.h"
#include "Vantile/admin/AdminUserAccessAPI.h"
#include "Vantile/admin/PromotionsAPI.h"
#include "platform/foundation/Locale.h"

#include <gtest/gtest.h>

#include <set>

using namespace Qt::StringLiterals;

namespace {

// Decodes small JSON texts into the console's records and checks what is accepted, what is refused
// and what the records derive from their members. `read` decodes a text that should pass, and
// `complaint` turns a refusal into a line of text that can be compared. Dates are taken as ISO
// 8601 throughout. Later tests go the other way, encoding records back to JSON or asking them for
// the ids, keys and titles that lists and sets depend on.
constexpr auto iso = Coder::Dates::iso8601;

// A refused text leaves here as a DecodingError, which fails a test that expected the record.
template <class Record>
Record read(const QByteArray& text) {
    return decodeJSON<Record>(text, iso);
}

// Where and why a text is refused.
template <class Record>
QString complaint(const QByteArray& text) {
    // The decoded record is thrown away, since only the exception matters. An exception of another
    // type is not caught and fails the test.
    try {
        read<Record>(text);
    } catch (const DecodingError& error) {
        // The path comes first, so a test can tell which member was at fault: a bad id gives "_id:
        // Expected object id string".
        return codingPathText(error.codingPath()) + u": "_s + error.debugDescription();
    }
    // Stands for a text that was accepted. Comparing with EXPECT_NE against it therefore means
    // "refused, in whatever words".
    return u"none"_s;
}

TEST(Promotion, TakesIdsAndPositionsInSeveralForms) {
    using Promotion = PromotionsAPI::Promotion;
    // Both arguments are pasted in as raw JSON, so a caller who wants a string must bring its
    // quotes. The gallery id is always in object form with a spare member "n", which must not
    // disturb the reading.
    const auto with = [](const QByteArray& id, const QByteArray& position) {
        return R"({"_id": )" + id + R"(, "galleryId": {"$oid": "g", "n": 1}, "position": )" + position + "}";
    };
    // A fraction is cut towards zero, so -7.99 becomes -7 and not -8. The text has no `isActive`,
    // and the record still comes out active.
    EXPECT_EQ(read<Promotion>(with(R"({"$oid": "p"})", "-7.99")),
              (Promotion{.id = u"p"_s, .galleryId = u"g"_s, .position = -7, .isActive = true}));
    // This is 2 to the power 53, plus 1, the first whole number a double cannot hold. Read by way
    // of a double it would turn into 9007199254740992, so whole numbers need a path of their own.
    EXPECT_EQ(read<Promotion>(with(R"("p")", "9007199254740993")).position, 9007199254740993);

    // An id is either a string or an object whose "$oid" is a string. The five forms here miss
    // that in different ways and must share one message.
    for (const char* id : {"null", "7", R"({"$oid": 7})", R"({"id": "p"})", R"(["p"])"})
        EXPECT_EQ(complaint<Promotion>(with(id, "1")), u"_id: Expected object id string"_s) << id;
    // A plain "id" is no substitute for "_id", and a missing id is reported in the same words as a
    // malformed one.
    EXPECT_EQ(complaint<Promotion>(R"({"id": "p", "galleryId": "g", "position": 1})"),
              u"_id: Expected object id string"_s);
    // The first three are not numbers at all. The last two are, but lie outside what 64 bits can
    // hold, about 9.2e18 either way, and must be refused instead of overflowing when converted.
    for (const char* position : {"null", R"("7")", "true", "1e20", "-1e300"})
        EXPECT_EQ(complaint<Promotion>(with(R"("p")", position)), u"position: Expected numeric value"_s) << position;
}

TEST(Promotion, IsActiveUnlessItSaysOtherwise) {
    // The argument brings its own leading comma, so an empty one still leaves a valid object.
    const auto isActive = [](const QByteArray& member) {
        return read<PromotionsAPI::Promotion>(R"({"_id": "p", "galleryId": "g", "position": 1)" + member + "}")
            .isActive;
    };
    EXPECT_TRUE(isActive(""));
    // Null counts as not said, so only an explicit false switches a promotion off.
    EXPECT_TRUE(isActive(R"(, "isActive": null)"));
    EXPECT_FALSE(isActive(R"(, "isActive": false)"));
}

TEST(FeedConfig, ForgivesWhatIsMissingOrNew) {
    using Feeds = AdminFeedConfigsAPI;
    // What a config looks like when only its id, name and language are known; both texts below
    // must decode to exactly this.
    const Feeds::FeedConfig bare{.id = u"f"_s, .name = u"n"_s, .lang = u"en"_s, .isActive = true};
    EXPECT_EQ(read<Feeds::FeedConfig>(R"({"_id": "f", "name": "n", "lang": "en"})"), bare);
    // A project type that is not known, "video", is read as none at all, so a config of a newer
    // kind does not break the whole reading. The nulls count as missing members, which leaves
    // `isActive` at true.
    EXPECT_EQ(read<Feeds::FeedConfig>(R"({"_id": "f", "name": "n", "lang": "en", "projectType": "video",
                  "isActive": null, "main": null, "test": null, "contentLayout": null})"),
              bare);
    // The tolerance covers unknown names only: a project type that is not a string is still an
    // error.
    EXPECT_NE(complaint<Feeds::FeedConfig>(R"({"_id": "f", "name": "n", "lang": "en", "projectType": 1})"), u"none"_s);
}

TEST(FeedConfig, KnowsTheOlderNameOfTagRows) {
    using Row = AdminFeedConfigsAPI::ContentLayoutItem;
    // The older name is understood but not kept. A row read as "tagsHorizontal" is written back as
    // "tag", so saving a config brings it to the newer name.
    const auto row = read<Row>(R"({"id": "r", "type": "tagsHorizontal", "config": {}})");
    EXPECT_EQ(encodeJSON(row), R"({"id":"r","type":"tag","config":{}})");
    // Unlike an unknown project type, an unknown row type is refused, and the message repeats the
    // name that was found.
    EXPECT_EQ(complaint<Row>(R"({"id": "r", "type": "Gallery"})"),
              u"type: Unsupported feed config layout type: Gallery"_s);
}

TEST(AdminRecords, RefuseWhatTheyCannotKnow) {
    using Stats = AdminStatsAPI;
    // The wording of these refusals is left open; it is enough that no record comes out.
    EXPECT_NE(complaint<AdminUserAccessAPI::UserRecord>(R"({"userId": "u", "knownUser": true})"), u"none"_s);
    // The role is spelled with a capital here, while the session replies use "superadmin".
    EXPECT_NE(complaint<AdminSessionAPI::StatusResponse>(
                  R"({"isAdmin": true, "role": "Superadmin", "authType": "grant", "canManageAccess": true})"),
              u"none"_s);
    EXPECT_NE(complaint<AdminReviewKey>(R"({"appKey": "a", "store": "AppStore", "externalReviewId": "1"})"), u"none"_s);
    EXPECT_NE(complaint<V2UploadDetails>(
                  R"({"uploadId": "u", "status": "completed", "attempts": 0, "file": {"originalName": "f"}})"),
              u"none"_s);
    // A tag id has to be whole, so 7.5 is refused where a promotion's position would have been
    // cut.
    EXPECT_NE(complaint<Stats::TopTagsResponse::Item>(
                  R"({"tagId": 7.5, "metric": 1, "downloads": 1, "favorites": 1, "uniqueProjects": 1})"),
              u"none"_s);
    // The day lacks a time of day; the full form, as in 2026-05-08T00:00:00Z, is what the overview
    // below uses.
    EXPECT_NE(complaint<Stats::OverviewResponse::Series>(
                  R"({"daily": [{"date": "2026-05-01", "downloads": 1, "favorites": 1}]})"),
              u"none"_s);
}

TEST(Overview, KeepsAllItsFigures) {
    using Stats = AdminStatsAPI;
    const QByteArray overview = R"({
        "generatedAt": "2026-05-09T06:13:20Z",
        "appliedFilters": {"projectType": "template", "includeTest": false, "paid": true, "timeRange":
            {"from": "2026-05-01T00:00:00Z", "to": "2026-05-09T00:00:00Z", "tzOffsetMinutes": 180, "mode": "custom"}},
        "kpis": {"downloads": {"current": 12, "previous": 10, "delta": 2, "deltaPct": 20},
                 "favorites": {"current": 3, "previous": 4, "delta": -1, "deltaPct": -25},
                 "publishedProjects": 24, "activeProjects": 20},
        "series": {"daily": [{"date": "2026-05-08T00:00:00Z", "downloads": 12, "favorites": 3}]},
        "highlights": {"topProjects": [], "topTags": [], "topQueries": []},
        "quality": {"lowPerformerCount": 4, "taglessCount": 2}})";
    // Both sides are compared as parsed JSON, so spacing and the order of members do not matter. A
    // figure that the record failed to keep would be missing on the left and show up as a
    // difference.
    EXPECT_EQ(readJSON(encodeJSON(read<Stats::OverviewResponse>(overview), JSONStyle::compact, iso)),
              readJSON(overview));
    // Rules that are present but hold nothing are written as {}, while the members that were never
    // set leave no trace.
    EXPECT_EQ(encodeJSON(Stats::OverviewRequest{.period = {Stats::TimeRange::month},
                                                .queryMode = Stats::TopQueriesMode::popular,
                                                .qualityRules = Stats::OverviewRequest::QualityRules()}),
              R"({"timeRange":"month","queryMode":"popular","qualityRules":{}})");
}

TEST(StatisticsRows, MakeAnIdOfWhatTheyTell) {
    using Stats = AdminStatsAPI;
    using Relations = Stats::ProjectDetailResponse::Relations;
    using Uploads = Stats::OpsSummaryResponse::Uploads;
    // One day after the start of 1970, which makes the seconds in the ids below easy to recognise
    // as 86400.
    const Date day = Date::since1970(86400);
    const Date later = *dateFromISO8601(u"2025-03-01T09:30:00Z");

    // The parts are joined by hyphens, and the date is given in seconds since 1970 with one
    // decimal, hence "86400.0". Rows that agree in these parts get the same id.
    EXPECT_EQ((Relations::GalleryItem{.name = u"Spring"_s, .updatedAt = day}).id(), u"Spring-86400.0"_s);
    EXPECT_EQ((Relations::FeedConfigItem{.name = u"Main"_s, .lang = u"en"_s, .updatedAt = day}).id(),
              u"Main-en-86400.0"_s);
    // The minus sign of the position follows the joining hyphen, which gives the double hyphen.
    EXPECT_EQ((Relations::PromotionItem{.galleryId = u"g1"_s, .position = -3, .updatedAt = day}).id(),
              u"g1--3-86400.0"_s);
    EXPECT_EQ((Stats::ProjectDetailResponse::Operations::UploadItem{.originalName = u"a.zip"_s, .createdAt = day}).id(),
              u"a.zip-86400.0"_s);
    // The kind enters as the name used in JSON, "project-update", not as the enumerator's name.
    EXPECT_EQ((Uploads::RecentItem{.kind = V2UploadKind::projectUpdate, .createdAt = later}).id(),
              u"project-update-1740821400.0"_s);
    Stats::BackgroundTaskItem task{
        .taskType = u"t1"_s, .entityType = u"project"_s, .entityId = u"p1"_s, .createdAt = day};
    // With no `updatedAt` the date part is 0.0. The creation date, though set to 86400, is not
    // used in its place.
    EXPECT_EQ(task.id(), u"t1-project-p1-0.0"_s);
    task.updatedAt = later;
    EXPECT_EQ(task.id(), u"t1-project-p1-1740821400.0"_s);
    // A task id, once present, replaces the joined text altogether, even when it is empty.
    task.taskId = u""_s;
    EXPECT_EQ(task.id(), u""_s);
    EXPECT_EQ((Stats::SearchSummaryResponse::ModelBreakdownItem{.modelName = u"m"_s, .dimension = 512}).id(),
              u"m-512"_s);
}

TEST(AdminReview, IsNamedByItsStoreToo) {
    const AdminReview one{.appKey = u"a"_s, .store = AdminReviewStore::appstore, .externalReviewId = u"1"_s};
    const AdminReview other{.appKey = u"a"_s, .store = AdminReviewStore::rustore, .externalReviewId = u"1"_s};
    // The two reviews share app and external id and differ in store alone. The set drops the
    // repeated key but has to keep both stores, so the ordering of keys must take the store into
    // account.
    EXPECT_EQ((std::set{one.key(), other.key(), one.key()}).size(), 2u);
}

TEST(AdminTitles, AreInThePersonsLanguage) {
    // The expected titles are English, so this has to stay in scope until the last of them is
    // compared.
    const LocaleOverride english(u"en_US"_s);
    EXPECT_EQ(title(AdminReviewStoreFilter::all), u"All stores"_s);
    // A filter for one store borrows that store's own title, so the two cannot drift apart.
    EXPECT_EQ(title(AdminReviewStoreFilter::rustore), localizedTitle(AdminReviewStore::rustore));
    EXPECT_EQ(localizedTitle(AdminReviewStore::appstore), u"App Store"_s);
    EXPECT_EQ(title(PromotionsAPI::PromotionSourceType::manual), u"By hand"_s);
    EXPECT_EQ(title(PromotionsAPI::PromotionSourceType::holiday), u"Holiday"_s);
}

} // namespace
