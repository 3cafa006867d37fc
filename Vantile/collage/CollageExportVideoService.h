#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

class CollageCanvasView;
class CompositionGenerator;
struct CGSize;

namespace CollageExportVideoService {

// A collage with films in it as one film: as the canvas shows it, with all sounds together. It lasts as long as the
// longest film; the others rest on their last picture. Editing goes on undisturbed.
Task<Ref<CompositionGenerator>> makeFilm(CollageCanvasView& canvas, CGSize size, int framesPerSecond);

} // namespace CollageExportVideoService
