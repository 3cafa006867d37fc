/*
 * Turns a two-letter region code into its flag by moving each letter to the regional indicator
 * symbols of Unicode, which fonts draw in pairs as one flag.
 */
#include "OrvaneKit/Regions.h"

#include "platform/foundation/Locale.h"

#include <algorithm>

QString emojiFlag(const std::optional<QString>& regionCode) {
    const QString code = (regionCode ? *regionCode : Locale::current().regionCode().value_or(QString())).toUpper();
    const bool isRegion = code.size() == 2 && std::all_of(code.begin(), code.end(), [](QChar letter) {
                              return letter >= u'A' && letter <= u'Z';
                          });
    if (!isRegion) return {};
    // The indicator for A, so that D (3 further) and E (4 further) become 0x1F1E9 and 0x1F1EA.
    constexpr char32_t firstLetter = 0x1F1E6;
    const char32_t flag[] = {firstLetter + code[0].unicode() - u'A', firstLetter + code[1].unicode() - u'A'};
    return QString::fromUcs4(flag, 2);
}
