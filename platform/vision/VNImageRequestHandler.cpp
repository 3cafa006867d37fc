/*
 * Turns the photo upright once, when constructed, and hands that one picture to the requests in
 * their order. If one throws, those after it don't run.
 */
#include "platform/vision/VNImageRequestHandler.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

VNImageRequestHandler::VNImageRequestHandler(const Ref<CGImage>& image, int orientation)
    : upright(::upright(make<UIImage>(image, 1, orientationFromExif(orientation)))->cgImage()) {}

void VNImageRequestHandler::perform(const std::vector<Ref<VNRequest>>& requests) const {
    for (const auto& request : requests)
        request->perform(upright);
}
