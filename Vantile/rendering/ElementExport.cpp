/*
 * Builds views of elements, groups and the film behind a page for export. exportPicture() gathers
 * on the main loop what a picture needs and returns the work, whose result goes to exportView() or
 * makeStandaloneImageView(); without one, they make the picture themselves. The layers are then
 * sized and masked by emptyLayers(), filled by exportLayers(), put into a view by show() and
 * placed by turn(). A film takes the same way but for its contents, which the caller supplies, as
 * it does the elements of a group. Two sizes run through it all: that of the picture at hand, and
 * the stored one for which shadow and mask were set.
 */
#include "Vantile/rendering/ElementExport.h"

#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/ElementImages.h"
#include "Vantile/document/PageComposition.h"
#include "Vantile/document/SubtitlesData.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/TransformableItem.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/rendering/ElementLayers.h"
#include "Vantile/rendering/FilmLayers.h"
#include "Vantile/rendering/UIBackdropView.h"
#include "Vantile/subtitles/pictures/SubtitlesContent.h"
#include "animated-image/ImageAnimationCache.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/layers/draw.h"

#include <algorithm>
#include <cmath>

namespace {

// How many times as large as it is a picture has to be drawn to be that wide; within what memory bears. In pixels.
double exportRenderScale(CGSize picture, double width) {
    constexpr double longestSide = 8192, mostPixels = 24'000'000;
    // Written as a negation, so that sizes that are not numbers end here, too.
    if (!(picture.width > 0 && picture.height > 0)) return 1;
    // The smallest of three limits wins. A picture of 1000 by 500 wanted 2000 wide gives 2; wanted
    // 10000 wide, it would need 10, the longest side allows 8.19, and the number of pixels about
    // 6.93, which is taken. The result may be below 1, where callers keep the picture they have.
    return std::min({std::max(width, 1.0) / picture.width, longestSide / std::max(picture.width, picture.height),
                     std::sqrt(mostPixels / (picture.width * picture.height))});
}

// Its width is that on the canvas, as a part of the picture there.
std::function<double(CGSize, CGSize)> outlineMeasure(const EditorPreviewModel& element) {
    const ItemAdditionalInfo& settings = *element.additionalInfo.get();
    const auto shown = element.realtimeImage ? std::optional(element.realtimeImage->size()) : std::nullopt;
    // Holds values instead of the element, since the measure may be used on another thread while
    // the element changes.
    return [shown, longest = longestCanvasSide(*element.item.get(), settings),
            width = outlineWidth * settings.outlineSize](CGSize size, CGSize stored) {
        // An outline of 4 on a canvas picture 400 wide becomes 12 on one 1200 wide. The stored
        // size matters only if the canvas has no picture yet.
        return width * size.width / shown.value_or(shrunkSize(stored, longest)).width;
    };
}

// Made here for pages that were not opened yet.
Ref<UIImage> baseOf(const EditorPreviewModel& element) {
    return element.baseImage ? element.baseImage : element.makeImage(element.item);
}

// What is drawn anew at any size is as sharp as it is wanted. Nothing when there is nothing to do.
std::function<ElementPicture()> drawnPicture(const EditorPreviewModel& element, const Ref<UIImage>& base,
                                             double width) {
    const ItemAdditionalInfo& settings = *element.additionalInfo.get();
    ElementFilters filters = element.filters();
    const CGSize pixels = base->size() * base->scale();
    const double scale = exportRenderScale(pixels, width);
    // Pictures that move are left alone, whatever the filters and the outline say. Others need
    // work if they are too small, filtered or outlined.
    if (isMoving(base) || (scale <= 1 && !filterPass(filters) && !settings.outlineEnabled)) return nullptr;
    // The drawing is prepared here and done when the returned work runs.
    const auto sharper = scale > 1 ? picture(element.item, element.additionalInfo, scale) : nullptr;
    const auto outlineColor = settings.outlineEnabled ? std::optional(settings.outlineColor->color) : std::nullopt;
    // Everything is captured by value, because the work may outlast this call and run on another
    // thread. It is mutable for the sake of the filters, whose canvasSide is lowered inside; a
    // second run lowers it no further.
    return [=, measure = outlineMeasure(element)]() mutable -> ElementPicture {
        const Ref<UIImage> sharp = sharper ? sharper() : nullptr;
        if (sharp) filters.canvasSide = std::min(filters.canvasSide, std::max(pixels.width, pixels.height));
        // If drawing anew gives nothing, the picture of the canvas is used, less sharp but there.
        const Ref<UIImage> image = applyFilters(sharp ? sharp : base, filters);
        // The last value tells exportLayers() the size on the canvas. Without it, a picture drawn
        // three times as large would get its shadow and mask as if they had been set for that
        // larger size.
        return {image,
                outlineColor && image ? outlineImage(image, *outlineColor, measure(image->size(), base->size()))
                                      : nullptr,
                base->size()};
    };
}

ElementPicture pictureNow(const EditorPreviewModel& element, double width) {
    const Ref<UIImage> base = baseOf(element);
    // An empty result is allowed: exportLayers() answers it with layers that hold nothing.
    if (!base || isMoving(base)) return {base, nullptr};
    // The outline is left to exportLayers(), which makes it when none is given.
    if (!isDrawn(*element.item.get())) return {applyFilters(base, element.filters()), nullptr};
    const auto work = drawnPicture(element, base, width);
    // No work means that the base is good as it is.
    return work ? work() : ElementPicture{base, nullptr};
}

// The same layers as on the canvas, from the outside.
struct ExportLayers {
    Ref<CALayer> back = make<CALayer>();
    Ref<CALayer> animated = make<CALayer>();
    Ref<CALayer> outline = make<CALayer>();
    Ref<CALayer> content = make<CALayer>();
};

// Cut out as the settings say. The mask may be grown by an outline, in points of its own picture.
void shape(CALayer& layer, const BaseAdditionalInfo& settings, double growth, const CATransform3D& maskPlace) {
    const CGSize size = layer.bounds().size;
    roundCorners(layer, settings.cornerRadius, size);
    const auto mask = make<CAShapeLayer>();
    // Without a mask shape, the rounded corners are all that cuts the layer.
    if (!shapeMask(*mask, settings, size, growth)) return;
    mask->setTransform(maskPlace);
    layer.setMask(mask);
}

// Layers of that size that have everything but their contents. Shadow and mask are stored for another size, and the
// outline reaches beyond it by its width.
ExportLayers emptyLayers(const ItemAdditionalInfo& settings, CGSize size, CGSize stored, double outline) {
    ExportLayers layers;
    // The outline isn't among them: it gets a larger frame below, or stays without size when it is
    // off.
    for (const auto& layer : {layers.back, layers.animated, layers.content})
        layer->setFrame({{}, size});
    layers.back->addSublayer(layers.animated);
    // Added before the content, so it lies beneath it.
    layers.animated->addSublayer(layers.outline);
    layers.animated->addSublayer(layers.content);

    // Words that are half clear let their shadow through.
    (settings.subtitles ? layers.content : layers.back)->setOpacity(settings.alpha);
    // A shadow set for a picture 500 wide is enlarged three times for one 1500 wide.
    castShadow(*layers.back, settings, size.width / stored.width);
    const CATransform3D maskPlace = maskTransform(settings.maskTransform, stored, size);
    shape(*layers.content, settings, 0, maskPlace);
    if (settings.outlineEnabled) {
        // A negative inset grows the frame: 300 by 200 with an outline of 10 becomes 320 by 220,
        // beginning at -10, -10.
        layers.outline->setFrame(CGRect({}, size).insetBy(-outline, -outline));
        // The growth is in stored units, unlike the frame above, because maskPlace enlarges the
        // mask together with it.
        shape(*layers.outline, settings, outlineWidth * settings.outlineSize, maskPlace);
    }
    return layers;
}

// On a copy, since the canvas goes on with what it has laid out. The pictures of the words are shared.
void addSubtitles(CALayer& layer, const Ref<EditorPreviewModel>& element) {
    const auto copy = element->currentVersion();
    // Has to come before rebuild(), which reads the copy.
    copy->subtitlesData()->subtitleImages = element->subtitlesData()->subtitleImages;
    const auto content = make<SubtitlesContent>();
    content->rebuild(*copy);
    layer.addSublayer(content);
}

ExportLayers exportLayers(const Ref<EditorPreviewModel>& model, const ElementPicture& given) {
    const EditorPreviewModel& element = *model;
    const Ref<UIImage>& picture = given.image;
    // The layers returned here are not joined and have empty bounds, which show() copes with by
    // not scaling.
    if (!picture) return {};
    const ItemAdditionalInfo& settings = *element.additionalInfo.get();
    const CGSize size = picture->size();
    // Pages that were not opened yet have none.
    const CGSize stored = element.baseImage ? element.baseImage->size() : given.sizeOnCanvas.value_or(size);
    const double outline = outlineMeasure(element)(size, stored);

    const ExportLayers layers = emptyLayers(settings, size, stored, outline);
    if (settings.outlineEnabled) {
        // An outline made beforehand spares the main loop the work; otherwise it is drawn now.
        layers.outline->setContents(given.outline ? given.outline
                                                  : outlineImage(picture, settings.outlineColor->color, outline));
        layers.outline->setContentsScale(picture->scale());
        // Centred contents keep their own size, so the scale of the picture has to be set with
        // them.
        layers.outline->setContentsGravity(ContentsGravity::center);
    }
    // For subtitles the picture still gives the size and the outline, but the words themselves
    // come as layers.
    if (settings.subtitles) {
        addSubtitles(*layers.content, model);
    } else {
        showPicture(*layers.content, picture, element.item);
    }
    if (isMoving(picture)) {
        playFrames(*layers.content, imageAnimation(as<ZqAnimatedImage>(picture), 1, 1), element.item);
        // Replaces the centring from above, so that the frames are stretched to the bounds
        // whatever their size in pixels.
        layers.outline->setContentsGravity(ContentsGravity::resize);
        if (settings.outlineEnabled)
            playFrames(*layers.outline, outlineAnimation(picture, settings.outlineColor->color, outline), element.item);
    }
    // Shifts the layers' own time: if the movement starts at 2, the layers are at 3 when the page
    // is at 5. Both get the same shift, or the outline would run apart from its picture.
    for (const auto& layer : {layers.content, layers.outline})
        layer->setTimeOffset(-settings.movesFrom());
    return layers;
}

// Puts the layers into a view that is as wide, behind glass if the settings say so.
void show(const ExportLayers& layers, UIView& view, const ItemAdditionalInfo& settings) {
    const CGSize pictureSize = layers.back->bounds().size;
    // Fits by width alone: a picture 1000 wide in a view 200 wide is scaled by 0.2, its height
    // along with it.
    const double fitting = pictureSize.width > 0 ? view.bounds().width() / pictureSize.width : 1;
    // With the anchor in the corner, position and scale both start from the top left instead of
    // the middle.
    layers.back->setAnchorPoint({0, 0});
    layers.back->setPosition({0, 0});
    layers.back->setTransform(CATransform3D::scale(fitting, fitting, 1));

    const auto glass = settings.glassinessInfo.get();
    // Subtitles never get glass, even if it is active in the settings.
    if (!glass->isActive() || settings.subtitles) return view.layer()->addSublayer(layers.back);
    const auto pane = make<UIBackdropView>();
    const auto holder = make<UIView>(view.bounds());
    holder->addSubview(pane);
    showGlass(*pane, *holder, glass, layers.back);
    view.addSubview(holder);
}

// Turned and enlarged like the element, and by `zoom`.
void turn(UIView& view, const EditorPreviewModel& element, double pageScale, double zoom) {
    CATransform3D perspective;
    // The larger the page is drawn, the weaker this has to be: at three times the size, the depths
    // are three times as large, too, and the same value would bend the element more than on the
    // canvas.
    perspective.m34 = elementPerspective * folderScale(element) / pageScale;
    // Takes the rotation alone from the transform. The scale comes in with the zoom, and the place
    // is the centre that the caller sets.
    view.setTransform3D(rotated(perspective, decomposed(element.transform).rotation).scaledBy(zoom, zoom, 1));
    view.layer()->setCompositingFilter(compositingFilter(*element.additionalInfo->compositionFilter.get()));
}

} // namespace

