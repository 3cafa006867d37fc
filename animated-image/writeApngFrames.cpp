#include "animated-image/writeFrames.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/PngChunks.h"

#include <QPainter>
#include <QtEndian>

#include <cmath>

namespace {

// The format stores delays as fractions of two numbers. The simplest ones that come close.
struct Delay {
    quint16 numerator = 1;
    quint16 denominator = 100;
};

Delay delayOf(double seconds) {
    constexpr double largest = 255;
    if (seconds >= largest) return {255, 1};
    if (seconds <= 1 / largest) return {1, 255};
    // The terms of the continued fraction, each of which makes it more exact.
    double numerator = 1, denominator = 0, formerNumerator = 0, formerDenominator = 1, value = seconds;
    for (int i = 0; i < 8; ++i) {
        const double term = std::floor(value);
        const double nextNumerator = term * numerator + formerNumerator,
                     nextDenominator = term * denominator + formerDenominator;
        if (nextNumerator > largest || nextDenominator > largest) break;
        formerNumerator = std::exchange(numerator, nextNumerator);
        formerDenominator = std::exchange(denominator, nextDenominator);
        if (value - term < 1 / (2 * largest)) break;
        value = 1 / (value - term);
    }
    if (numerator < 1 || denominator < 1) return {};
    return {quint16(numerator), quint16(denominator)};
}

class BigEndian {
public:
    template <class T>
    BigEndian& operator<<(T number) {
        char swapped[sizeof number];
        qToBigEndian(number, swapped);
        bytes.append(swapped, sizeof number);
        return *this;
    }

    QByteArray bytes;
};

QSize sizeOf(const std::vector<PngChunk>& chunks) {
    const char* header = chunks.front().data.data();
    return {qFromBigEndian<int>(header), qFromBigEndian<int>(header + 4)};
}

QByteArray enlarged(const QByteArray& file, QSize size) {
    QImage canvas(size, QImage::Format_ARGB32_Premultiplied);
    canvas.fill(Qt::transparent);
    QPainter(&canvas).drawImage(0, 0, QImage::fromData(file));
    return pngData(make<CGImage>(canvas));
}

} // namespace

QByteArray writeApngFrames(std::vector<StillFrame> frames, int loopCount) {
    QSize canvas;
    for (const StillFrame& frame : frames) {
        const auto chunks = pngChunks(frame.file);
        if (chunks.empty()) return {};
        canvas = canvas.expandedTo(sizeOf(chunks));
    }
    // The first frame is also what programs show that know no animations, so it covers all.
    if (sizeOf(pngChunks(frames[0].file)) != canvas) frames[0].file = enlarged(frames[0].file, canvas);

    QByteArray file(pngSignature);
    quint32 sequence = 0;
    const auto writeControl = [&](QSize size, double duration) {
        const Delay delay = delayOf(duration);
        constexpr quint8 clearAfterwards = 1, replaceBefore = 0;
        appendPngChunk(file, "fcTL",
                       (BigEndian() << sequence++ << size.width() << size.height() << 0 << 0 << delay.numerator
                                    << delay.denominator << clearAfterwards << replaceBefore)
                           .bytes);
    };
    const auto writeOthers = [&] {
        for (std::size_t i = 1; i < frames.size(); ++i) {
            const auto chunks = pngChunks(frames[i].file);
            writeControl(sizeOf(chunks), frames[i].duration);
            for (const PngChunk& chunk : chunks) {
                if (chunk.type == "IDAT")
                    appendPngChunk(file, "fdAT", (BigEndian() << sequence++).bytes + chunk.data.toByteArray());
            }
        }
    };
    QByteArrayView previous;
    for (const PngChunk& chunk : pngChunks(frames[0].file)) {
        if (chunk.type == "IDAT" && previous != "IDAT") {
            appendPngChunk(file, "acTL", (BigEndian() << quint32(frames.size()) << loopCount).bytes);
            writeControl(canvas, frames[0].duration);
        }
        if (chunk.type != "IDAT" && previous == "IDAT") writeOthers();
        appendPngChunk(file, chunk.type, chunk.data);
        previous = chunk.type;
    }
    return file;
}
