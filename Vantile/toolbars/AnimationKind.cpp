#include "Vantile/toolbars/AnimationKind.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewContentView.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

std::span<const AnimationKind> animationKinds() {
    using Part = AnimationPreview::Part;
    static const AnimationKind kinds[]{
        {"smallToolbarAnimationIn", inEffects, &BaseAdditionalInfo::animationIn,
         &BaseAdditionalInfo::animationInDuration, Part::entrance},
        {"smallToolbarAnimationOut", outEffects, &BaseAdditionalInfo::animationOut,
         &BaseAdditionalInfo::animationOutDuration, Part::exit},
        {"smallToolbarAnimationLoop", loopEffects, &BaseAdditionalInfo::animationLoop, nullptr, Part::between},
    };
    return kinds;
}

QString title(AnimationEffect effect) {
    return effect == AnimationEffect::none ? localized("viewer.tip_none")
                                           : localized(u"animation."_s + rawValue(effect));
}

Ref<UIImage> animationSample(const PreviewView& view) {
    const auto* element = dynamic_cast<const PreviewContentView*>(&view);
    // Captions have no picture of their own: each moment of the film has other words.
    if (element && element->model->additionalInfo->subtitles.get())
        return UIImage::system(u"captions.bubble"_s, {.pointSize = 28});
    const Ref<UIImage> picture = element && view.hasContentPreview() ? element->model->thumbnailFinalImage() : nullptr;
    return picture ? picture : UIImage::system(u"star"_s, {.pointSize = 28});
}