Ref<UIView> exportView(const Ref<EditorPreviewModel>& element, const CGRect& frame, double pageScale,
                       const ElementPicture& picture) {
    const ItemAdditionalInfo& settings = *element->additionalInfo.get();
    // A picture made beforehand is preferred; otherwise one is made now, for the width of the
    // frame.
    const ExportLayers layers = exportLayers(element, picture.image ? picture : pictureNow(*element, frame.width()));
    settings.addExportAnimations(*layers.animated, layers.animated->bounds());

    // As large as on the usual page, and then enlarged, together with the blur of glass.
    const double scale = decomposed(element->transform).scale[0], zoom = scale > 0 ? scale * pageScale : 1;
    // For a frame 600 wide, a page scale of 3 and an element scale of 2, the zoom is 6: the view
    // is built 100 wide, and turn() enlarges it to 600 again.
    const auto view = make<UIView>(CGRect({}, frame.size * (1 / zoom)));
    show(layers, *view, settings);
    view->setCenter(center(frame));
    turn(*view, *element, pageScale, zoom);
    // Put on the outermost layer, so that it covers the glass as well as the picture.
    settings.addExportOpacityGate(*view->layer());
    return view;
}

bool isDrawn(const ItemIdentifiable& item) {
    return item.itemType() == EditorItemType::font || item.itemType() == EditorItemType::drawing;
}

