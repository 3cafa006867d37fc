#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"
#include "platform/graphics/Geometry.h"

class CALayer;
class EditorModel;
class UIView;

// A page apart from the canvas, where it looks the same.
struct PageExport {
    // Stills show the page at its beginning, without subtitles, and with everything that arrives in a movement. The
    // same in motion goes on where letters and stickers move by themselves.
    enum class Purpose { still, motion, film };

    Ref<UIView> view;
    // Where the film comes in: behind the elements, or behind the whole page in motion.
    Ref<CALayer> film;
    // In seconds, how long the longest movement takes that begins anew again and again.
    double longestRound = 0;
};

// As large as that, with one pixel a point. The elements are made one by one, so that the screen goes on meanwhile.
Task<PageExport> exportView(Ref<EditorModel> page, CGSize size, PageExport::Purpose purpose);
