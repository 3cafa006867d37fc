/*
 * Finds the text by which a tag, gallery or project is shown, falling back step by step to its
 * number or id, so that a record without a name can still be told apart. It also gathers a
 * project's words and brings language codes into one form.
 */
#include "Vantile/console/AdminTitles.h"

#include "Vantile/admin/trimmedNonEmpty.h"

using namespace Qt::StringLiterals;

template <class Record>
QString adminName(const Record& record, const QString& otherwise) {
    // The record's own name wins, then the English translation, then the first one in the map, and
    // `otherwise` only when there are no translations.
    const std::optional<QString> name = record.name;
    if (name && !name->isEmpty()) return *name;
    const auto english = record.translationsMap.find(u"en"_s);
    if (english != record.translationsMap.end()) return english->second;
    return record.translationsMap.empty() ? otherwise : record.translationsMap.begin()->second;
}
// The template's body is only in this file, so each record type used elsewhere has to be
// instantiated here.
template QString adminName(const V2Tag& record, const QString& otherwise);
template QString adminName(const V2Gallery& record, const QString& otherwise);

QString withEmoji(const std::optional<QString>& emoji, const QString& name) {
    return emoji && !emoji->isEmpty() ? *emoji + u' ' + name : name;
}

QString adminDisplayTitle(const V2Tag& tag) {
    return withEmoji(tag.emoji, adminName(tag, numberText(tag)));
}

QString adminDisplayTitle(const V2Gallery& gallery) {
    return withEmoji(gallery.emoji, gallery.name);
}

QString adminDisplayTitle(const V2Project& project) {
    const auto files = project.projectFiles.value_or(V2ProjectBinaryMap());
    for (const auto& file : {files.ios, files.android}) {
        // Drops the last extension: sky.v2.zip gives sky.v2. A name without a dot gives nothing,
        // and the Android file or the id takes over.
        const QString name = file ? file->originalName.value_or(QString()).section(u'.', 0, -2) : QString();
        if (!name.isEmpty()) return name;
    }
    return project.id;
}

QStringList wordsOf(const V2Project& project) {
    QStringList words{project.id, project.author.value_or(QString()), project.projectUrl.value_or(QString()),
                      project.imageUrl.value_or(QString())};
    const auto files = project.projectFiles.value_or(V2ProjectBinaryMap());
    for (const auto& file : {files.ios, files.android}) {
        if (file) words << file->url << file->originalName.value_or(QString());
    }
    return words;
}

QString numberText(const V2Tag& tag) {
    return u'#' + QString::number(tag.identifier);
}

// A code with nothing in it becomes en, and DE becomes de.
QString normalizedLanguageCode(const QString& code) {
    return trimmedNonEmpty(code).value_or(u"en"_s).toLower();
}
