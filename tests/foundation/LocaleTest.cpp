/*
 * Checks how locale identifiers are taken apart, how languages are named, and what is derived from
 * the user's settings. The first tests pass identifiers directly or set them through
 * `LocaleOverride`. The last one starts child processes with a prepared environment and compares
 * the line they print.
 */
#include "platform/foundation/Locale.h"

#include "platform/foundation/TimeZone.h"

#include <cstdlib>
#include <map>

namespace {

TEST(Locale, ReadsLanguageAndRegionFromEveryForm) {
    struct {
        const char* identifier;
        const char* language;
        std::optional<QString> region;
    } const cases[] = {
        {"pt_BR", "pt", "BR"},      {"de-AT", "de", "AT"}, {"ru_RU.UTF-8", "ru", "RU"}, {"sr_Latn_RS@euro", "sr", "RS"},
        {"fr", "fr", std::nullopt}, {"C.UTF-8", "en", {}}, {"", "en", std::nullopt},
    };
    for (const auto& [identifier, language, region] : cases) {
        const Locale locale(identifier);
        EXPECT_EQ(locale.languageCodeOrDefault(), language) << identifier;
        EXPECT_EQ(locale.regionCode(), region) << identifier;
    }
    // `languageCodeOrDefault` hides a missing language behind `en`; `languageCode` must still show
    // that there was none.
    EXPECT_EQ(Locale("").languageCode(), std::nullopt);
}

TEST(Locale, NamesOtherLocales) {
    EXPECT_EQ(Locale("en_US").localizedName("de_AT"), "German (Austria)");
    EXPECT_EQ(Locale("ru").localizedName("de"), "немецкий");
    EXPECT_EQ(Locale("en").localizedName("xq"), std::nullopt);
}

TEST(Locale, IsRussianForWhoeverPutsRussiaFirst) {
    for (const auto& [languages, isRussian] :
         std::map<QStringList, bool>{{{"ru-RU", "en"}, true}, {{"en-RU"}, true}, {{"en-US", "ru"}, false}}) {
        // The override lasts for one round. The region of the first language decides: `en-RU`
        // counts as Russian, but `ru` in second place after `en-US` does not.
        const LocaleOverride person("en_US", "UTC", languages);
        EXPECT_EQ(isRussianLanguage(), isRussian) << languages.front().toStdString();
    }
}

// Each case starts the program anew, since the environment is read once.
TEST(Locale, FollowsTheEnvironmentAndManagesWithoutOne) {
    // `found` is a regular expression that may match any part of the output. In the last case the
    // language comes from `LANG`, the region from `LC_TIME` and the preferred languages from
    // `LANGUAGE`, which gives `en_DE of en,ru`; the unknown time zone falls back to UTC.
    struct {
        std::map<const char*, const char*> environment;
        const char* found;
    } const cases[] = {
        {{}, "en of en in "},
        {{{"LANG", "C.UTF-8"}, {"TZ", "UTC"}}, "en of en in .*UTC"},
        {{{"LANG", "ru_RU.UTF-8"}, {"TZ", "Europe/Moscow"}}, "ru_RU of ru-RU in Europe/Moscow"},
        {{{"LANG", "en_US.UTF-8"}, {"LC_TIME", "de_DE.UTF-8"}, {"LANGUAGE", "en:ru"}, {"TZ", "Nowhere/At all"}},
         "en_DE of en,ru in .*UTC"},
    };
    for (const auto& [environment, found] : cases) {
        EXPECT_EXIT(
            {
                clearenv();
                for (const auto& [name, value] : environment)
                    setenv(name, value, 1);
                std::fprintf(stderr, "%s of %s in %s\n", qPrintable(Locale::current().identifier()),
                             qPrintable(preferredLanguages().join(u',')), qPrintable(TimeZone::current().identifier()));
                std::exit(0);
            },
            testing::ExitedWithCode(0), found);
    }
}

} // namespace
