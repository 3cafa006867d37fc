#include "PhotoEditorKit/model/CropTransformation.h"

#include "platform/foundation/Coder.h"

CropTransformation::CropTransformation(CGSize cropSize, CGSize imageSize)
    : offset{(imageSize.width - cropSize.width) / 2, (imageSize.height - cropSize.height) / 2}
    , manualZoomed(true)
    , intialMaskFrame({}, imageSize)
    , maskFrame(offset, cropSize)
    , scrollBounds(maskFrame) {}

void CropTransformation::fields(Coder& c) {
    c.required("offset", offset);
    c.required("rotation", rotation);
    c.required("scale", scale);
    c.required("manualZoomed", manualZoomed);
    c.required("intialMaskFrame", intialMaskFrame);
    c.required("maskFrame", maskFrame);
    c.required("scrollBounds", scrollBounds);
    c.lenient("horizontallyFlipped", horizontallyFlipped, false);
    c.lenient("verticallyFlipped", verticallyFlipped, false);
}
