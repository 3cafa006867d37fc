#include "platform/foundation/StringTable.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Icu.h"

#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>

#include <unicode/plurrule.h>

using namespace Qt::StringLiterals;

namespace {

std::optional<QString> found(const QHash<QString, QString>& texts, const QString& key) {
    const auto text = texts.constFind(key);
    return text == texts.cend() ? std::nullopt : std::optional(*text);
}

struct Plurals {
    explicit Plurals(const icu::Locale& locale) {
        UErrorCode error = U_ZERO_ERROR;
        rules.reset(icu::PluralRules::forLocale(locale, error));
    }

    std::unique_ptr<const icu::PluralRules> rules;
};

QString pluralForm(const QString& language, std::int64_t count) {
    static PerLocale<Plurals> plurals;
    return fromICU(plurals[Locale(language)].rules->select(static_cast<double>(count)));
}

} // namespace

const StringTable& StringTable::of(const Bundle& bundle, const QString& name) {
    const QString start = bundle.path() + QLatin1String("/strings/") + (name.isEmpty() ? name : name + u'-');
    const auto inLanguage = [&](const QString& language) -> const StringTable& {
        return at(start + language + QLatin1String(".json"));
    };
    for (const QString& language : preferredLanguages()) {
        const StringTable& table = inLanguage(language.section(u'-', 0, 0));
        if (!table.isEmpty()) return table;
    }
    return inLanguage(u"en"_s);
}

const StringTable& StringTable::at(const QString& path) {
    static std::mutex mutex;
    static QHash<QString, std::shared_ptr<const StringTable>> tables;
    const std::lock_guard lock(mutex);
    auto& table = tables[path];
    if (!table) table.reset(new StringTable(path));
    return *table;
}

StringTable::StringTable(const QString& path)
    : language(QFileInfo(path).completeBaseName().section(u'-', -1)) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) return;
    const QJsonObject object = QJsonDocument::fromJson(file.readAll()).object();
    texts.reserve(object.size());
    for (auto entry = object.begin(); entry != object.end(); ++entry) {
        const QJsonObject forms = entry->toObject();
        texts.insert(entry.key(), forms.isEmpty() ? entry->toString() : forms[QLatin1String("other")].toString());
        for (auto form = forms.begin(); form != forms.end(); ++form) {
            pluralForms[entry.key()].insert(form.key(), form->toString());
        }
    }
}

std::optional<QString> StringTable::text(const QString& key) const {
    return found(texts, key);
}

std::optional<QString> StringTable::text(const QString& key, std::int64_t count) const {
    const auto forms = pluralForms.constFind(key);
    if (forms != pluralForms.cend()) {
        if (auto text = found(*forms, pluralForm(language, count))) return text;
    }
    return text(key);
}
