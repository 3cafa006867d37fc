#pragma once

#include "Vantile/document/PageComposition.h"
#include "platform/graphics/Geometry.h"

class AVMutableVideoComposition;
class EditorModel;
class QUrl;

// The clips of a page in a picture of that size, without what lies over them.
struct PageFilm {
    PageFilm(const EditorModel& page, CGSize size);
    // A clip that stands still, for a page that has none. The size of its pictures doesn't matter.
    PageFilm(const QUrl& still, CGSize size);

    PageComposition clips;
    Ref<AVMutableVideoComposition> pictures;
};

// Large films have no more than 30 pictures a second. Without a rate they have these, too.
CMTime frameDuration(CGSize size, double frameRate);
