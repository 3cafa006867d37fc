/*
 * Finds out the language, region and time zone of the person and reads the fields of locale
 * identifiers through ICU. Surroundings::current() holds these settings together: it takes them
 * from the desktop once, on first use, unless a LocaleOverride has put others in their place.
 * Locale::current() and preferredLanguages() both ask it, so an override changes them together.
 */
#include "platform/foundation/Locale.h"

#include "platform/foundation/Icu.h"
#include "platform/foundation/Surroundings.h"

#include <unicode/timezone.h>
#include <unicode/uloc.h>

using namespace Qt::StringLiterals;

namespace {

QString firstOf(std::initializer_list<const char*> variables) {
    for (const char* variable : variables) {
        // A variable that is set but empty counts as not set, and the next one is tried.
        if (const QString value = qEnvironmentVariable(variable); !value.isEmpty()) return value;
    }
    return u"C"_s;
}

QString languageTag(const Locale& locale) {
    return QString(locale.identifier()).replace(u'_', u'-');
}

// The desktop keeps the language apart from the country whose dates and numbers a person is used to.
Locale localeOfDesktop() {
    const Locale language(firstOf({"LC_ALL", "LC_MESSAGES", "LANG"}));
    const Locale country(firstOf({"LC_ALL", "LC_TIME", "LANG"}));
    // With LC_MESSAGES=en_US.UTF-8 and LC_TIME=de_DE.UTF-8 the result is `en_DE`: English words,
    // German dates.
    if (!country.regionCode() || country.regionCode() == language.regionCode()) return language;
    return Locale(language.languageCodeOrDefault() + u'_' + *country.regionCode());
}

QStringList languagesOfDesktop() {
    const Locale language(firstOf({"LC_ALL", "LC_MESSAGES", "LANG"}));
    QStringList languages;
    // LANGUAGE is a list in order of preference: `de:en_US` gives `de` and `en-US`.
    for (const QString& wanted : qEnvironmentVariable("LANGUAGE").split(u':', Qt::SkipEmptyParts)) {
        languages.append(languageTag(Locale(wanted)));
    }
    if (languages.isEmpty()) languages.append(languageTag(language));
    return languages;
}

TimeZone timeZoneOfDesktop() {
    const std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::detectHostTimeZone());
    icu::UnicodeString name;
    if (zone) zone->getID(name);
    return TimeZone(fromICU(name));
}

// Atomic, since other threads may ask while an override begins or ends. Whoever holds the old
// pointer keeps those settings alive.
std::atomic<std::shared_ptr<const Surroundings>> replaced;

// One field of an identifier, by the ICU function that reads it.
std::optional<QString> part(const QString& identifier, int (*read)(const char*, char*, int, UErrorCode*)) {
    char text[ULOC_FULLNAME_CAPACITY];
    UErrorCode error = U_ZERO_ERROR;
    const int length = read(identifier.toLatin1().constData(), text, sizeof text, &error);
    // An empty field counts as missing, so `de` has no region.
    if (U_FAILURE(error) || length == 0) return std::nullopt;
    return QString::fromLatin1(text, length);
}

} // namespace

std::shared_ptr<const Surroundings> Surroundings::current() {
    if (auto other = replaced.load()) return other;
    static const auto desktop = std::make_shared<const Surroundings>(
        Surroundings{localeOfDesktop(), languagesOfDesktop(), timeZoneOfDesktop()});
    return desktop;
}

Locale::Locale(const QString& identifier) {
    // Cuts off the encoding and the modifier: `de_DE.UTF-8@euro` and `de_DE@euro` both leave
    // `de_DE`.
    const QString plain = identifier.section(u'.', 0, 0).section(u'@', 0, 0);
    const bool isOfNobody = plain == QLatin1String("C") || plain == QLatin1String("POSIX");
    // uloc_getName brings `pt-BR` and `pt_BR` to the same form, on which operator== relies. What
    // ICU cannot read leaves an empty name.
    name = isOfNobody ? u"en"_s : part(plain, uloc_getName).value_or(QString());
}

Locale Locale::current() {
    return Surroundings::current()->locale;
}

std::optional<QString> Locale::languageCode() const {
    return part(name, uloc_getLanguage);
}
std::optional<QString> Locale::regionCode() const {
    return part(name, uloc_getCountry);
}

std::optional<QString> Locale::localizedName(const QString& identifier) const {
    char16_t text[256];
    UErrorCode error = U_ZERO_ERROR;
    const int length = uloc_getDisplayName(identifier.toLatin1().constData(), name.toLatin1().constData(), text,
                                           std::size(text), &error);
    // The warning is no failure for U_FAILURE, so it needs a check of its own: with it ICU returns
    // a stand-by text, not a word of this language.
    if (U_FAILURE(error) || error == U_USING_DEFAULT_WARNING || length == 0) return std::nullopt;
    return QString(reinterpret_cast<const QChar*>(text), length);
}

QStringList preferredLanguages() {
    return Surroundings::current()->preferredLanguages;
}

bool isRussianLanguage() {
    const QStringList languages = preferredLanguages();
    return !languages.isEmpty() && languages.front().toLower().contains(QLatin1String("ru"));
}

LocaleOverride::LocaleOverride(const QString& identifier, const QString& timeZone, const QStringList& languages)
    : before(replaced.load()) {
    const Locale locale(identifier);
    replaced = std::make_shared<const Surroundings>(
        Surroundings{locale, languages.isEmpty() ? QStringList{languageTag(locale)} : languages, TimeZone(timeZone)});
}

LocaleOverride::~LocaleOverride() {
    // Brings back what was there at the beginning, which may be an outer override.
    replaced = before;
}
