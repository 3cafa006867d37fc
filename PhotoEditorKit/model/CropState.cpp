#include "PhotoEditorKit/model/CropState.h"

#include "platform/foundation/Coder.h"

void CropState::fields(Coder& c) {
    c.required("rotate90Count", rotate90Count);
    c.required("flipH", flipH);
    c.required("flipV", flipV);
    c.required("straightenDegrees", straightenDegrees);
    c.required("perspectiveV", perspectiveV);
    c.required("perspectiveH", perspectiveH);
    c.optional("aspectRatio", aspectRatio);
    c.required("cropBox", cropBox);
    c.required("zoomScale", zoomScale);
    c.required("contentOffset", contentOffset);
    c.optional("room", room);
    c.optional("eyeRoom", eyeRoom);
}
