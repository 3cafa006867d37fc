#include "Vantile/subtitles/tool/localeForSubtitles.h"

#include "Vantile/subtitles/tool/SubtitlesClient.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/speech/SFSpeechRecognizer.h"

#include <algorithm>

namespace {

constexpr QLatin1String key{"localeForSubtitles"};

} // namespace

const std::vector<Locale>& allLocals() {
    static const std::vector<Locale> locales = [] {
        auto supported = SFSpeechRecognizer::supportedLocales();
        std::erase_if(supported,
                      [](const Locale& each) { return !Locale::current().localizedName(each.identifier()); });
        return supported;
    }();
    return locales;
}

Locale localeForSubtitles() {
    if (const auto chosen = UserDefaults::standard().object(key).text()) return Locale(*chosen);
    const Locale own = Locale::current();
    const auto& locales = allLocals();
    const auto same = std::ranges::find(locales, own);
    if (same != locales.end()) return *same;
    const auto near = std::ranges::find_if(
        locales, [&](const Locale& each) { return each.regionCode() && each.regionCode() == own.regionCode(); });
    if (near != locales.end()) return *near;
    // The service understands more languages than this computer.
    return locales.empty() || SubtitlesClient::isSet() ? own : locales.front();
}

void setLocaleForSubtitles(const Locale& locale) {
    UserDefaults::standard().set(locale.identifier(), key);
}

QString languageName(const Locale& locale) {
    return Locale::current().localizedName(locale.languageCodeOrDefault()).value_or(QStringLiteral(" "));
}
