#include "Vantile/rendering/ElementExport.h"

#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/ElementImages.h"
#include "Vantile/document/SubtitlesData.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/ElementLayers.h"
#include "Vantile/rendering/UIBackdropView.h"
#include "Vantile/subtitles/pictures/SubtitlesContent.h"
#include "animated-image/ImageAnimationCache.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"

#include <algorithm>
#include <cmath>

namespace {

// How many times as large as it is a picture has to be drawn to be that wide; within what memory bears. In pixels.
double exportRenderScale(CGSize picture, double width) {
    constexpr double longestSide = 8192, mostPixels = 24'000'000;
    if (!(picture.width > 0 && picture.height > 0)) return 1;
    return std::min({std::max(width, 1.0) / picture.width, longestSide / std::max(picture.width, picture.height),
                     std::sqrt(mostPixels / (picture.width * picture.height))});
}

// What is drawn anew at any size is as sharp as it is wanted.
Ref<UIImage> exportPicture(const EditorPreviewModel& element, double width) {
    const Ref<ItemIdentifiable> item = element.item;
    const Ref<UIImage> base = element.baseImage ? element.baseImage : element.makeImage(item);
    if (!base || isMoving(base)) return base;
    const double scale = exportRenderScale(base->size() * base->scale(), width);
    const bool isDrawn = as<Font>(item) || as<Drawing>(item);
    const Ref<UIImage> sharp = isDrawn && scale > 1 ? element.makeImage(item, scale) : nullptr;
    return applyFilters(sharp ? sharp : base, element.filters());
}

// The same layers as on the canvas, from the outside.
struct ExportLayers {
    Ref<CALayer> back = make<CALayer>();
    Ref<CALayer> animated = make<CALayer>();
    Ref<CALayer> outline = make<CALayer>();
    Ref<CALayer> content = make<CALayer>();
};

void addOutline(CALayer& layer, const ItemAdditionalInfo& settings, const Ref<UIImage>& picture, CGSize canvasPicture,
                CGSize stored) {
    const CGSize size = picture->size();
    const double width = outlineWidth * settings.outlineSize * size.width / canvasPicture.width;
    const CGRect frame = CGRect({}, size).insetBy(-width, -width);
    layer.setContents(outlineImage(picture, settings.outlineColor->color, width));
    layer.setContentsScale(picture->scale());
    layer.setContentsGravity(ContentsGravity::center);
    layer.setFrame(frame);
    roundCorners(layer, settings.cornerRadius, frame.size);

    const auto mask = make<CAShapeLayer>();
    if (settings.maskIsHidden || !shapeMask(*mask, settings.mask, frame.size, settings.maskIsInverted, width)) return;
    mask->setTransform(maskTransform(settings.maskTransform, stored, size));
    layer.setMask(mask);
}

// On a copy, since the canvas goes on with what it has laid out. The pictures of the words are shared.
void addSubtitles(CALayer& layer, const Ref<EditorPreviewModel>& element) {
    const auto copy = element->currentVersion();
    copy->subtitlesData()->subtitleImages = element->subtitlesData()->subtitleImages;
    const auto content = make<SubtitlesContent>();
    content->rebuild(*copy);
    layer.addSublayer(content);
}

ExportLayers exportLayers(const Ref<EditorPreviewModel>& model, double width) {
    const EditorPreviewModel& element = *model;
    ExportLayers layers;
    const Ref<UIImage> picture = exportPicture(element, width);
    if (!picture) return layers;
    const ItemAdditionalInfo& settings = *element.additionalInfo.get();
    const CGSize size = picture->size();
    // Without them the element is hidden, and nobody can compare.
    const CGSize stored = element.baseImage ? element.baseImage->size() : size;
    const CGSize canvasPicture = element.realtimeImage ? element.realtimeImage->size() : stored;

    for (const auto& layer : {layers.back, layers.animated, layers.content})
        layer->setFrame({{}, size});
    layers.back->addSublayer(layers.animated);
    layers.animated->addSublayer(layers.outline);
    layers.animated->addSublayer(layers.content);

    layers.back->setOpacity(settings.alpha);
    castShadow(*layers.back, settings, size.width / stored.width);
    if (settings.outlineEnabled) addOutline(*layers.outline, settings, picture, canvasPicture, stored);

    if (settings.subtitles) {
        addSubtitles(*layers.content, model);
    } else {
        showPicture(*layers.content, picture, element.item);
    }
    if (const auto sticker = as<Sticker>(element.item.get()); sticker && isMoving(picture))
        playFrames(*layers.content, imageAnimation(as<ZqAnimatedImage>(picture), 1, 1), *sticker);
    layers.content->setTimeOffset(-settings.startTime->seconds());
    roundCorners(*layers.content, settings.cornerRadius, size);
    const auto mask = make<CAShapeLayer>();
    if (!settings.maskIsHidden && shapeMask(*mask, settings.mask, size, settings.maskIsInverted)) {
        mask->setTransform(maskTransform(settings.maskTransform, stored, size));
        layers.content->setMask(mask);
    }
    return layers;
}

} // namespace

Ref<UIView> exportView(const Ref<EditorPreviewModel>& element, const CGRect& frame, double canvasScale,
                       double renderScale) {
    const ItemAdditionalInfo& settings = *element->additionalInfo.get();
    const ExportLayers layers = exportLayers(element, frame.width() * renderScale);
    settings.addExportAnimations(*layers.animated, layers.animated->bounds());

    // As large as on the canvas, and then enlarged: so glass, whose blur is measured on the canvas, looks the same.
    const DecomposedTransform parts = decomposed(element->transform);
    const double zoom = parts.scale[0] > 0 ? parts.scale[0] * canvasScale : 1;
    const auto view = make<UIView>(CGRect({}, frame.size * (1 / zoom)));
    const CGSize pictureSize = layers.back->bounds().size;
    const double fitting = pictureSize.width > 0 ? view->bounds().width() / pictureSize.width : 1;
    layers.back->setAnchorPoint({0, 0});
    layers.back->setPosition({0, 0});
    layers.back->setTransform(CATransform3D::scale(fitting, fitting, 1));

    const auto glass = settings.glassinessInfo.get();
    if (glass->isActive() && !settings.subtitles) {
        const auto pane = make<UIBackdropView>();
        const auto holder = make<UIView>(view->bounds());
        pane->setFrame(view->bounds());
        roundCorners(*pane->layer(), settings.cornerRadius, pane->bounds().size);
        holder->addSubview(pane);
        showGlass(*pane, *holder, glass, layers.back);
        view->addSubview(holder);
    } else {
        view->layer()->addSublayer(layers.back);
    }

    CATransform3D perspective;
    perspective.m34 = elementPerspective / canvasScale;
    view->setCenter(center(frame));
    view->setTransform3D(rotated(perspective, parts.rotation).scaledBy(zoom, zoom, 1));
    view->layer()->setCompositingFilter(compositingFilter(*settings.compositionFilter.get()));
    settings.addExportOpacityGate(*view->layer());
    return view;
}

Ref<UIView> makeStandaloneImageView(const Ref<EditorPreviewModel>& element) {
    const ExportLayers layers = exportLayers(element, 0);
    const auto view = make<UIView>(layers.back->bounds());
    view->layer()->addSublayer(layers.back);
    return view;
}
