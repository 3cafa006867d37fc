#pragma once

#include <QByteArrayView>

// The kinds of image files that the codec tells apart. The numbers are stored.
enum class ZqImageType { unknown, jpeg, jpeg2000, tiff, bmp, ico, icns, gif, png, webp };

// By its first 16 bytes.
ZqImageType ZqDetectImageType(QByteArrayView data);
