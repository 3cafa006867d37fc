// The records of the catalogue as they travel.

#include "Vantile/backend/SearchModel.h"
#include "Vantile/backend/TemplateSection.h"
#include "Vantile/backend/TemplatesEnvironment.h"
#include "Vantile/backend/V2FeedItem.h"
#include "Vantile/backend/VectorSearchAPI.h"
#include "platform/foundation/DecodingError.h"
#include "platform/foundation/Locale.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Reading and writing must share one form of dates, or the round trips below would differ in each
// date.
constexpr auto iso = Coder::Dates::iso8601;

// The tag 9007199254740993 is 2^53 + 1, which a double cannot hold: read through one it would
// become 9007199254740992. The second key colour has no weight, so both forms of a colour are
// covered.
const QByteArray project = R"({
    "_id": "p", "paid": false, "test": true, "tags": [1, 9007199254740993], "imageUrl": "i", "previewUrl": "v",
    "projectUrl": "u", "blurhash": "b", "width": 1080, "height": 1920,
    "projectFiles": {"ios": {"url": "x", "originalName": "n", "size": 5, "uploadedAt": "2026-01-02T03:04:05Z"}, "android": {"url": "y"}},
    "availablePlatforms": ["android", "ios"], "published": true, "publishedAt": "2026-01-02T03:04:05Z",
    "scheduledAt": "2026-01-02T03:04:05Z", "rank": 3, "rankFavorite": 4, "author": "a", "authorUrl": "l",
    "keyColors": [{"h": 1.5, "s": 2, "v": 3, "weight": 0.25}, {"h": 1, "s": 2, "v": 3}], "projectType": "fontStyle",
    "createdAt": "2026-01-02T03:04:05Z", "updatedAt": "2026-01-02T03:04:05Z"})";
// The score lies beside the fields of the project and not around them, so both are read from one
// object. The empty projectFiles and keyColors must be written again, as an empty object and an
// empty list.
const QByteArray scored = R"({
    "_id": "p", "score": 0.75, "paid": false, "tags": [1], "imageUrl": "i", "previewUrl": "v", "projectUrl": "u",
    "blurhash": "b", "width": 1080, "height": 1920, "projectFiles": {}, "availablePlatforms": ["ios"], "published": true,
    "author": "a", "authorUrl": "l", "keyColors": [], "projectType": "calendar", "createdAt": "2026-01-02T03:04:05Z",
    "updatedAt": "2026-01-02T03:04:05Z"})";
// Holds the whole project from above, so its dates and its large tag are also read one level
// deeper.
const QByteArray tag = R"({
    "_id": "t", "identifier": 5, "projectType": "template", "name": "n", "translationsMap": {"en": "T", "ru": "Т"},
    "emoji": "☕️", "colorText": "#FFF", "colorBackground": "#000", "hidden": false, "previewProjects": [)" +
                       project + "]}";
// Here published is false, the opposite of what a null is read as, so a value lost on the way
// would show. The empty lists must come back as empty lists.
const QByteArray gallery = R"({
    "_id": "g", "name": "n", "translationsMap": {}, "emoji": "", "projectType": "component", "filterTags": [1],
    "combineTags": [], "projectIds": ["p"], "projectSort": "any", "filterMode": "vector", "vectorQuery": "q",
    "similarityThreshold": 0.5, "timeFilter": "whenever", "timeCustomFilter": ["2026-01-02T03:04:05Z"], "favorite": true,
    "pin": false, "published": false, "test": false, "author": "a", "authorUrl": "l", "sourceType": "s",
    "previewProjects": [], "createdAt": "2026-01-02T03:04:05Z", "updatedAt": "2026-01-02T03:04:05Z"})";
const QByteArray shown =
    R"({"_id": "p", "imageUrl": "i", "previewUrl": "v", "projectUrl": "u", "paid": true, "width": 1,
    "height": 2, "blurhash": "b", "keyColors": [{"h": 1, "s": 2, "v": 3, "weight": 4}]})";

// Reads a record, writes it and compares the two texts. The text given must hold just the members
// that the record writes back: one that the record ignores or adds makes the check fail.
template <class Record>
void comesBack(const QByteArray& text) {
    const auto record = decodeJSON<Record>(text, iso);
    const QByteArray written = encodeJSON(record, JSONStyle::compact, iso);
    // Parsed values are compared and not bytes, since the literals have spaces and line breaks
    // that the compact style leaves out.
    EXPECT_EQ(readJSON(written), readJSON(text)) << written.data();
    // Records that have no equality are checked by their JSON alone.
    if constexpr (std::equality_comparable<Record>) EXPECT_EQ(record, decodeJSON<Record>(written, iso));
}

