/*
 * Gives the sections of the templates home their titles and ids, and codes them. A section holds a
 * tag, a gallery or a row of tags in one variant, and the type text decides which one is read. The
 * methods of the section look at the variant and go on with the model inside. Titles of tags and
 * galleries share one search through the translations and differ in how they put the emoji in
 * front.
 */
#include "Vantile/backend/TemplateSection.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/DecodingError.h"
#include "platform/foundation/Locale.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace {

// What nobody has translated for these visitors still has a heading: its own name, else any other language.
QString titleOf(const std::map<QString, QString>& translations, const QString& name) {
    // An empty translation is passed over like a missing one, so English can still step in.
    for (const QString& language : {Locale::current().languageCodeOrDefault(), u"en"_s}) {
        const auto found = translations.find(language);
        if (found != translations.end() && !found->second.isEmpty()) return found->second;
    }
    // The name goes before foreign languages. For a Polish visitor, translations de "Katzen" and
    // fr "Chats" with the name "Cats" give "Cats"; without a name they give "Katzen", as the map
    // is sorted by language code.
    return name.isEmpty() && !translations.empty() ? translations.begin()->second : name;
}

// Built from the first three tags: a, b, c, d give tagsHorizontal_a_b_c, so a change from the
// fourth tag on leaves the id alone. A row without tags gets the bare tagsHorizontal.
QString idOf(const TagHorizontalModel& row) {
    QStringList ids;
    for (std::size_t i = 0; i < row.data.size() && i < 3; ++i)
        ids += row.data[i].id;
    const QString joined = ids.join(u'_');
    return joined.isEmpty() ? u"tagsHorizontal"_s : u"tagsHorizontal_"_s + joined;
}

} // namespace

// A tag may lack a name, which then counts as empty and lets titleOf fall back to another
// language.
QString TagModel::displayTitle() const {
    const QString title = titleOf(translationsMap, name.value_or(QString()));
    return emoji && !emoji->isEmpty() ? *emoji + u' ' + title : title;
}

// An empty emoji leaves its space here.
QString GalleryModel::displayTitle() const {
    const QString title = titleOf(translationsMap, name);
    return emoji ? *emoji + u' ' + title : title;
}

QString TemplateSection::id() const {
    if (const auto* row = std::get_if<TagHorizontalModel>(&content)) return idOf(*row);
    const auto* tag = std::get_if<TagModel>(&content);
    return tag ? tag->id : std::get<GalleryModel>(content).id;
}

void TemplateSection::appendProjects(const std::vector<TemplateProject>& projects) {
    std::vector<TemplateProject>* list = nullptr;
    if (auto* tag = std::get_if<TagModel>(&content)) {
        list = &tag->previewProjects;
    } else if (auto* gallery = std::get_if<GalleryModel>(&content)) {
        // An unset list has to exist before it can be appended to, so even an empty batch turns it
        // into an empty list.
        if (!gallery->previewProjects) gallery->previewProjects.emplace();
        list = &*gallery->previewProjects;
    }
    if (list) list->insert(list->end(), projects.begin(), projects.end());
}

void TagModel::fields(Coder& c) {
    c.required("_id", id);
    c.required("identifier", identifier);
    c.optional("name", name);
    c.required("translationsMap", translationsMap);
    c.optional("emoji", emoji);
    c.optional("colorText", colorText);
    c.optional("colorBackground", colorBackground);
    c.required("previewProjects", previewProjects);
}

void GalleryModel::fields(Coder& c) {
    c.required("_id", id);
    c.required("name", name);
    c.required("translationsMap", translationsMap);
    c.optional("emoji", emoji);
    c.optional("author", author);
    c.optional("authorUrl", authorUrl);
    c.optional("test", test);
    c.optional("filterTags", filterTags);
    c.optional("combineTags", combineTags);
    c.optional("timeFilter", timeFilter);
    c.optional("timeCustomFilter", timeCustomFilter);
    c.optional("favorite", favorite);
    c.optional("projectSort", projectSort);
    c.optional("projectIds", projectIds);
    c.optional("previewProjects", previewProjects);
}

void TagHorizontalModel::fields(Coder& c) {
    c.required("data", data);
    c.required("loadData", loadData);
}

void TemplateSection::fields(Coder& c) {
    // The variant's index picks the text, so index 1 is written as gallery. A new alternative
    // needs its text at the same place and a case in the switch below.
    static const QStringList types{u"tag"_s, u"gallery"_s, u"tagsHorizontal"_s}; // in the order of the variant
    QString type = c.isWriting() ? types[qsizetype(content.index())] : QString();
    c.required("type", type);
    // Reading first puts an empty model of the right kind into content, so that the branches below
    // find the one to fill. A type outside the list has index -1 and ends in the throw.
    if (c.isReading()) {
        switch (types.indexOf(type)) {
        case 0:
            content = TagModel();
            break;
        case 1:
            content = GalleryModel();
            break;
        case 2:
            content = TagHorizontalModel();
            break;
        default:
            throw c.corrupted(u"Unknown type"_s);
        }
    }
    if (auto* tag = std::get_if<TagModel>(&content)) {
        c.required("data", *tag);
    } else if (auto* gallery = std::get_if<GalleryModel>(&content)) {
        c.required("data", *gallery);
    } else {
        // A row is coded flat: its tags are the data itself and loadData stands beside type,
        // whereas a tag or gallery is a whole object under data.
        auto& row = std::get<TagHorizontalModel>(content);
        c.lenient("data", row.data);
        c.lenient("loadData", row.loadData);
    }
}
