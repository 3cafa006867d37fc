/*
 * Exports a single element, as a GIF when its letters move and as a PNG otherwise. For a PNG, the
 * element's picture is drawn on the pool, a view is built around it, and a snapshot of the view's
 * layers goes back to the pool to be painted, trimmed, padded and written. Both ways end with
 * keepUnlessCancelled, so a task cancelled by then takes its file back.
 */
#include "Vantile/export/exportElement.h"

#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/export/ExportFiles.h"
#include "Vantile/export/ResultPreview.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/ElementExport.h"
#include "Vantile/rendering/ImageCreator.h"
#include "Vantile/rendering/makeImageCreator.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/CGImage.h"
#include "platform/layers/draw.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

Task<ExportResult> exportTextGIF(Ref<Font> font, Ref<ItemAdditionalInfo> settings) {
    // The block refers to the locals of this coroutine, which is possible because it is awaited
    // right here.
    const std::optional<QUrl> file = co_await onPool([&] {
        const auto creator = makeImageCreator(font);
        creator->pathInfo = settings->pathInfo;
        creator->isAutomatic = settings->automaticFontSize;
        return creator->saveImage(settings->finalText, uuidString(), u"gif"_s, false);
    });
    if (!file) throw ShareError(ShareError::fileError);
    keepUnlessCancelled(*file);
    co_return ExportResult{ExportType::gif, {*file}};
}

// Three, as long as memory bears it. A photo has no more to show than its own pixels.
double pixelsOfPoint(const Ref<ItemIdentifiable>& item, CGSize size) {
    constexpr double most = 3, longest = 4096, longestSmallPhoto = 500;
    const auto sticker = as<Sticker>(item);
    const bool isPhoto = as<ImageItem>(item) || (sticker && sticker->kind() == StickerKind::photo);
    // The longer side decides: 1000 points get 3 pixels each, 2000 get 2.048. A photo of 250
    // points gets 2, and from 500 on it gets 1.
    return std::clamp((isPhoto ? longestSmallPhoto : longest) / std::max(size.width, size.height), 1.0, most);
}

Ref<UIImage> painted(const LayerTree& element, const CGRect& region, double scale, double density) {
    // Keeps a product such as 299.9999999 from losing a whole pixel when it is cut to an integer.
    constexpr double rounding = 1e-6;
    QImage picture(int(region.width() * scale + rounding), int(region.height() * scale + rounding),
                   QImage::Format_ARGB32_Premultiplied);
    // A QImage is null when its memory can't be had, and also when a side is 0.
    if (picture.isNull()) throw ShareError(ShareError::fileError);
    draw(element, 0, picture, scale, region);
    return make<UIImage>(make<CGImage>(std::move(picture)), density);
}

// Letters and lines are drawn as finely as they leave.
double pixelsWanted(const EditorPreviewModel& element) {
    // No upper limit: what isn't drawn is asked for with all the pixels it has.
    if (!isDrawn(*element.item.get())) return HUGE_VAL;
    const Ref<UIImage> drawn = element.baseImage ? element.baseImage : element.makeImage(element.item);
    return drawn ? drawn->size().width * pixelsOfPoint(element.item, drawn->size()) : 0;
}

Task<ExportResult> exportLayerImage(Ref<EditorPreviewModel> element) {
    const auto work = exportPicture(*element, pixelsWanted(*element));
    ElementPicture picture = work ? co_await onPool(work) : ElementPicture();
    // No work at all is fine, as not every element needs a picture. Work that brings none is a
    // failure.
    if (work && !picture.image) throw Error(u"editor"_s, 1, localized("One of its photos can't be found"));
    // Read now, because the picture is given away in the next step.
    const std::optional<CGSize> sizeOnCanvas = picture.sizeOnCanvas;
    Ref<UIView> view = makeStandaloneImageView(element, 0, std::exchange(picture, {}));
    const CGSize own = view->bounds().size, size = sizeOnCanvas.value_or(own);
    const double density = pixelsOfPoint(element->item, size);
    // The view may have another size than the element on the canvas. With 100 points in the view,
    // 200 on the canvas and a density of 3, the scale is 6, which makes 600 pixels. A view without
    // width keeps the plain density.
    const double scale = own.width > 0 ? density * size.width / own.width : density;
    const CGRect region = seenPart(*view, *element->additionalInfo.get());
    const bool isLarger = region != view->bounds();
    ExportResult made{ExportType::sticker, {newExportFile(".png")}};
    // The snapshot needs the view, the painting needs only the snapshot. So the view is let go in
    // between, and what it holds doesn't add to the memory that painting takes.
    LayerTree tree = snapshot(*view->layer());
    view = nullptr;
    co_await onPool([&] {
        // A photo and its outline take hundreds of megabytes: they go as soon as they are painted.
        Ref<UIImage> image = painted(std::exchange(tree, {}), region, scale, density);
        // Only a region other than the bounds is trimmed. Otherwise the element keeps its
        // transparent borders.
        if (isLarger) image = trimmingTransparentBorders(image, true).image;
        // An image that trimming has left empty is not padded, and ends as a fileError below.
        const auto padded = image ? padImageToMinimumSize(image) : nullptr;
        if (!padded) throw ShareError(ShareError::fileError);
        writePNG(padded->cgImage(), made.files.front());
        made.pictures = {previewOf(make<UIImage>(padded->cgImage()))};
    });
    keepUnlessCancelled(made.files.front());
    co_return made;
}

} // namespace

Task<ExportResult> exportElement(Ref<EditorPreviewModel> element) {
    const auto font = as<Font>(element->item.get());
    // The pool works with a snapshot of the font and a copy of the settings, so that editing can
    // go on meanwhile without changing the GIF.
    if (font && as<AnimatedImageFontModel>(font->font.get()))
        return exportTextGIF(as<Font>(font->snapshot()), element->additionalInfo->copy(false));
    if (!element->additionalInfo->hasOpenLetters()) return exportLayerImage(element);
    // Alone, glass has nothing to show, and neither would holes in it.
    const Ref<EditorPreviewModel> plain = element->currentVersion();
    plain->additionalInfo->glassinessInfo = make<GlassinessInfo>();
    return exportLayerImage(plain);
}
