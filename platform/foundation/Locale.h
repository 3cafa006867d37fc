#pragma once

#include <QString>
#include <QStringList>

#include <memory>
#include <optional>

using namespace Qt::StringLiterals;

// The language and region by which words are sorted and numbers and dates are written.
class Locale {
public:
    // Takes "pt_BR", "pt-BR" and the forms of the environment ("pt_BR.UTF-8", "C").
    explicit Locale(const QString& identifier);

    static Locale current();

    const QString& identifier() const { return name; }
    std::optional<QString> languageCode() const;
    std::optional<QString> regionCode() const;
    QString languageCodeOrDefault() const { return languageCode().value_or(u"en"_s); }

    // What this locale calls another one; none for a language that it has no word for.
    std::optional<QString> localizedName(const QString& identifier) const;

    bool operator==(const Locale&) const = default;

private:
    QString name;
};

// Most wanted first, in the form "pt-BR".
QStringList preferredLanguages();
bool isRussianLanguage();

struct Surroundings;

// As long as it lives, the program speaks to another person: their language, region and time zone. Overrides end in the
// reverse order of their beginning.
class LocaleOverride {
public:
    explicit LocaleOverride(const QString& identifier, const QString& timeZone = u"UTC"_s,
                            const QStringList& preferredLanguages = {});
    ~LocaleOverride();
    LocaleOverride(const LocaleOverride&) = delete;
    LocaleOverride& operator=(const LocaleOverride&) = delete;

private:
    std::shared_ptr<const Surroundings> before;
};
