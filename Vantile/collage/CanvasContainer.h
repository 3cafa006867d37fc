#pragma once

#include "Vantile/collage/CollageCanvasView.h"

// Holds a canvas in its middle, as large as it fits at its shape.
class CanvasContainer final : public UIView {
public:
    // Width / height
    CanvasContainer(const Ref<CollageCanvasView>& canvas, double aspectRatio);

    const Ref<CollageCanvasView> canvas;
    const double aspectRatio;

    void layoutSubviews() override;
};
