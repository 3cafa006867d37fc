/*
 * Stores a drawing as one block: a mark, then for each stroke its ink, the number of its points
 * and the points. Writer and reader must agree on order, types and precision. What the reader
 * doesn't accept is kept in `foreign` and written back unchanged.
 */
#include "platform/foundation/Coder.h"
#include "platform/graphics/PKDrawing.h"

#include <QDataStream>
#include <QIODevice>

namespace {

constexpr char versionMark[] = "drawing 1 ";

// Places in single precision: far finer than any hand, and half as long.
QByteArray written(const std::vector<PKStroke>& strokes) {
    QByteArray bytes = versionMark;
    // Appending keeps the mark that is already there.
    QDataStream stream(&bytes, QIODevice::Append);
    for (const PKStroke& stroke : strokes) {
        const UIColor& color = stroke.ink.color;
        // Set anew for each stroke, since the points of the last one left it at single precision.
        // A stroke takes 1 + 4 · 8 + 4 = 37 bytes, and each point 16 more.
        stream.setFloatingPointPrecision(QDataStream::DoublePrecision);
        stream << quint8(stroke.ink.type) << color.red() << color.green() << color.blue() << color.alpha();
        stream.setFloatingPointPrecision(QDataStream::SinglePrecision);
        stream << quint32(stroke.points.size());
        for (const PKStrokePoint& point : stroke.points)
            stream << point.location.x << point.location.y << point.width << point.opacity;
    }
    return bytes;
}

bool isSound(const PKStrokePoint& point) {
    return std::isfinite(point.location.x) && std::isfinite(point.location.y) && std::isfinite(point.width) &&
           std::isfinite(point.opacity);
}

// Nothing for bytes that were not written above.
std::optional<std::vector<PKStroke>> readStrokes(const QByteArray& bytes) {
    if (!bytes.startsWith(versionMark)) return std::nullopt;
    QDataStream stream(bytes);
    // Without the zero that ends the array, which isn't stored.
    stream.skipRawData(sizeof versionMark - 1);

    std::vector<PKStroke> strokes;
    // Nothing after the mark is a drawing without strokes, not a failure.
    while (!stream.atEnd()) {
        PKStroke& stroke = strokes.emplace_back();
        quint8 type = 0;
        double red = 0, green = 0, blue = 0, alpha = 0;
        quint32 count = 0;
        stream.setFloatingPointPrecision(QDataStream::DoublePrecision);
        stream >> type >> red >> green >> blue >> alpha >> count;
        stroke.ink = {static_cast<PKInkType>(type), UIColor(red, green, blue, alpha)};
        if (type > quint8(PKInkType::pencil)) return std::nullopt;

        stream.setFloatingPointPrecision(QDataStream::SinglePrecision);
        // The count may be larger than the data, so no room is reserved for it and the loop ends
        // when the bytes do.
        for (; count > 0 && stream.status() == QDataStream::Ok; --count) {
            PKStrokePoint& point = stroke.points.emplace_back();
            stream >> point.location.x >> point.location.y >> point.width >> point.opacity;
            if (!isSound(point)) return std::nullopt;
        }
        // Also catches a stroke that breaks off before its points.
        if (stream.status() != QDataStream::Ok) return std::nullopt;
    }
    return strokes;
}

// Bytes are taken as they are, text is read as Base64.
QByteArray bytesOf(const Value& value) {
    if (const auto bytes = value.bytes()) return *bytes;
    const std::string_view text = value.utf8();
    return QByteArray::fromBase64(QByteArray(text.data(), qsizetype(text.size())));
}

} // namespace

void code(Coder& c, PKDrawing& drawing) {
    if (c.isWriting()) {
        // This comes first, as its strokes are empty and would be written in its place.
        if (!drawing.foreign.isNull()) return c.value(drawing.foreign);
        QByteArray bytes = written(drawing.strokes());
        return c.value(bytes);
    }
    // Clears both the strokes and `foreign`, so that only one of them is set afterwards.
    drawing = PKDrawing();
    if (auto strokes = readStrokes(bytesOf(c.source()))) {
        drawing = PKDrawing(std::move(*strokes));
    } else {
        drawing.foreign = c.source();
    }
}
