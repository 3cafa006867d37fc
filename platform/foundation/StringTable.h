#pragma once

#include <QHash>
#include <QString>

#include <cstdint>
#include <optional>

class Bundle;

// The texts of one language: a JSON object from keys to texts, or to the plural forms of a text ("one", "few", "many",
// "other").
class StringTable {
public:
    // The table of a bundle in the first of the person's languages for which it has one, else in English.
    static const StringTable& of(const Bundle& bundle, const QString& name);
    // Each file is read once. A missing one is an empty table.
    static const StringTable& at(const QString& path);

    bool isEmpty() const { return texts.isEmpty(); }
    std::optional<QString> text(const QString& key) const;
    std::optional<QString> text(const QString& key, std::int64_t count) const;

private:
    explicit StringTable(const QString& path);

    QHash<QString, QString> texts;
    QHash<QString, QHash<QString, QString>> pluralForms;
    QString language;
};
