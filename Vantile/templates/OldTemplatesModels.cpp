/*
 * Reads and writes the records of the older API, and turns feed entries into titles, previews and
 * search requests. One fields() per type serves both directions, so a key is named in one place. A
 * BaseModel holds a tag, a row of tags, a gallery or nothing, and most of its questions go through
 * ofTagOrGallery to the object it holds. Tags and galleries both start their requests from
 * firstPage(). The objects are shared through Ref, so previews appended through one entry show in
 * its copies too.
 */
#include "Vantile/templates/OldTemplatesModels.h"

#include "PellamFoundation/Uniqued.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Locale.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 pageSize = 15;

// Tries the program's language first, then English, and gives an empty string if neither is there.
// With "de" as the language and only an "en" entry of "Cats", the result is "Cats". Keys must
// match exactly, and an entry with empty text still counts as found.
QString translation(const std::map<QString, QString>& translations) {
    for (const QString& language : {templatesLanguage(), u"en"_s}) {
        if (const auto found = translations.find(language); found != translations.end()) return found->second;
    }
    return {};
}

// Makes new objects at each call, so callers can fill them in without touching another request.
// The offset stays 0 from its initialiser. The filter options must exist on return, because both
// makeSearchModel() methods write through them unchecked.
Ref<OldTemplatesSearchModel> firstPage() {
    auto search = make<OldTemplatesSearchModel>();
    search->limit = pageSize;
    search->lang = templatesLanguage();
    search->published = true;
    search->filterOptions = make<OldTemplatesFilterOptions>();
    search->filterOptions->noFeed = false;
    return search;
}

// Repeats of an _id are dropped on reading only; writing leaves the list as it stands.
void codePreviews(Coder& c, std::vector<Ref<ProjectModel>>& projects) {
    c.lenient("previewProjects", projects);
    if (c.isReading()) projects = uniqued(projects, [](const Ref<ProjectModel>& project) { return project->_id; });
}

} // namespace

void ColorModel::fields(Coder& c) {
    c.required("h", h);
    c.required("s", s);
    c.required("v", v);
    c.required("weight", weight);
}

// The folder is left out on purpose of the coding: it is neither read nor written here, and
// shippedComponents() sets it after decoding.
void ProjectModel::fields(Coder& c) {
    c.required("_id", _id);
    c.required("imageUrl", imageUrl);
    c.required("previewUrl", previewUrl);
    c.required("projectUrl", projectUrl);
    c.required("paid", paid);
    c.required("width", width);
    c.required("height", height);
    c.required("blurhash", blurhash);
    c.required("keyColors", keyColors);
}

void OldTemplatesFilterOptions::fields(Coder& c) {
    c.optional("tagIdentifiers", tagIdentifiers);
    c.optional("tagIds", tagIds);
    c.optional("tagFilterIds", tagFilterIds);
    c.optional("projectIds", projectIds);
    c.optional("combineTags", combineTags);
    c.optional("filterTags", filterTags);
    c.optional("notEmpty", notEmpty);
    c.optional("randomInfinityProjects", randomInfinityProjects);
    c.optional("hsv", hsv);
    c.optional("noFeed", noFeed);
}

void OldTemplatesTimeOptions::fields(Coder& c) {
    c.optional("timeFilter", timeFilter);
    c.optional("timeCustomFilter", timeCustomFilter);
    c.optional("timeFavoriteSort", timeFavoriteSort);
}

void OldTemplatesSearchModel::fields(Coder& c) {
    c.required("offset", offset);
    c.required("limit", limit);
    c.optional("query", query);
    c.required("lang", lang);
    c.optional("sort", sort);
    c.optional("published", published);
    c.optional("full", full);
    c.optional("test", test);
    c.optional("filterOptions", filterOptions);
    c.optional("timeOptions", timeOptions);
}

QString OldTemplatesTagModel::displayTitle() const {
    return emoji + u' ' + translation(translationsMap);
}

// Filters by the numeric identifier, not by _id. Time options stay null, as a tag has none.
Ref<OldTemplatesSearchModel> OldTemplatesTagModel::makeSearchModel() const {
    auto search = firstPage();
    search->filterOptions->filterTags = {identifier};
    return search;
}

