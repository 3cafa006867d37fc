#pragma once

#include "platform/filters/EachPixel.h"
#include "platform/filters/Recipe.h"

namespace filters {

// A filter out of any function for one pixel: recolored(image, Form::color, [](Color c) { … return c; }). The function
// gets and returns the colour in the given form. One that changes alpha says so.
enum class Alpha { stays, changes };

template <class Work>
Ref<CIImage> recolored(const Ref<CIImage>& image, Form form, Work work, Alpha alpha = Alpha::stays) {
    Recipe recipe;
    recipe.extent = image->extent();
    recipe.inputs = {image};
    recipe.draw = [=](const Area& area, const Sources& from) {
        Pixels pixels = from.read(0, area, form);
        eachPixel(pixels, work);
        if (alpha == Alpha::changes) pixels.isOpaque = false;
        return pixels;
    };
    return make<CIImage>(std::move(recipe));
}

// The function gets the place in the image as well: work(x, y, color).
template <class Work>
Ref<CIImage> recoloredByPlace(const Ref<CIImage>& image, Form form, Work work) {
    Recipe recipe;
    recipe.extent = image->extent();
    recipe.inputs = {image};
    recipe.draw = [=](const Area& area, const Sources& from) {
        Pixels pixels = from.read(0, area, form);
        eachPlace(pixels, work);
        return pixels;
    };
    return make<CIImage>(std::move(recipe));
}

// The function compares the pixel with that of another image, such as a soft copy: work(color, other).
template <class Work>
Ref<CIImage> recoloredBeside(const Ref<CIImage>& other, const Ref<CIImage>& image, Form form, Work work) {
    Recipe recipe;
    recipe.extent = image->extent();
    recipe.inputs = {image, other};
    recipe.draw = [=](const Area& area, const Sources& from) {
        Pixels pixels = from.read(0, area, form);
        eachPixel(pixels, work, from.read(1, area, form));
        return pixels;
    };
    return make<CIImage>(std::move(recipe));
}

} // namespace filters
