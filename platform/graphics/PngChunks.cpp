/*
 * Splits the bytes of a PNG into its chunks and appends new ones, each framed by a big-endian
 * length, a type and a checksum, which is written but not verified on reading.
 */
#include "platform/graphics/PngChunks.h"

#include <QtEndian>

#include <zlib.h>

namespace {

// Length, type and checksum.
constexpr qsizetype frameSize = 12;

} // namespace

std::vector<PngChunk> pngChunks(QByteArrayView file) {
    if (!file.startsWith(pngSignature)) return {};
    std::vector<PngChunk> chunks;
    for (qsizetype at = qsizetype(sizeof pngSignature) - 1; file.size() - at >= frameSize;) {
        // In 64 bits a length above 2^31 stays positive and cannot slip past the check below.
        const qint64 length = qFromBigEndian<quint32>(file.data() + at);
        if (length > file.size() - at - frameSize) return {};
        chunks.push_back({file.sliced(at + 4, 4), file.sliced(at + 8, length)});
        if (chunks.back().type == "IEND") break;
        at += length + frameSize;
    }
    return chunks;
}

void appendPngChunk(QByteArray& file, QByteArrayView type, QByteArrayView data) {
    const auto appendNumber = [&](quint32 number) {
        char bytes[4];
        qToBigEndian(number, bytes);
        file.append(bytes, 4);
    };
    appendNumber(quint32(data.size()));
    const qsizetype start = file.size();
    file.append(type).append(data);
    // The checksum covers type and data, not the length.
    appendNumber(quint32(crc32_z(0, reinterpret_cast<const Bytef*>(file.constData()) + start, file.size() - start)));
}
