/*
 * Sizes the viewer's image view: the screen itself, or for aspectFill the image scaled to cover
 * it, so 400 by 300 on 300 by 600 gives 800 by 600.
 */
#include "OrvaneKit/KbImageInfo.h"

#include <algorithm>

CGSize KbImageInfo::fittedSize(CGSize screen) const {
    const CGSize size = image->size();
    if (imageMode == ImageMode::aspectFit || size.width <= 0 || size.height <= 0) return screen;
    return size * std::max(screen.width / size.width, screen.height / size.height);
}