std::function<ElementPicture()> exportPicture(const EditorPreviewModel& element, double pixels) {
    const Ref<ItemIdentifiable> item = element.item;
    if (isDrawn(*item)) {
        // Draws at once if the element has no base picture yet; only the sharper one waits for the
        // returned work.
        const Ref<UIImage> drawn = baseOf(element);
        return drawn ? drawnPicture(element, drawn, pixels) : nullptr;
    }
    const ItemAdditionalInfo& settings = *element.additionalInfo.get();
    const ElementFilters filters = element.filters();
    const Ref<UIImage> base = element.baseImage;
    // A picture that was read smaller than its file will do if it has enough pixels for the wanted
    // width.
    const auto isSharp = [pixels](const Ref<UIImage>& image) {
        return !image->isReduced() || image->cgImage()->width() >= pixels;
    };
    if (base && isSharp(base) && !filterPass(filters) && !settings.outlineEnabled) return nullptr;

    const auto outlineColor = settings.outlineEnabled ? std::optional(settings.outlineColor->color) : std::nullopt;
    // What was only read for the export doesn't stay.
    const auto photo = as<TransformableItem>(item);
    // Asked before the work is made, since reading would change the answer. A photo that was read
    // already gives null here and keeps its image.
    const auto passing = photo && !photo->isRead() ? as<TransformableItem>(photo->snapshot()) : nullptr;
    return [=, forCanvas = pictureForCanvas(item, element.additionalInfo),
            whole = picture(item, element.additionalInfo, 1), measure = outlineMeasure(element)]() -> ElementPicture {
        // Goes from cheap to costly: the picture at hand, then one as for the canvas, and the
        // whole one only if that was reduced too far.
        Ref<UIImage> image = base ? base : forCanvas();
        if (image && !isSharp(image)) image = whole();
        // Comes before the early return, so that moving and failed pictures are let go, too.
        if (passing) passing->forgetImage();
        if (!image || isMoving(image)) return {image, nullptr};
        image = applyFilters(image, filters);
        // Gives no size on the canvas, so exportLayers() falls back on the base image or on this
        // picture's own size.
        return {image,
                outlineColor ? outlineImage(image, *outlineColor, measure(image->size(), image->size())) : nullptr};
    };
}

