/*
 * Turns items into pictures and lays blur, noise and colour filter over them. The work comes in
 * two steps: picture and pictureForCanvas gather what is needed from the item and return a
 * function, and only calling that function draws or decodes. The result can then go through
 * shrunk, which limits its pixels, and applyFilters, which renders the active filters. Failure
 * shows as a null picture, not as an exception, where a clip cannot be decoded.
 */
#include "Vantile/document/ElementImages.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/media/Assets.h"
#include "Vantile/document/ElementPictures.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/NoiseInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/items/canvasPicture.h"
#include "animated-image/ZqAnimatedImage.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"

#include <algorithm>
#include <cmath>

namespace {

using Picture = std::function<Ref<UIImage>()>;

Picture firstFrame(VideoItem& item) {
    // Holds the asset alone, so the item may change or go before the frame is fetched.
    return [asset = item.asset()]() -> Ref<UIImage> {
        if (!asset) return nullptr;
        const auto generator = make<AVAssetImageGenerator>(asset);
        // Turns the frame as the clip is played; without it, clips filmed upright could come out
        // lying on their side.
        generator->appliesPreferredTrackTransform = true;
        generator->maximumSize = videoSize(*asset);
        try {
            return make<UIImage>(generator->copyCGImage(CMTime(0, 1000)));
        } catch (const Error&) {
            return nullptr;
        }
    };
}

Picture text(const Ref<Font>& font, const Ref<ItemAdditionalInfo>& settings, double scale) {
    // An empty picture of 375 x 112.6 points, a ratio of 3.33, only gives the element its shape.
    if (settings->subtitles) {
        // The subtitles draw themselves, into a place of this shape.
        return [] { return UIGraphicsImageRenderer({375, 12500.0 / 111}, 1).image([](CGContext&) {}); };
    }
    // Font and settings are captured as they are now, so later edits do not reach a drawing under
    // way. Without installed pictures the result is null.
    return [font = as<Font>(font->snapshot()), settings = settings->copy(false), scale]() -> Ref<UIImage> {
        const auto pictures = ElementPictures::installed();
        return pictures ? pictures->text(font, *settings, scale) : nullptr;
    };
}

Picture photo(const Ref<ItemIdentifiable>& item, Ref<UIImage> (*edited)(TransformableItem&)) {
    // Callers have checked that the item is a TransformableItem; nothing here tests for null.
    const auto plain = as<TransformableItem>(item->snapshot());
    const auto sticker = as<Sticker>(plain);
    if (!sticker) return [plain, edited] { return edited(*plain); };
    // The colour is taken off the snapshot, not off the item that was passed in.
    sticker->tintColor = std::nullopt;
    return [sticker, edited] {
        const auto whole = sticker->tintedImage();
        // A moving sticker is returned whole, past the edit function.
        return isMoving(whole) ? whole : edited(*sticker);
    };
}

} // namespace

Picture pictureForCanvas(const Ref<ItemIdentifiable>& item, const Ref<ItemAdditionalInfo>& settings) {
    // The canvas gets editedImage, while picture below takes wholeEditedImage for the same items.
    if (as<TransformableItem>(item)) return photo(item, [](TransformableItem& photo) { return photo.editedImage(); });
    return picture(item, settings, 1);
}

// The scale matters only for texts and drawings; the other kinds ignore it.
Picture picture(const Ref<ItemIdentifiable>& item, const Ref<ItemAdditionalInfo>& settings, double scale) {
    if (const auto video = as<VideoItem>(item)) return firstFrame(*video);
    if (const auto font = as<Font>(item)) return text(font, settings, scale);
    if (const auto drawing = as<Drawing>(item)) {
        return
            [drawing = drawing->drawing.get(), scale] { return drawing.image(drawing.bounds(), scale * screenScale); };
    }
    if (as<TransformableItem>(item))
        return photo(item, [](TransformableItem& photo) { return photo.wholeEditedImage(); });
    if (const auto backdrop = as<Backdrop>(item)) {
        return [backdrop = as<Backdrop>(backdrop->snapshot())] { return backdrop->tintedImage({}, false); };
    }
    // Still a function that can be called, so callers need to check only the picture.
    return [] { return nullptr; };
}

ElementFilters ElementFilters::copy() const {
    // Later changes of the settings must not reach a pass that is under way.
    return {copied(blur), copied(noise), copied(filter), unclamped, canvasSide};
}

bool ElementFilters::operator==(const ElementFilters& other) const {
    return *blur == *other.blur && *noise == *other.noise && *filter == *other.filter && unclamped == other.unclamped;
}

std::function<Ref<CIImage>(const Ref<CIImage>&)> filterPass(const ElementFilters& filters) {
    std::vector<Ref<FilterBasicInfo>> active{filters.blur, filters.noise, filters.filter};
    std::erase_if(active, [](const auto& each) { return !each->isActive(); });
    // An empty function means that nothing is to be done. Check for it before calling, as calling
    // it throws.
    if (active.empty()) return nullptr;
    return [active, unclamped = filters.unclamped, canvasSide = filters.canvasSide](Ref<CIImage> picture) {
        const CGSize pixels = picture->extent().size;
        // Tells the filters how much finer the picture is than the canvas. With a canvasSide of
        // 1000, 3000 x 2000 pixels give 3, while 500 x 400 stay at 1.
        const double fineness = std::max(std::max(pixels.width, pixels.height) / canvasSide, 1.0);
        // Each filter works on the result of the one before: blur, then noise, then the colour
        // filter.
        for (const auto& each : active)
            picture = each->apply(picture, unclamped, fineness);
        return picture;
    };
}

Ref<UIImage> applyFilters(const Ref<UIImage>& image, const ElementFilters& filters) {
    const auto pass = filterPass(filters);
    // Without active filters the same image object comes back, and nothing is rendered.
    if (!image || !pass) return image;
    // Turned upright first, so that the filters work on the picture as it is seen.
    const Ref<CIImage> recipe = pass(make<CIImage>(image->cgImage())->oriented(image->orientation()));
    const auto pixels = make<CIContext>()->createCGImage(recipe, recipe->extent());
    return pixels ? image->withPixels(pixels) : nullptr;
}

bool isMoving(const Ref<UIImage>& image) {
    // A null image gives a null pointer here and counts as still, as does an animation of one
    // frame.
    const auto* moving = dynamic_cast<const ZqAnimatedImage*>(image.get());
    return moving && moving->animatedImageFrameCount() > 1;
}

Ref<UIImage> shrunk(const Ref<UIImage>& image, double longestSide) {
    // Counted in pixels, not points: 400 x 300 at scale 2 is 800 x 600.
    const CGSize size = image->size() * image->scale();
    if (std::max(size.width, size.height) <= longestSide)
        return image->isReduced() ? make<UIImage>(image->cgImage()) : image;
    return resizedImage(image, {longestSide, longestSide}, ResizeMode::fitInside, CGInterpolationQuality::medium);
}

double longestCanvasSide(const ItemIdentifiable& item, const ItemAdditionalInfo& settings) {
    // Subtitles have no limit, so they are never made smaller.
    return settings.subtitles ? HUGE_VAL : item.itemType() == EditorItemType::image ? canvasPictureSide : 1024;
}

CGSize shrunkSize(CGSize whole, double longestSide) {
    // 4000 x 3000 with a limit of 1024 is multiplied by 0.256 and gives 1024 x 768. The outer 1.0
    // keeps small sizes from growing, the inner one avoids dividing by zero.
    return whole * std::min(longestSide / std::max({whole.width, whole.height, 1.0}), 1.0);
}
