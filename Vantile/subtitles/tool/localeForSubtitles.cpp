/*
 * Settles in which language the speech of films is taken to be. A stored choice wins; without one,
 * the recognizer's languages are searched for the current locale and then for one of the same
 * region. What is left depends on whether a subtitles service is set. The list behind this lives
 * in a static of its function and is built anew when the model file comes or goes.
 */
#include "Vantile/subtitles/tool/localeForSubtitles.h"

#include "Vantile/subtitles/tool/SubtitlesClient.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/speech/SFSpeechRecognizer.h"
#include "platform/speech/SentenceEngine.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr QLatin1String key{"localeForSubtitles"};

} // namespace

const std::vector<Locale>& allLocals() {
    static std::vector<Locale> locales;
    // More of them once the model for captions has come.
    static std::optional<bool> hadModel;
    const bool hasModel = FileManager::fileExists(SentenceEngine::modelFile());
    // On the first call hadModel is empty, which equals neither answer, so the list is built. A
    // later rebuild replaces the elements behind the reference that earlier callers got, so no
    // iterator may be kept across calls.
    if (std::exchange(hadModel, hasModel) == hasModel) return locales;
    locales = SFSpeechRecognizer::supportedLocales();
    std::erase_if(locales, [](const Locale& each) { return !Locale::current().localizedName(each.identifier()); });
    // The person's own first.
    std::ranges::sort(locales, {}, [own = Locale::current().languageCode()](const Locale& each) {
        // False sorts before true: the own language leads, and within both groups the identifier
        // decides.
        return std::pair(each.languageCode() != own, each.identifier());
    });
    return locales;
}

Locale localeForSubtitles() {
    if (const auto chosen = UserDefaults::standard().object(key).text()) return Locale(*chosen);
    const Locale own = Locale::current();
    const auto& locales = allLocals();
    const auto same = std::ranges::find(locales, own);
    if (same != locales.end()) return *same;
    // Two locales without a region would compare as equal, hence the check that there is one.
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
    return Locale::current().localizedName(locale.languageCodeOrDefault()).value_or(u" "_s);
}
