#pragma once

#include <QByteArray>

#include <vector>

// The parts that a PNG file consists of.
struct PngChunk {
    // Four letters.
    QByteArrayView type;
    QByteArrayView data;
};

inline constexpr char pngSignature[] = "\x89PNG\r\n\x1A\n";

// Up to the end mark, as parts of `file`. Nothing when it is no PNG or a part is cut off.
std::vector<PngChunk> pngChunks(QByteArrayView file);

// With its length and checksum.
void appendPngChunk(QByteArray& file, QByteArrayView type, QByteArrayView data);
