#include "Vantile/toolbars/AnimationKind.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewContentView.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

namespace {

bool isCaptions(const PreviewView& view) {
    const auto* element = dynamic_cast<const PreviewContentView*>(&view);
    return element && element->model->additionalInfo->subtitles.get();
}

} // namespace

std::span<const AnimationKind> animationKinds(const PreviewView& view) {
    using Part = AnimationPreview::Part;
    static const AnimationKind kinds[]{
        {"smallToolbarAnimationIn", inEffects, &BaseAdditionalInfo::animationIn,
         &BaseAdditionalInfo::animationInDuration, Part::entrance},
        {"smallToolbarAnimationOut", outEffects, &BaseAdditionalInfo::animationOut,
         &BaseAdditionalInfo::animationOutDuration, Part::exit},
        {"smallToolbarAnimationLoop", loopEffects, &BaseAdditionalInfo::animationLoop, nullptr, Part::between},
    };
    return isCaptions(view) ? std::span(kinds).last(1) : kinds;
}

QString title(AnimationEffect effect) {
    return effect == AnimationEffect::none ? localized("viewer.tip_none")
                                           : localized(u"animation."_s + rawValue(effect));
}

Ref<UIImage> animationSample(const PreviewView& view) {
    // Captions have no picture of their own: each moment of the film has other words.
    if (isCaptions(view)) return UIImage::system(u"captions.bubble"_s, {.pointSize = 28});
    const auto* element = dynamic_cast<const PreviewContentView*>(&view);
    const Ref<UIImage> picture = element && view.hasContentPreview() ? element->model->thumbnailFinalImage() : nullptr;
    return picture ? picture : UIImage::system(u"star"_s, {.pointSize = 28});
}
