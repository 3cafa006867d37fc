#pragma once

class QImage;
struct AVFrame;

// Films store brightness and colour apart, the colour at half the size. Matrix and range are those of the frame.
namespace VideoPixels {

// The frame at the size of the image, which is opaque afterwards.
void read(const AVFrame& frame, QImage& image);

// ITU-R BT.709 in planes. Frame and image have the same, even size; what is clear becomes black.
void write(const QImage& image, AVFrame& frame);

} // namespace VideoPixels
