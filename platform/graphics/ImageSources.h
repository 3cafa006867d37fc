#pragma once

#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"

#include <memory>

// One maker for each family of formats. They give nothing when the file cannot be opened.
Ref<CGImageSource> openGif(const QByteArray& data);
Ref<CGImageSource> openHeic(const QByteArray& data);
Ref<CGImageSource> openTiff(const QByteArray& data);
Ref<CGImageSource> openWebp(const QByteArray& data);
// JPEG, PNG, BMP and ICO
Ref<CGImageSource> openWithQt(const QByteArray& data, CGImageSource::Type type);

// Painted pixels out of stored ones. Without a readable profile the colours are taken for sRGB.
QImage toSRGB(QImage image, const QByteArray& iccProfile = {});
