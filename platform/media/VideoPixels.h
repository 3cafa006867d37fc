#pragma once

#include <QPoint>
#include <QRect>
#include <QSize>

class QImage;
struct AVFrame;

// Films store brightness and colour apart, the colour at half the size. Matrix and range are those of the frame.
namespace VideoPixels {

// The frame at the size of the image, which is opaque afterwards.
void read(const AVFrame& frame, QImage& image);

// ITU-R BT.709 in planes. Frame and image have the same, even size; what is clear becomes black.
void write(const QImage& image, AVFrame& frame);

// Whether a part of the frame can be read by itself, into pixels of that size.
bool canReadParts(const AVFrame& frame, QSize size);
// Corners are even.
void readPart(const AVFrame& frame, QPoint corner, QImage& part);

// Whether `write` would store such a frame as it is: its planes can be handed on.
bool areAsWritten(const AVFrame& frame, QSize size);
// Sizes are even, too.
void writePart(const QImage& part, AVFrame& frame, QPoint corner);
// Between frames that are stored as `write` does it.
void copyPart(const AVFrame& from, AVFrame& to, const QRect& part);

} // namespace VideoPixels
