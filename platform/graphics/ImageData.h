#pragma once

#include "platform/foundation/Object.h"

#include <QByteArray>

class CGImage;
class UIImage;

// Pictures as files, upright. The result is empty when a picture is too large for the format.
enum class PngSize { small, largeButSoon };
QByteArray pngData(const Ref<CGImage>& image, PngSize size = PngSize::small);
QByteArray pngData(const Ref<UIImage>& image);

// Quality in 0…1. What is clear becomes white.
QByteArray jpegData(const Ref<CGImage>& image, double quality);
QByteArray jpegData(const Ref<UIImage>& image, double quality);

// Losslessly, with alpha.
QByteArray tiffData(const Ref<CGImage>& image);
// What is clear becomes white.
QByteArray bmpData(const Ref<CGImage>& image);
// At most 256 pixels wide and high.
QByteArray icoData(const Ref<CGImage>& image);
