/*
 * Builds the stack of layers for one word and keeps its glass and its mixing in step. The picture
 * serves twice: as the mask that cuts the content into its shape and, while there is no blur, as
 * the content itself. The filter of the overlay depends on both the blur and the tint, so
 * setGlassiness ends in setTint with the tint remembered from before.
 */
#include "Vantile/subtitles/pictures/SubtitleLayer.h"

#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/rendering/UIBackdropView.h"
#include "Vantile/subtitles/pictures/SubtitleRowLayer.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

SubtitleLayer::SubtitleLayer(const Ref<UIImage>& image, bool isRightToLeft)
    : image(image)
    , backdropView(make<UIBackdropView>())
    , segmentLayerContent(backdropView->layer()) {
    segmentOverlayLayer->setColors({UIColor::white(), UIColor::gray(0.5)});
    // The two colours meet within the first hundredth of the width, so the edge is nearly sharp:
    // on a word 200 wide it takes 2.
    segmentOverlayLayer->setLocations({0, 0.01});
    segmentOverlayLayer->setStartPoint({isRightToLeft ? 1.0 : 0.0, 0.5});
    segmentOverlayLayer->setEndPoint({isRightToLeft ? 0.0 : 1.0, 0.5});

    segmentLayerMask->setContents(image->cgImage());
    segmentLayerContent->name = u"contentLayer"_s;
    segmentLayerContent->setMask(segmentLayerMask);
    segmentLayerContent->addSublayer(segmentOverlayLayer);

    shadowLayer->setShadowColor(UIColor::white());
    shadowLayer->setShadowRadius(10);
    shadowLayer->addSublayer(segmentLayerContent);
    addSublayer(backgroundLayer);
    addSublayer(shadowLayer);

    setGlassiness(make<GlassinessInfo>());
    setFrame({{}, image->size()});
}

SubtitleLayer::~SubtitleLayer() = default;

void SubtitleLayer::setFrame(const CGRect& frame) {
    CALayer::setFrame(frame);
    layoutSubtitleBackground(*backgroundLayer, frame.size);
    // These lie in the space of the word, so they start at its origin and take just its size. The
    // mask must follow too, or it would cut the word to its old size.
    for (const Ref<CALayer>& layer :
         {shadowLayer, segmentLayerContent, Ref<CALayer>(segmentOverlayLayer), segmentLayerMask})
        layer->setFrame({{}, frame.size});
}

void SubtitleLayer::setTint(const std::optional<Gradient>& tint) {
    tintColor = tint;
    const auto mixing = tint ? CompositionFilterInfo::from(tint->blendMode) : std::nullopt;
    segmentOverlayLayer->setCompositingFilter(blurEnabled ? u"screenBlendMode"_s
                                              : mixing    ? rawValue(*mixing)
                                                          : QString());
}

void SubtitleLayer::setGlassiness(const Ref<GlassinessInfo>& info) {
    blurEnabled = info->isActive();
    backdropView->setGlassinessInfo(info);
    segmentLayerContent->setContents(blurEnabled ? nullptr : image->cgImage());
    // The filter was chosen for the former blur, so it is chosen again.
    setTint(tintColor);
}

void SubtitleLayer::apply(const SubtitleLayerAnimation& animation) {
    replaceAnimation(*this, animation.baseAnimation);
    replaceAnimation(*backgroundLayer, animation.backgroundAnimation);
    replaceAnimation(*segmentLayerContent, animation.contentAnimation);
    replaceAnimation(*segmentOverlayLayer, animation.overlayAnimation);
    replaceAnimation(*shadowLayer, animation.shadowAnimation);
}
