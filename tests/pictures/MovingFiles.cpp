/*
 * Builds small animated files in memory, APNG or WebP, from rectangles of one colour. For APNG
 * each rectangle is saved as a still PNG, whose chunks are then taken apart and wrapped again as
 * parts of an animation, with optional faults in its counts and numbering. For WebP, libwebp
 * encodes each rectangle and its mux puts them together.
 */
#include "tests/pictures/MovingFiles.h"

#include "platform/graphics/PngChunks.h"

#include <QBuffer>
#include <QImage>
#include <QtEndian>

#include <webp/encode.h>
#include <webp/mux.h>

namespace {

QImage filled(QSize size, const QColor& color) {
    QImage image(size, QImage::Format_ARGB32);
    image.fill(color);
    return image;
}

template <class... Numbers>
QByteArray bytes(Numbers... numbers) {
    QByteArray result;
    const auto append = [&](auto number) {
        // PNG stores its numbers with the highest byte first. The type of each argument sets its
        // width in the file, which is why callers cast: an int takes four bytes, a quint16 two, a
        // quint8 one.
        const auto swapped = qToBigEndian(number);
        result.append(reinterpret_cast<const char*>(&swapped), sizeof swapped);
    };
    (append(numbers), ...);
    return result;
}

} // namespace

QByteArray apngFile(QSize canvas, const std::vector<ColorFrame>& frames, const ApngFaults& faults) {
    const auto still = [](const QImage& image) {
        QByteArray file;
        QBuffer buffer(&file);
        image.save(&buffer, "png");
        return file;
    };
    QByteArray file(pngSignature);
    int sequence = 0;
    const auto appendFrame = [&](const ColorFrame& frame, const char* type) {
        appendPngChunk(file, "fcTL",
                       bytes(sequence, frame.area.width(), frame.area.height(), frame.area.x(), frame.area.y(),
                             quint16(frame.hundredths), quint16(100), quint8(frame.dispose), quint8(frame.blend)));
        // Control and fdAT chunks count in one common sequence. With a step of 1, a first frame in
        // IDAT takes 0, and the second takes 1 for its fcTL and 2 for its first fdAT.
        sequence += faults.sequenceStep;
        const QByteArray pixels = still(filled(frame.area.size(), frame.color));
        for (const PngChunk& chunk : pngChunks(pixels)) {
            if (chunk.type != "IDAT") continue;
            const bool isNumbered = type == QByteArray("fdAT");
            appendPngChunk(file, type, (isNumbered ? bytes(sequence) : QByteArray()) + chunk.data.toByteArray());
            if (isNumbered) sequence += faults.sequenceStep;
        }
    };
    const QByteArray base = still(filled(canvas, Qt::gray));
    for (const PngChunk& chunk : pngChunks(base)) {
        if (chunk.type == "IDAT") {
            // A negative promise stands for the true count, so 0 can be promised as well.
            const int count = faults.promisedFrames >= 0 ? faults.promisedFrames : int(frames.size());
            appendPngChunk(file, "acTL", bytes(count, 3));
            // A picture without an fcTL before it belongs to no frame, so here the first frame
            // must move to fdAT, too.
            if (faults.hasExtraPicture) appendPngChunk(file, "IDAT", chunk.data);
            for (std::size_t i = 0; i < frames.size(); ++i)
                appendFrame(frames[i], i == 0 && !faults.hasExtraPicture ? "IDAT" : "fdAT");
        } else {
            appendPngChunk(file, chunk.type, chunk.data);
        }
    }
    return file;
}

QByteArray webpFile(QSize canvas, const std::vector<ColorFrame>& frames) {
    WebPMux* mux = WebPMuxNew();
    for (const ColorFrame& frame : frames) {
        const QImage image = filled(frame.area.size(), frame.color);
        std::uint8_t* pixels = nullptr;
        const std::size_t size = WebPEncodeLosslessBGRA(image.constBits(), image.width(), image.height(),
                                                        int(image.bytesPerLine()), &pixels);
        WebPMuxFrameInfo info{};
        info.bitstream = {pixels, size};
        info.x_offset = frame.area.x();
        info.y_offset = frame.area.y();
        info.duration = frame.hundredths * 10;
        info.id = WEBP_CHUNK_ANMF;
        info.dispose_method =
            frame.dispose == ZqFrameDispose::background ? WEBP_MUX_DISPOSE_BACKGROUND : WEBP_MUX_DISPOSE_NONE;
        info.blend_method = frame.blend == ZqFrameBlend::over ? WEBP_MUX_BLEND : WEBP_MUX_NO_BLEND;
        // The 1 lets the mux keep a copy, so the pixels can be freed right after.
        WebPMuxPushFrame(mux, &info, 1);
        WebPFree(pixels);
    }
    const WebPMuxAnimParams parameters{0, 3};
    WebPMuxSetAnimationParams(mux, &parameters);
    WebPMuxSetCanvasSize(mux, canvas.width(), canvas.height());
    WebPData file{};
    WebPMuxAssemble(mux, &file);
    const QByteArray result(reinterpret_cast<const char*>(file.bytes), qsizetype(file.size));
    WebPDataClear(&file);
    WebPMuxDelete(mux);
    return result;
}
