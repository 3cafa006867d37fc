#pragma once

#include "platform/graphics/Pixel.h"

#include <QImage>
#include <QRect>
#include <QSize>

#include <cstdint>
#include <vector>

// A picture that is made smaller and stays sharp. Every pixel is made of those around its place: what is near counts
// most, and what lies beside that a little less than nothing, so that edges stay edges.
class ShrunkRows {
public:
    // Where the middles of the result's pixels fall along one side of the picture: that of the first, counted from the
    // picture's edge, and the way from one to the next, which is half a pixel to 2 pixels long in either direction.
    struct Way {
        double start, step;
        // The pixels that may be looked at. Beyond them their colours go on.
        int first, last;
    };
    // Four bytes a pixel.
    ShrunkRows(const QImage& picture, const Way& across, const Way& down);
    void read(int y, int begin, int end, Pixel* row) const;

    // Which pixels make up one of the result, and how much each counts.
    struct Taps {
        explicit Taps(const Way& way);

        struct Place {
            int first;
            // In parts of 2^15, and once for each channel.
            const std::int16_t* weights;
        };
        Place at(int pixel) const;

        std::int64_t start, step;
        int first, last, count;
        std::vector<std::int16_t> weights;
    };

private:
    QImage picture;
    Taps across, down;
};

// A place in a picture, counted from the middle of its first pixel in parts of 2^32.
struct PicturePlace {
    static constexpr int fraction = 32;
    std::int64_t x, y;
};

// The colours at places that lie anywhere, as sharp. No pixel beyond `part` is looked at.
void readSharp(const QImage& picture, const QRect& part, const std::vector<PicturePlace>& places, Pixel* colors);

// The same picture with fewer pixels. Data of one byte a pixel are averaged.
QImage shrunk(const QImage& image, QSize size);