TEST(Records, ComeBackWithTheSameMembers) {
    comesBack<V2Project>(project);
    // The id alone makes a project. The fields that are absent here must stay out of the written
    // text as well.
    comesBack<V2Project>(R"({"_id": ""})");
    comesBack<V2Tag>(tag);
    // The smallest tag: the identifier and the map are needed, but the map may be empty.
    comesBack<V2Tag>(R"({"_id": "t", "identifier": 1, "translationsMap": {}})");
    comesBack<V2Gallery>(gallery);
    comesBack<VectorSearchAPI::ProjectWithScore>(scored);
    comesBack<VectorSearchAPI::SemanticResponse>(
        R"({"items": [)" + scored + R"(], "total": 9, "hasMore": true, "threshold": 0.5, "sourceProjectId": "s"})");
    // An environment and its profiles are named by id, while the records of the catalogue use _id.
    comesBack<TemplatesEnvironment>(R"({
        "id": "x", "name": "X", "apiBaseURL": "https://x.test/", "apiKey": "k", "defaultAssetsProfileId": "p",
        "assetsProfiles": [{"id": "p", "name": "P", "imageBaseURLs": ["https://i.test/"], "projectBaseURLs": []}]})");
    comesBack<TemplateProject>(shown);
    comesBack<TemplateSection>(R"({"type": "tag", "data": {"_id": "t", "identifier": 1, "translationsMap": {"en": "T"},
        "emoji": "e", "colorText": "c", "colorBackground": "b", "previewProjects": [)" +
                               shown + "]}}");
    comesBack<TemplateSection>(
        R"({"type": "gallery", "data": {"_id": "g", "name": "n", "translationsMap": {}, "emoji": "e",
        "author": "a", "authorUrl": "l", "test": false, "filterTags": [1], "combineTags": [2], "timeFilter": "t",
        "timeCustomFilter": ["2026-01-02T03:04:05Z"], "favorite": true, "projectSort": "s", "projectIds": ["p"],
        "previewProjects": []}})");
    // For this type data is the list itself, and loadData stands beside it. For a tag or a gallery
    // data is one object.
    comesBack<TemplateSection>(R"({"type": "tagsHorizontal", "data": [], "loadData": true})");
    comesBack<SearchModel>(R"({"offset": 0, "limit": 1, "lang": "en"})");
    comesBack<SearchModel>(R"({"offset": 0, "limit": 1, "query": "q", "lang": "en", "sort": "s", "published": true,
        "full": false, "test": false, "timeOptions": {"timeFilter": "t", "timeCustomFilter": [], "timeFavoriteSort": true},
        "filterOptions": {"tagIdentifiers": [1], "tagIds": ["t"], "tagFilterIds": [2], "projectIds": ["p"],
            "combineTags": [3], "filterTags": [4], "aspectRatio": {"target": 1, "tolerance": 2, "min": 3, "max": 4},
            "notEmpty": true, "randomInfinityProjects": false, "hsv": {"h": 1, "s": 2, "v": 3}, "noFeed": true}})");
}

// Gives the path to the offending member and the description of the error, as in "type: Unknown
// feed item type: tags", or "none" when the text is read without complaint. Only a DecodingError
// is caught; an exception of another kind fails the test that called.
template <class Record>
QString complaint(const QByteArray& text) {
    try {
        decodeJSON<Record>(text, iso);
    } catch (const DecodingError& error) {
        return codingPathText(error.codingPath()) + u": "_s + error.debugDescription();
    }
    return u"none"_s;
}

TEST(Records, RefuseWhatBreaksTheirForm) {
    // The key must be _id. A plain id does not stand in for it.
    EXPECT_NE(complaint<V2Project>(R"({"id": "p"})"), u"none"_s);
    // A number in quotes is not turned into a number.
    EXPECT_NE(complaint<V2Project>(R"({"_id": "p", "tags": ["1"]})"), u"none"_s);
    // Names of types are matched with their case: template is known, Template is not.
    EXPECT_NE(complaint<V2Project>(R"({"_id": "p", "projectType": "Template"})"), u"none"_s);
    // One unknown platform refuses the whole project, though the other platform is a good one.
    EXPECT_NE(complaint<V2Project>(R"({"_id": "p", "availablePlatforms": ["ios", "web"]})"), u"none"_s);
    // A file entry may lack its name, size and date, but not its url.
    EXPECT_NE(complaint<V2Project>(R"({"_id": "p", "projectFiles": {"ios": {"size": 1}}})"), u"none"_s);
    // The identifier is missing here, and in the gallery below it is the translationsMap.
    EXPECT_NE(complaint<V2Tag>(R"({"_id": "t", "translationsMap": {}})"), u"none"_s);
    EXPECT_NE(complaint<V2Gallery>(R"({"_id": "g", "name": ""})"), u"none"_s);
    // The rest of the profile is in order, so the refusal comes from _id, which should be id here.
    EXPECT_NE(
        complaint<TemplatesAssetsProfile>(R"({"_id": "p", "name": "", "imageBaseURLs": [], "projectBaseURLs": []})"),
        u"none"_s);
    // V2Tag takes this same text above. TagModel asks for more, so the two are not interchangeable
    // as readers.
    EXPECT_NE(complaint<TagModel>(R"({"_id": "t", "identifier": 1, "translationsMap": {}})"), u"none"_s);
    // A space in place of the T is enough for a refusal, and the complaint names the field and
    // repeats the text.
    EXPECT_EQ(complaint<V2Project>(R"({"_id": "p", "createdAt": "2026-01-02 03:04:05Z"})"),
              u"createdAt: Expected ISO8601 date, got '2026-01-02 03:04:05Z'"_s);
    // The data is a good tag, so the complaint is about the type alone: tag is known, tags is not.
    EXPECT_EQ(complaint<V2FeedItem>(R"({"type": "tags", "data": )" + tag + "}"),
              u"type: Unknown feed item type: tags"_s);
    // An error at the top has no path, which is printed as <root>. The case of the type counts
    // here too.
    EXPECT_EQ(complaint<TemplateSection>(R"({"type": "Tag", "data": {}})"), u"<root>: Unknown type"_s);
}

