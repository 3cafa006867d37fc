/*
 * Finds the Exif block in a photo and reads a few of its tags. Both functions hand the bytes
 * behind the mark to Tags, which follows offsets from list to list, counted from the start of
 * those bytes. A lookup that fails gives 0, an empty text or no angle, so damage leads to missing
 * details and not to an error.
 */
#include "platform/graphics/CameraDetails.h"

#include <QtEndian>

using namespace Qt::StringLiterals;

namespace {

constexpr char mark[] = "Exif\0\0";
// The first two tags hold the place of a further list, the third holds a plain number.
constexpr quint16 moreTags = 0x8769, placeTags = 0x8825, turnTag = 0x0112;
constexpr quint16 latitude = 2, longitude = 4;
constexpr int longestText = 200;

// Lists of numbered entries, some of which lead to further ones. Whatever lies outside of the file is 0.
class Tags {
public:
    // Only a reference is kept, so the bytes must outlive the Tags.
    explicit Tags(const QByteArray& bytes)
        : bytes(bytes)
        , isLittle(bytes.startsWith("II")) {}

    quint32 begin() const { return number<quint32>(4); }
    // Where another list begins.
    quint32 list(quint32 within, quint16 tag) const {
        const qint64 entry = find(within, tag);
        return entry > 0 ? number<quint32>(entry + 8) : 0;
    }

    QString text(quint32 list, quint16 tag) const {
        const qint64 entry = find(list, tag);
        if (entry == 0) return {};
        const quint32 length = number<quint32>(entry + 4);
        // Up to four bytes stand in the entry itself; of a longer text it holds only the place.
        const qint64 place = length > 4 ? number<quint32>(entry + 8) : entry + 8;
        const QByteArray letters = bytes.mid(place, std::min<qint64>(length, longestText));
        return QString::fromUtf8(letters.left(letters.indexOf('\0'))).trimmed();
    }
    int small(quint32 list, quint16 tag) const {
        const qint64 entry = find(list, tag);
        // A 16-bit value fills the first two bytes of the field in either byte order.
        return entry > 0 ? number<quint16>(entry + 8) : 0;
    }
    // Degrees, minutes and seconds, each as a fraction. The tag before says on which side of zero.
    std::optional<double> angle(quint32 list, quint16 tag) const {
        const qint64 entry = find(list, tag);
        const qint64 place = entry > 0 ? number<quint32>(entry + 8) : 0;
        if (place == 0) return std::nullopt;
        double sum = 0, part = 1;
        for (int i = 0; i < 3; ++i, part *= 60) {
            const quint32 below = number<quint32>(place + 8 * i + 4);
            if (below == 0) return std::nullopt;
            // Each fraction takes eight bytes, the upper number first. 48/1, 30/1 and 36/1 give 48
            // + 30/60 + 36/3600 = 48.51.
            sum += number<quint32>(place + 8 * i) / double(below) / part;
        }
        const QString side = text(list, quint16(tag - 1));
        return side == QLatin1String("S") || side == QLatin1String("W") ? -sum : sum;
    }

private:
    qint64 find(quint32 list, quint16 tag) const {
        const int count = number<quint16>(list);
        // A list at 0 is one that was not found. Without this check the head of the block would be
        // read as entries.
        for (int i = 0; list > 0 && i < count; ++i) {
            // Two bytes of count, then twelve for each entry: in a list at 8 the third entry
            // stands at 8 + 2 + 24 = 34.
            const qint64 entry = qint64(list) + 2 + 12 * i;
            if (number<quint16>(entry) == tag) return entry;
        }
        return 0;
    }

    template <class T>
    T number(qint64 place) const {
        if (place < 0 || place + qint64(sizeof(T)) > bytes.size()) return 0;
        const char* const source = bytes.constData() + place;
        return isLittle ? qFromLittleEndian<T>(source) : qFromBigEndian<T>(source);
    }

    const QByteArray& bytes;
    const bool isLittle;
};

} // namespace

std::map<QString, Value> cameraDetails(const QByteArray& file) {
    // The length is given because the mark contains zeros, at which a C string would end.
    const qsizetype start = file.indexOf(QByteArray::fromRawData(mark, 6));
    if (start < 0) return {};
    const QByteArray bytes = file.mid(start + 6);
    const Tags tags(bytes);
    const quint32 first = tags.begin(), more = tags.list(first, moreTags), place = tags.list(first, placeTags);
    std::map<QString, Value> details;
    const struct {
        const char* name;
        quint32 list;
        quint16 tag;
    } texts[] = {{"DateTimeOriginal", more, 0x9003},
                 {"DateTime", first, 0x0132},
                 {"Make", first, 0x010F},
                 {"Model", first, 0x0110}};
    for (const auto& [name, list, tag] : texts) {
        if (const QString text = tags.text(list, tag); !text.isEmpty()) details[QLatin1String(name)] = text;
    }
    // 0 means that the tag is missing, so it is not stored.
    if (const int turn = tags.small(first, turnTag)) details[u"Orientation"_s] = turn;
    if (const auto angle = tags.angle(place, latitude)) details[u"Latitude"_s] = *angle;
    if (const auto angle = tags.angle(place, longitude)) details[u"Longitude"_s] = *angle;
    return details;
}

UIImageOrientation orientationIn(const QByteArray& details) {
    // Some write the mark of a JPEG here, too.
    const QByteArray bytes = details.startsWith("Exif") ? details.mid(6) : details;
    const Tags tags(bytes);
    return orientationFromExif(tags.small(tags.begin(), turnTag));
}
