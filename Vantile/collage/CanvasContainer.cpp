#include "Vantile/collage/CanvasContainer.h"

#include "PellamFoundation/Rects.h"

CanvasContainer::CanvasContainer(const Ref<CollageCanvasView>& canvas, double aspectRatio)
    : canvas(canvas)
    , aspectRatio(aspectRatio) {
    addSubview(canvas);
}

void CanvasContainer::layoutSubviews() {
    canvas->setFrame(aspectFitRect(bounds(), aspectRatio));
}
