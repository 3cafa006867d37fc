#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class AVMutableComposition;
class AVMutableVideoComposition;
class CollageCanvasView;

// A collage with films in it, ready to be exported: as the canvas shows it, without sound. It lasts as long as the
// longest film; the others rest on their last picture.
struct CollageFilm {
    CollageFilm(CollageCanvasView& canvas, CGSize size, int framesPerSecond);

    const Ref<AVMutableComposition> films;
    const Ref<AVMutableVideoComposition> pictures;
};
