#include "Vantile/console/AdminTranslations.h"

#include "Vantile/console/AdminParts.h"

#include <QUuid>

using namespace Qt::StringLiterals;

AdminTranslationField makeTranslationField(const QString& lang) {
    return {QUuid::createUuid().toString(), lang, {}};
}

AdminTranslationFields translationFields(const std::map<QString, QString>& translations) {
    AdminTranslationFields fields;
    for (const auto& [lang, value] : translations) {
        fields.push_back(makeTranslationField(lang));
        fields.back().value = value;
    }
    return fields;
}

std::map<QString, QString> translationsFrom(const AdminTranslationFields& fields) {
    std::map<QString, QString> translations;
    for (const AdminTranslationField& field : fields) {
        const QString lang = field.lang.trimmed().toLower(), value = field.value.trimmed();
        if (!lang.isEmpty() && !value.isEmpty()) translations[lang] = value;
    }
    return translations;
}

View AdminTranslationRows(Published<AdminTranslationFields>& fields, const char* lang, const char* value,
                          const char* emptyText) {
    if (fields->empty()) return Text(emptyText).foreground(UIColor::named(u"secondaryLabel"_s));
    const Binding<AdminTranslationFields> all(fields);
    return ForEach(fields.get(), [all, lang, value](const AdminTranslationField& field) {
        const auto one = all.element(field.id, field);
        const Action remove = [all, id = field.id] {
            AdminTranslationFields left = all.get();
            std::erase_if(left, [&](const AdminTranslationField& each) { return each.id == id; });
            all.set(left);
        };
        return HStack(12, {VStack(0, {TextField(lang, one[&AdminTranslationField::lang]),
                                      TextField(value, one[&AdminTranslationField::value])}),
                           AdminRemoveButton(remove)})
            .onDelete(remove);
    });
}

View AdminTranslationsSection(const char* title, const std::map<QString, QString>& translations,
                              const char* emptyText) {
    Views rows;
    for (const auto& [lang, value] : translations)
        rows.push_back(LabeledContent(lang.toUpper(), value));
    if (rows.empty()) rows.push_back(Text(emptyText).foreground(UIColor::named(u"secondaryLabel"_s)));
    return Section(title, std::move(rows));
}
