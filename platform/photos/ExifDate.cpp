#include "platform/photos/ExifDate.h"

#include <QDateTime>
#include <QtEndian>

namespace {

constexpr char mark[] = "Exif\0\0";
constexpr quint16 pictureTaken = 0x9003, fileChanged = 0x0132, moreTags = 0x8769;

// A list of numbered entries, some of which lead to further ones. Whatever lies outside of the file is 0.
class Tags {
public:
    explicit Tags(const QByteArray& bytes)
        : bytes(bytes)
        , isLittle(bytes.startsWith("II")) {}

    quint32 begin() const { return number<quint32>(4); }

    // The place of what an entry holds; 0 when there is none.
    quint32 find(quint32 list, quint16 tag) const {
        const int count = number<quint16>(list);
        for (int i = 0; list > 0 && i < count; ++i) {
            const qint64 entry = qint64(list) + 2 + 12 * i;
            if (number<quint16>(entry) == tag) return number<quint32>(entry + 8);
        }
        return 0;
    }

    QByteArray text(quint32 place, int length) const { return place > 0 ? bytes.mid(place, length) : QByteArray(); }

private:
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

std::optional<Date> exifDate(const QByteArray& file) {
    const qsizetype start = file.indexOf(QByteArray::fromRawData(mark, 6));
    if (start < 0) return std::nullopt;
    const QByteArray bytes = file.mid(start + 6);
    const Tags tags(bytes);
    quint32 place = tags.find(tags.find(tags.begin(), moreTags), pictureTaken);
    if (place == 0) place = tags.find(tags.begin(), fileChanged);
    const auto date = QDateTime::fromString(QString::fromLatin1(tags.text(place, 19)), "yyyy:MM:dd HH:mm:ss");
    if (!date.isValid()) return std::nullopt;
    return Date::since1970(double(date.toMSecsSinceEpoch()) / 1000);
}
