#include "Vantile/toolbars/EffectCell.h"

#include "Vantile/rendering/UIBackdropView.h"
#include "Vantile/toolbars/effectSample.h"
#include "animated-image/ZqAnimatedImageView.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UITapGestureRecognizer.h"

EffectCell::EffectCell()
    : backdropView(make<UIBackdropView>())
    , picture(make<UIImageView>()) {
    constexpr double radius = 16;
    setClipsToBounds(true);
    layer()->setCornerRadius(radius);
    setBackgroundColor(UIColor::named(QStringLiteral("toolbarItemBackgroundColor")));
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

void EffectCell::setImage(const Ref<UIImage>& image, bool isSign) {
    picture->setContentMode(isSign ? UIViewContentMode::center : sampleMode(image));
    picture->setImage(image);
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
    backdropView->setFrame(bounds());
    if (effectImageView) effectImageView->setFrame(bounds());
}
