#pragma once

#include "platform/foundation/Object.h"

class QByteArray;
class QString;
class UIImage;

// Photos have ten times the pixels that a canvas shows. Elements keep what is needed of them, with the size of the
// whole, by which masks, crops and shadows are measured; exports read the file again where they need more.

// In pixels, on the longer side.
constexpr int canvasPictureSide = 2048;

// The picture in a file. It may move; then it is whole. Nothing when it cannot be read.
Ref<UIImage> canvasPicture(const QByteArray& file, int longestSide = canvasPictureSide);
Ref<UIImage> canvasPictureOfFile(const QString& path, int longestSide = canvasPictureSide);
// Of one that is there.
Ref<UIImage> canvasPicture(const Ref<UIImage>& whole, int longestSide = canvasPictureSide);
