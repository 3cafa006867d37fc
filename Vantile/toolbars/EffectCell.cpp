#include "Vantile/toolbars/EffectCell.h"

#include "PellamFoundation/Images.h"
#include "Vantile/items/AnimationEffect.h"
#include "Vantile/rendering/UIBackdropView.h"
#include "Vantile/toolbars/EffectSamples.h"
#include "Vantile/toolbars/effectSample.h"
#include "animated-image/ZqAnimatedImageView.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAAnimation.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>
#include <limits>

using namespace Qt::StringLiterals;

namespace {

// Who comes stays for a while, and who goes was there before.
Ref<CAAnimation> sampleAnimation(AnimationEffect effect, const CGRect& bounds) {
    constexpr double rest = 1;
    Ref<CAAnimation> sample = makeAnimation(effect, bounds);
    if (std::ranges::count(loopEffects, effect) == 0) {
        if (std::ranges::count(outEffects, effect) > 0) sample->beginTime = rest;
        const auto withRest = make<CAAnimationGroup>();
        withRest->animations = {sample};
        withRest->duration = sample->duration + rest;
        sample = withRest;
    }
    sample->repeatCount = std::numeric_limits<double>::infinity();
    sample->beginTime = 1;
    return sample;
}

} // namespace

EffectCell::EffectCell()
    : backdropView(make<UIBackdropView>())
    , picture(make<UIImageView>()) {
    constexpr double radius = 16;
    setClipsToBounds(true);
    layer()->setCornerRadius(radius);
    setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
    picture->setTintColor(UIColor::white());
    backdropView->setHidden(true);
    backdropView->setUserInteractionEnabled(false);
    addSubview(picture);
    addSubview(backdropView);
    const auto tap = make<UITapGestureRecognizer>();
    tap->addAction(weakly(this, [](EffectCell& self, UIGestureRecognizer&) {
        if (const auto pressed = self.itemPressed) pressed();
    }));
    addGestureRecognizer(tap);
}

void EffectCell::setGround(const Ref<UIImage>& image, bool isSign) {
    constexpr double light = 0.7;
    setBackgroundColor(!isSign && isLostOnDark(image) ? UIColor::gray(light, 1)
                                                      : UIColor::named(u"toolbarItemBackgroundColor"_s));
}

void EffectCell::setImage(const Ref<UIImage>& image, bool isSign) {
    setGround(image, isSign);
    picture->setContentMode(isSign ? UIViewContentMode::center : sampleMode(image));
    picture->setImage(image);
}

void EffectCell::play(AnimationEffect effect, const Ref<UIImage>& image) {
    // Those of a panel get their places later.
    const double side = bounds().width() > 0 ? bounds().width() : EffectSamples::side;
    const bool isSign = image->size().width < side && image->size().height < side;
    picture->setContentMode(isSign ? UIViewContentMode::center : UIViewContentMode::scaleAspectFit);
    picture->setImage(image);
    setGround(image, isSign);
    moves = effect;
    setNeedsLayout();
}

void EffectCell::setMovingImage(const Ref<UIImage>& image) {
    if (!effectImageView) {
        effectImageView = make<ZqAnimatedImageView>();
        addSubview(effectImageView);
    }
    effectImageView->setImage(image);
}

void EffectCell::layoutSubviews() {
    picture->setFrame(bounds());
    if (moves && std::exchange(movesIn, bounds()) != bounds())
        picture->layer()->add(*sampleAnimation(*moves, bounds()), u"animation"_s);
    backdropView->setFrame(bounds());
    if (effectImageView) effectImageView->setFrame(bounds());
}
