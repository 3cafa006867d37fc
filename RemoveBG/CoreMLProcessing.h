#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <QString>

class CVPixelBuffer;
class MLMultiArray;
class QImage;
class UIImage;

// Between pictures and the numbers of the background-removal model. Masks are grey: 255 is the subject. Target sizes
// are cut to whole pixels; a size without area gives nothing.
class CoreMLProcessing {
public:
    // Fills the array, [1, 3, size, size], with the picture in a file: red, green and blue, normalised. Throws when the
    // file is no picture or the array is too small.
    static void preprocessing(MLMultiArray& array, int size, const QString& path);

    // From the model's answer, of which the first size × size numbers count. What is not above the threshold is ground.
    static Ref<UIImage> postprocessing(const MLMultiArray& output, float threshold, int size, CGSize target);
    // From a picture that is clear where the ground was.
    static Ref<UIImage> postprocessingMask4(const CVPixelBuffer& picture, CGSize target);
    // From one byte a pixel. It becomes all or nothing first.
    static Ref<UIImage> postprocessingMask(const CVPixelBuffer& mask, CGSize target);

private:
    static Ref<UIImage> resized(const QImage& mask, CGSize target);
};