TEST(Records, FillInWhatMayBeMissing) {
    // A null counts as absent and an unknown member is passed over, so the result equals a project
    // that was given nothing but its id.
    EXPECT_EQ(decodeJSON<V2Project>(R"({"_id": "p", "rank": null, "unknown": {}})", iso), V2Project{.id = u"p"_s});
    for (const QByteArray published : {"", R"(, "published": null)", R"(, "published": true)"})
        EXPECT_TRUE(decodeJSON<V2Gallery>(R"({"_id": "g", "name": "", "translationsMap": {})" + published + "}", iso)
                        .published);

    // This row is lenient where the other records refuse. A tag without its required fields and a
    // loadData that is no boolean do not throw: the list is left empty and the flag false.
    const auto row =
        decodeJSON<TemplateSection>(R"({"type": "tagsHorizontal", "data": [{"_id": "t"}], "loadData": "yes"})");
    const auto& tags = std::get<TagHorizontalModel>(row.content);
    EXPECT_TRUE(tags.data.empty());
    EXPECT_FALSE(tags.loadData);

    // Half a second, a zone of its own.
    const auto project = decodeJSON<V2Project>(R"({"_id": "p", "createdAt": "2001-01-01T03:00:00.500+03:00"})", iso);
    // Date counts seconds from 2001-01-01 00:00 UTC. Three o'clock less the offset of three hours
    // is that very moment, and the fraction adds 0.5.
    EXPECT_EQ(project.createdAt, Date{0.5});
}

// The id of a row is built from the ids of its tags, so it changes when the leading tags do.
TEST(TemplateSection, IsCalledByItsTags) {
    const auto idOf = [](const QStringList& ids) {
        TagHorizontalModel row;
        for (const QString& id : ids)
            row.data.push_back({.id = id});
        return TemplateSection{row}.id();
    };
    EXPECT_EQ(idOf({}), u"tagsHorizontal"_s);
    EXPECT_EQ(idOf({u""_s}), u"tagsHorizontal"_s);
    EXPECT_EQ(idOf({u"a"_s}), u"tagsHorizontal_a"_s);
    // Only the first three tags count. Two rows that differ from the fourth tag on have the same
    // id.
    EXPECT_EQ(idOf({u"a"_s, u"b"_s, u"c"_s, u"d"_s}), u"tagsHorizontal_a_b_c"_s);
}

TEST(TemplateSection, SpeaksThePersonsLanguageElseEnglish) {
    const std::map<QString, QString> both{{u"en"_s, u"Music"_s}, {u"ru"_s, u"Музыка"_s}};
    // The region does not matter for the lookup: ru_RU finds the entry under ru.
    const LocaleOverride russian(u"ru_RU"_s);
    EXPECT_EQ((TagModel{.translationsMap = both, .emoji = u"🎧"_s}.displayTitle()), u"🎧 Музыка"_s);
    EXPECT_EQ((TagModel{.translationsMap = both, .emoji = u""_s}.displayTitle()), u"Музыка"_s);
    EXPECT_EQ((GalleryModel{.translationsMap = both, .emoji = u""_s}.displayTitle()), u" Музыка"_s);
    // Russian is not in the map, so the English title is taken, and it goes before the name.
    EXPECT_EQ((GalleryModel{.name = u"n"_s, .translationsMap = {{u"en"_s, u"Music"_s}}}.displayTitle()), u"Music"_s);
    // With neither Russian nor English the name is shown, and not the German title that happens to
    // be there.
    EXPECT_EQ((GalleryModel{.name = u"n"_s, .translationsMap = {{u"de"_s, u"Musik"_s}}}.displayTitle()), u"n"_s);
}

} // namespace
