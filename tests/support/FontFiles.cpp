/*
 * Joins fonts into one TrueType collection: a header, the offset of each font, then the fonts with
 * their table offsets shifted.
 */
#include "tests/support/FontFiles.h"

#include <QtEndian>

namespace {

quint32 number(const QByteArray& bytes, qsizetype at) {
    return qFromBigEndian<quint32>(bytes.constData() + at);
}

} // namespace

// A list of places, then the fonts with their tables counted from the start of the file.
QByteArray collection(const std::vector<QByteArray>& fonts) {
    QByteArray file("ttcf\0\1\0\0", 8);
    const auto append = [&](quint32 value) {
        const quint32 big = qToBigEndian(value);
        file.append(reinterpret_cast<const char*>(&big), 4);
    };
    append(quint32(fonts.size()));
    // With two fonts, the first begins at 12 + 8 = 20.
    quint32 start = quint32(12 + 4 * fonts.size());
    for (const QByteArray& font : fonts) {
        append(start);
        start += quint32(font.size());
    }
    // Each font is copied, because its offsets are changed in place.
    for (QByteArray font : fonts) {
        const quint32 base = quint32(file.size());
        for (int i = 0, count = qFromBigEndian<quint16>(font.constData() + 4); i < count; ++i) {
            // Records take 16 bytes from byte 12 on, so record 1 has its offset at 36.
            const qsizetype place = 12 + 16 * i + 8;
            qToBigEndian(number(font, place) + base, font.data() + place);
        }
        file.append(font);
    }
    return file;
}
