#pragma once

#include "platform/declarative/View.h"

#include <map>

// A name in another language, as it stands in a form.
struct AdminTranslationField {
    QString id;
    QString lang;
    QString value;

    bool operator==(const AdminTranslationField&) const = default;
};
using AdminTranslationFields = std::vector<AdminTranslationField>;

AdminTranslationField makeTranslationField(const QString& lang = {});
// In the order of their languages.
AdminTranslationFields translationFields(const std::map<QString, QString>& translations);
// What is complete. Of two for one language the later one counts.
std::map<QString, QString> translationsFrom(const AdminTranslationFields& fields);

// The rows of their section: the language over the name, and a way to remove both.
View AdminTranslationRows(Published<AdminTranslationFields>& fields, const char* lang, const char* value,
                          const char* emptyText);

// The section of a record's screen that tells them.
View AdminTranslationsSection(const char* title, const std::map<QString, QString>& translations, const char* emptyText);
