#pragma once

#include "platform/graphics/Geometry.h"

#include <cstdint>

class QPainter;

// What a layer shows beside pictures and colours: letters, lines. It never changes and is painted on any thread, at the
// density that is needed at the moment.
class LayerDrawing {
public:
    LayerDrawing();
    LayerDrawing(const LayerDrawing&) = delete;
    LayerDrawing& operator=(const LayerDrawing&) = delete;
    virtual ~LayerDrawing() = default;

    // Holds all that is painted, in the points of the layer.
    virtual CGRect bounds() const = 0;
    virtual void paint(QPainter& painter) const = 0;

    // No two drawings share it.
    std::uint64_t identity() const { return number; }

private:
    const std::uint64_t number;
};
