/*
 * Sizes the ground behind a row and holds two helpers that other layers share.
 */
#include "Vantile/subtitles/pictures/SubtitleRowLayer.h"

using namespace Qt::StringLiterals;

SubtitleRowLayer::SubtitleRowLayer() {
    addSublayer(backgroundLayer);
}

void SubtitleRowLayer::setFrame(const CGRect& frame) {
    CALayer::setFrame(frame);
    layoutSubtitleBackground(*backgroundLayer, frame.size);
}

void SubtitleRowLayer::apply(const SubtitleRowAnimation& animation) {
    replaceAnimation(*this, animation.baseAnimation);
    replaceAnimation(*backgroundLayer, animation.backgroundAnimation);
}

void layoutSubtitleBackground(CALayer& background, CGSize words) {
    constexpr double margin = 5;
    // A negative inset widens: words 100 wide get a ground from -5 to 105, no higher than they
    // are.
    background.setFrame(CGRect({}, words).insetBy(-margin, 0));
    background.setCornerRadius(words.height / 6);
    background.setMasksToBounds(true);
}

void replaceAnimation(CALayer& layer, const Ref<CAAnimation>& animation) {
    // Removal comes first, so that a null animation still ends the one that ran.
    layer.removeAllAnimations();
    if (animation) layer.add(*animation, u"animation"_s);
}
