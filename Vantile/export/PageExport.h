#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"
#include "platform/graphics/Geometry.h"

class CALayer;
class EditorModel;
class UIView;

// A page apart from the canvas, where it looks the same.
struct PageExport {
    // Stills show the page at its beginning, without subtitles, and with everything that arrives in a movement.
    enum class Purpose { still, film };

    Ref<UIView> view;
    // Where the film behind the elements comes in, if the page has one.
    Ref<CALayer> film;
};

// As large as that, with one pixel a point. The elements are made one by one, so that the screen goes on meanwhile.
Task<PageExport> exportView(Ref<EditorModel> page, CGSize size, PageExport::Purpose purpose);
