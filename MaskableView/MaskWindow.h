#pragma once

#include <QImage>

// A part of a mask as a picture for the screen: white, and as clear as the mask is dark.
class MaskWindow {
public:
    MaskWindow() = default;
    // One pixel of the picture stands for `step` pixels of the mask across and down, at least one.
    MaskWindow(const QImage& mask, const QRect& part, double step);

    const QImage& picture() const { return pixels; }
    // What the picture shows, in pixels of the mask.
    QRectF place() const;

    // The mask has changed there.
    void update(const QImage& mask, const QRect& changed);

private:
    int begin(int pixel) const { return int(pixel * step); }

    QRect part;
    double step = 1;
    QImage pixels;
};
