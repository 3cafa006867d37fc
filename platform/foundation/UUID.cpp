#include "platform/foundation/UUID.h"

#include "platform/foundation/Random.h"

#include <QString>

QString uuidString() {
    constexpr char16_t digits[] = u"0123456789ABCDEF";
    constexpr std::uint64_t versionMask = 0xF000;
    constexpr std::uint64_t variantMask = 0xC000'0000'0000'0000;
    const SystemRandomNumberGenerator random;
    const std::uint64_t halves[] = {(random() & ~versionMask) | 0x4000,
                                    (random() & ~variantMask) | 0x8000'0000'0000'0000};

    QString text(36, u'-');
    int place = 0;
    for (const std::uint64_t half : halves) {
        for (int shift = 60; shift >= 0; shift -= 4) {
            if (place == 8 || place == 13 || place == 18 || place == 23) ++place;
            text[place++] = digits[half >> shift & 0xF];
        }
    }
    return text;
}