void OldTemplatesTagModel::fields(Coder& c) {
    c.required("_id", _id);
    c.required("identifier", identifier);
    c.required("translationsMap", translationsMap);
    c.required("emoji", emoji);
    c.required("colorText", colorText);
    c.required("colorBackground", colorBackground);
    codePreviews(c, previewProjects);
}

void OldTemplatesTagHorizontalModel::fields(Coder& c) {
    c.required("data", data);
    c.required("loadData", loadData);
}

QString OldTemplatesGalleryModel::displayTitle() const {
    const QString title = translation(translationsMap);
    return emoji ? *emoji + u' ' + title : title;
}

// Copies the gallery's own settings into the request. What is unset in the gallery stays unset
// there, and favorite goes out under the name timeFavoriteSort.
Ref<OldTemplatesSearchModel> OldTemplatesGalleryModel::makeSearchModel() const {
    auto search = firstPage();
    search->sort = projectSort;
    search->test = test;
    search->filterOptions->projectIds = projectIds;
    search->filterOptions->combineTags = combineTags;
    search->filterOptions->filterTags = filterTags;
    search->timeOptions = make<OldTemplatesTimeOptions>();
    search->timeOptions->timeFilter = timeFilter;
    search->timeOptions->timeCustomFilter = timeCustomFilter;
    search->timeOptions->timeFavoriteSort = favorite;
    return search;
}

void OldTemplatesGalleryModel::fields(Coder& c) {
    c.required("_id", _id);
    c.required("name", name);
    c.required("translationsMap", translationsMap);
    c.lenient("emoji", emoji);
    c.lenient("author", author);
    c.lenient("authorUrl", authorUrl);
    c.lenient("test", test);
    c.lenient("filterTags", filterTags);
    c.lenient("combineTags", combineTags);
    c.lenient("timeFilter", timeFilter);
    c.lenient("timeCustomFilter", timeCustomFilter);
    c.lenient("favorite", favorite);
    c.lenient("projectSort", projectSort);
    c.lenient("projectIds", projectIds);
    codePreviews(c, previewProjects);
}

void UserInfoModel::fields(Coder& c) {
    c.optional("author", author);
    c.optional("authorUrl", authorUrl);
}

namespace {

using TagRef = Ref<OldTemplatesTagModel>;
using GalleryRef = Ref<OldTemplatesGalleryModel>;

// What the function says of the tag or gallery; nothing for other entries.
template <class Function>
auto ofTagOrGallery(const BaseModel& model, Function function) {
    using Result = decltype(function(*std::declval<TagRef>()));
    // Result is taken from the call with a tag, so the function must return the same type for a
    // gallery. Rows and unknown entries get an empty Result: an empty string, a null pointer or a
    // null Ref, which callers must expect.
    if (const auto* tag = std::get_if<TagRef>(&model.content)) return function(**tag);
    if (const auto* gallery = std::get_if<GalleryRef>(&model.content)) return function(**gallery);
    return Result();
}

// Gives a changeable list out of a const entry, since the entry is only a holder and the shared
// object behind its Ref is not const. The pointer leads into that object and is good only as long
// as the object lives.
std::vector<Ref<ProjectModel>>* previewsOf(const BaseModel& model) {
    return ofTagOrGallery(model, [](auto& entry) { return &entry.previewProjects; });
}

} // namespace

// Empty for a row of tags as well as for an unknown entry, so it cannot tell two such entries
// apart.
QString BaseModel::id() const {
    return ofTagOrGallery(*this, [](auto& entry) { return entry._id; });
}

// Only an entry that holds nothing is called "Unknown"; a row of tags falls through to the empty
// string.
QString BaseModel::displayTitle() const {
    if (std::holds_alternative<std::monostate>(content)) return u"Unknown"_s;
    return ofTagOrGallery(*this, [](auto& entry) { return entry.displayTitle(); });
}

// A reference is returned, so the empty list has to be static to outlive the call. Otherwise the
// reference leads into the shared object, and appendPreviewProjects() changes what it shows.
const std::vector<Ref<ProjectModel>>& BaseModel::previewProjects() const {
    static const std::vector<Ref<ProjectModel>> none;
    const auto* previews = previewsOf(*this);
    return previews ? *previews : none;
}

