#include "platform/filters/Compositing.h"

#include "platform/filters/Crossfade.h"
#include "platform/filters/EachPixel.h"
#include "platform/filters/Recipe.h"
#include "platform/graphics/Blend.h"

#include <algorithm>
#include <cstring>

namespace filters {

namespace {

ChannelRows rows(Pixels& pixels) {
    return {pixels.plane(0), pixels.plane(1), pixels.plane(2), pixels.plane(3)};
}

CGRect blendedExtent(CGBlendMode mode, const CGRect& image, const CGRect& background) {
    using Mode = CGBlendMode;
    switch (mode) {
    case Mode::clear:
        return {};
    case Mode::copy:
    case Mode::sourceOut:
    case Mode::destinationAtop:
        return image;
    case Mode::sourceAtop:
    case Mode::destinationOut:
        return background;
    case Mode::sourceIn:
    case Mode::destinationIn:
        return image.intersection(background);
    default:
        return image.isEmpty() ? background : background.isEmpty() ? image : image.union_(background);
    }
}

std::function<bool(const Canvas&)> cutOutPainter(const Ref<CIImage>& image, const Ref<CIImage>& mask) {
    if (!image->recipe().paint || !mask->recipe().mask) return {};
    return [image, mask = *mask->recipe().mask](const Canvas& canvas) {
        const auto rowOf = [&](int y) {
            return mask.bytes.constScanLine(y - mask.top) + (canvas.area.left - mask.left);
        };
        const uchar first = *rowOf(canvas.area.top);
        bool isEven = true;
        for (int y = canvas.area.top; isEven && y < canvas.area.bottom; ++y) {
            const uchar* row = rowOf(y);
            isEven = *row == first && std::memcmp(row, row + 1, std::size_t(canvas.width()) - 1) == 0;
        }
        if (isEven && first == 0) return false;
        if (isEven && first == 255) return image->recipe().paint(canvas);
        std::vector<Pixel> pixels(std::size_t(canvas.width()) * std::size_t(canvas.area.height()));
        const Canvas cut{canvas.area, pixels.data(), canvas.width()};
        image->recipe().paint(cut);
        for (int y = canvas.area.top; y < canvas.area.bottom; ++y) {
            std::transform(cut.row(y), cut.row(y) + cut.width(), rowOf(y), cut.row(y),
                           [](Pixel pixel, uchar weight) { return scaled(pixel, weight); });
            blend(CGBlendMode::normal, canvas.row(y), cut.row(y), std::size_t(cut.width()));
        }
        return false;
    };
}

// Most parts of a mask are all white or all black, and there is nothing to work out.
Ref<CIImage> cutOut(const Ref<CIImage>& image, const Ref<CIImage>& mask) {
    Recipe recipe;
    recipe.extent = image->extent().intersection(mask->extent());
    recipe.inputs = {image, mask};
    recipe.paint = cutOutPainter(image, mask);
    recipe.draw = [](const Area& area, const Sources& from) {
        Pixels weights = from.read(1, area, Form::light);
        eachPixel(weights, [](Color c) { return Color{0, 0, 0, held(luminance(c), 0, 1)}; });
        constexpr float tiny = 1.0f / 1024;
        const auto [least, most] = std::minmax_element(weights.plane(3), weights.plane(3) + weights.count());
        if (*most < tiny) return Pixels::clear(area, Form::painted);
        Pixels result = from.read(0, area);
        if (*least > 1 - tiny) return result;
        result.convert(multiplied(result.form()));
        eachPixel(
            result,
            [](Color c, Color weight) {
                return Color{c.red * weight.alpha, c.green * weight.alpha, c.blue * weight.alpha,
                             c.alpha * weight.alpha};
            },
            weights);
        result.isOpaque = false;
        return result;
    };
    return make<CIImage>(std::move(recipe));
}

} // namespace

Ref<CIImage> blended(CGBlendMode mode, const Ref<CIImage>& image, const Ref<CIImage>& background) {
    const Ref<CIImage> below = background ? background : CIImage::empty();
    Recipe recipe;
    recipe.extent = blendedExtent(mode, image->extent(), below->extent());
    recipe.inputs = {image, below};
    const Area covered = Area::covering(image->extent());
    if (mode == CGBlendMode::normal && image->recipe().paint && below->recipe().paint) {
        recipe.paint = [=](const Canvas& canvas) {
            const bool isHidden = paint(*below, canvas);
            return paint(*image, canvas) || isHidden;
        };
    }
    recipe.draw = [=](const Area& area, const Sources& from) {
        if (mode == CGBlendMode::normal && covered.intersection(area).isEmpty()) return from.read(1, area);
        Pixels source = from.read(0, area, Form::painted);
        if (mode == CGBlendMode::normal && source.isOpaque) return source;
        Pixels backdrop = from.read(1, area, Form::painted);
        blend(mode, rows(backdrop), rows(source), source.count());
        backdrop.isOpaque = source.isOpaque && backdrop.isOpaque;
        backdrop.isData = source.isData && backdrop.isData;
        return backdrop;
    };
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> maximumCompositing(const Ref<CIImage>& image, const Ref<CIImage>& background) {
    const Ref<CIImage> below = background ? background : CIImage::empty();
    Recipe recipe;
    recipe.extent = blendedExtent(CGBlendMode::normal, image->extent(), below->extent());
    recipe.inputs = {image, below};
    recipe.draw = [](const Area& area, const Sources& from) {
        Pixels result = from.read(0, area, Form::painted);
        const Pixels other = from.read(1, area, Form::painted);
        eachPixel(
            result,
            [](Color a, Color b) {
                return Color{most(a.red, b.red), most(a.green, b.green), most(a.blue, b.blue), most(a.alpha, b.alpha)};
            },
            other);
        result.isOpaque = result.isOpaque || other.isOpaque;
        result.isData = result.isData && other.isData;
        return result;
    };
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> dissolveTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, double time) {
    const auto part = float(time > 0 ? std::min(time, 1.0) : 0);
    if (part == 0) return image;
    if (part == 1) return target;
    Recipe recipe;
    recipe.extent = blendedExtent(CGBlendMode::normal, image->extent(), target->extent());
    recipe.inputs = {image, target};
    recipe.draw = [part](const Area& area, const Sources& from) {
        Pixels result = from.read(0, area, Form::light);
        const Pixels other = from.read(1, area, Form::light);
        eachPixel(result, [part](Color a, Color b) { return mixed(a, b, part); }, other);
        result.isOpaque = result.isOpaque && other.isOpaque;
        result.isData = result.isData && other.isData;
        return result;
    };
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> blendWithMask(const Ref<CIImage>& image, const Ref<CIImage>& background, const Ref<CIImage>& mask) {
    if (!background) return cutOut(image, mask);
    Recipe recipe;
    recipe.extent = blendedExtent(CGBlendMode::normal, image->extent(), background->extent());
    recipe.inputs = {image, background, mask};
    recipe.draw = [](const Area& area, const Sources& from) {
        Pixels weights = from.read(2, area, Form::light);
        eachPixel(weights, [](Color c) { return Color{0, 0, 0, held(luminance(c), 0, 1)}; });
        return crossfade(from, 1, 0, weights);
    };
    return make<CIImage>(std::move(recipe));
}

} // namespace filters
