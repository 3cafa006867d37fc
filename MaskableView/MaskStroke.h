#pragma once

#include "platform/graphics/Geometry.h"

#include <QImage>

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

// A mask has one byte a pixel: 255 is kept, 0 is cut away.

enum class DrawingAction { erase, draw };

// Holds a brush back where it should not paint. The map may have another size than the mask.
struct StrokeGuide {
    QImage map;
    // How much of the brush counts where the map is black.
    double floor = 0;
    // Black and white change their roles.
    bool isInverted = false;
};

// A brush. Its radius is in the pixels of the mask.
struct MaskBrush {
    DrawingAction action = DrawingAction::erase;
    double radius = 10;
    double strength = 1;
    bool isHard = false;
    std::optional<StrokeGuide> guide;
};

// One stroke of a brush over a mask. It comes out the same however many steps it is made in.
class MaskStroke {
public:
    MaskStroke(const QImage& mask, MaskBrush brush);

    // Returns the pixels that may have changed.
    QRect add(const std::vector<CGPoint>& dabs);
    const QImage& mask() const { return painted; }

private:
    QRect around(CGPoint dab) const;
    void cover(CGPoint dab, const QRect& area);
    void paint(const QRect& area);

    struct Free {
        void operator()(void* memory) const { std::free(memory); }
    };

    const MaskBrush brush;
    const QImage before;
    QImage painted;
    // How much of the brush each pixel has got so far. Memory that no dab touches costs nothing.
    const std::unique_ptr<std::uint16_t[], Free> coverage;
};