Ref<OldTemplatesSearchModel> BaseModel::makeSearchModel() const {
    return ofTagOrGallery(*this, [](auto& entry) { return entry.makeSearchModel(); });
}

void BaseModel::appendPreviewProjects(const std::vector<Ref<ProjectModel>>& projects) {
    std::vector<Ref<ProjectModel>>* const previews = previewsOf(*this);
    if (!previews) return;

    // The ids are gathered before anything is added, and order is kept: a list of a, b given b, c
    // becomes a, b, c. If the entry's own list is passed in, every id is known, so nothing is
    // inserted while it is being walked.
    QSet<QString> known;
    for (const auto& project : *previews)
        known.insert(project->_id);
    std::ranges::copy_if(projects, std::back_inserter(*previews),
                         [&](const Ref<ProjectModel>& project) { return !known.contains(project->_id); });
}

// Needs a gallery whose author is neither unset nor empty and whose address is set; all other
// entries give nothing.
auto BaseModel::authorLink() const -> std::optional<AuthorLink> {
    const auto* held = std::get_if<Ref<OldTemplatesGalleryModel>>(&content);
    if (!held) return std::nullopt;
    const OldTemplatesGalleryModel& gallery = **held;
    if (gallery.author.value_or(QString()).isEmpty() || !gallery.authorUrl) return std::nullopt;
    return AuthorLink{*gallery.author, *gallery.authorUrl};
}

void BaseModel::fields(Coder& c) {
    // The variant's index picks the name, so index 3 is written as "gallery". The order here and
    // in the variant must change together, or entries go out under the wrong type.
    static const std::array types{u"unknown"_s, u"tag"_s, u"tagsHorizontal"_s, u"gallery"_s}; // as in the variant
    QString type = types[content.index()];
    c.required("type", type);
    // The object must be made before its data is read, as the lines below fill whatever content
    // holds. A type that matches none leaves content alone, so a fresh entry stays empty instead
    // of spoiling the feed.
    if (c.isReading()) {
        if (type == types[1]) content = make<OldTemplatesTagModel>();
        if (type == types[2]) content = make<OldTemplatesTagHorizontalModel>();
        if (type == types[3]) content = make<OldTemplatesGalleryModel>();
    }
    if (auto* tag = std::get_if<Ref<OldTemplatesTagModel>>(&content)) c.required("data", *tag);
    if (auto* gallery = std::get_if<Ref<OldTemplatesGalleryModel>>(&content)) c.required("data", *gallery);
    // The tags of a row lie directly under "data", with "loadData" beside the type, so the row's
    // own fields() is not used here. loadData is read but not written.
    if (auto* row = std::get_if<Ref<OldTemplatesTagHorizontalModel>>(&content)) {
        c.lenient("data", (*row)->data);
        if (c.isReading()) c.lenient("loadData", (*row)->loadData);
    }
}

// Only the text is written, so a change to wrappedValue alone does not reach the output. The point
// decides on reading: a time ending in 10:00:00.250Z is parsed, one ending in 10:00:00Z counts as
// now, as does text that fails to parse.
void code(Coder& c, DateFormatted& date) {
    c.value(date.value);
    if (c.isWriting()) return;
    const auto read = date.value.contains(u'.') ? dateFromISO8601(date.value) : std::nullopt;
    date.wrappedValue = read.value_or(Clock::current().now());
}

void FeedStatusModel::fields(Coder& c) {
    c.required("lastUpdated", lastUpdated);
}

void FeedModel::FeedTimestampModel::fields(Coder& c) {
    c.required("lang", lang);
    c.required("date", date);
}

void FeedModel::fields(Coder& c) {
    c.required("templateModels", templateModels);
    c.required("lastUpdate", lastUpdate);
}

// Lower case, because translation() looks its keys up exactly; "EN" would miss an "en" entry.
const QString& templatesLanguage() {
    static const QString language = Locale::current().languageCodeOrDefault().toLower();
    return language;
}

const QUrl& templatesCacheURL() {
    static const QUrl url = appendingPathComponent(FileManager::groupContainerDirectory(), u"templatesCache.json"_s);
    return url;
}
