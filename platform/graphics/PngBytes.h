#pragma once

#include <QByteArray>

class QImage;

// A PNG file of an opaque, gray or premultiplied picture, made on all cores. `level` is zlib's: 1 is the quickest.
QByteArray pngBytes(const QImage& image, int level);