GroupExport exportView(const EditorGroupModel& group, const CGRect& frame, double pageScale) {
    const GroupAdditionalInfo& settings = *group.additionalInfo.get();
    const double effectScale = pageScale / groupContentScale;
    // Four views, one in the other, keep the effects apart: the outer one has opacity, place and
    // gate, the next the shadow, then the animations, and the innermost the mask that cuts the
    // elements.
    const auto view = make<UIView>(CGRect({}, frame.size)), shadowed = make<UIView>(view->bounds()),
               animated = make<UIView>(view->bounds()), contents = make<UIView>(view->bounds());
    view->addSubview(shadowed);
    shadowed->addSubview(animated);
    animated->addSubview(contents);

    view->setAlpha(settings.alpha);
    castShadow(*shadowed->layer(), settings, effectScale);
    settings.addExportAnimations(*animated->layer(), animated->bounds());
    // The sizes of 1 and effectScale only express a ratio, by which the mask is enlarged.
    shape(*contents->layer(), settings, 0, maskTransform(settings.maskTransform, {1, 1}, {effectScale, effectScale}));

    view->setCenter(center(frame));
    const DecomposedTransform parts = decomposed(group.transform);
    // The horizontal scale serves both directions. The frame comes without the transform, so the
    // scale is applied in full here.
    view->setTransform3D(rotated({}, parts.rotation).scaledBy(parts.scale[0], parts.scale[0], 1));
    settings.addExportOpacityGate(*view->layer());
    return {view, contents};
}

FilmView exportFilm(const EditorModel& page, CGSize size, double pageScale) {
    const EditorPreviewModel& film = *page.backgroundModel.get();
    const ItemAdditionalInfo& settings = *film.additionalInfo.get();
    // The item behind the page has to be a film; it is used without a test.
    const auto clip = as<VideoItem>(film.item.get());
    const CGSize stored = filmSize(page.aspectRatio(), clip->asset());
    const CGSize canvasPicture = film.realtimeImage ? film.realtimeImage->size()
                                                    : shrunkSize(stored, longestCanvasSide(*film.item.get(), settings));
    const double outline = outlineWidth * settings.outlineSize * size.width / canvasPicture.width;

    const ExportLayers layers = emptyLayers(settings, size, stored, outline);
    if (settings.outlineEnabled) {
        // The outline layer begins at -outline, so the film has to lie at +outline within it to be
        // right under the content.
        const CGRect within({outline, outline}, size);
        layers.outline->addSublayer(clipOutline(page.makeClipInstructions(page.makeComposition(), nullptr, within),
                                                within, settings.outlineColor->color, outline));
    }
    // A layer of its own, so that whoever fills it leaves the corners and the mask of the content
    // alone.
    const auto pictures = make<CALayer>();
    pictures->setFrame(layers.content->bounds());
    layers.content->addSublayer(pictures);
    settings.addExportAnimations(*layers.animated, layers.animated->bounds());

    // Only glass is measured by the page. Otherwise the pictures lie on the pixels as they are.
    const double zoom = settings.glassinessInfo->isActive() ? pageScale : 1;
    // With glass and a page scale of 2, a film 1920 wide gets a view 960 wide that turn() doubles;
    // without glass it stays at 1920.
    const auto view = make<UIView>(CGRect({}, size * (1 / zoom)));
    show(layers, *view, settings);
    view->setCenter(center(CGRect({}, size)));
    turn(*view, film, pageScale, zoom * decomposed(film.transform).scale[0]);
    view->setHidden(settings.isHidden);
    return {view, pictures};
}

Ref<UIView> makeStandaloneImageView(const Ref<EditorPreviewModel>& element, double pixels,
                                    const ElementPicture& picture) {
    // With the default of 0 pixels, the scale stays at or below 1 for pictures at least a pixel
    // wide, so letters and lines aren't drawn larger. Neither show() nor turn() follows, so glass,
    // rotation and blending are left out.
    const ExportLayers layers = exportLayers(element, picture.image ? picture : pictureNow(*element, pixels));
    const auto view = make<UIView>(layers.back->bounds());
    view->layer()->addSublayer(layers.back);
    return view;
}

CGRect seenPart(const UIView& view, const ItemAdditionalInfo& settings) {
    const CGRect own = view.bounds();
    if (!settings.outlineEnabled && !settings.shadowEnabled) return own;
    constexpr double farAway = 4096;
    // Looks up to 4096 beyond each edge; what reaches further is cut off.
    return shownPart(snapshot(*view.layer()), 0, 1, own.insetBy(-farAway, -farAway));
}
