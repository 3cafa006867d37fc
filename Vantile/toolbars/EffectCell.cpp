#include "Vantile/toolbars/EffectCell.h"

#include "PellamFoundation/Images.h"
#include "Vantile/rendering/UIBackdropView.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>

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
    // What is long, as lines of text are, would lose most of itself.
    const double ratio = image ? aspectRatio(image) : 1;
    const bool isLong = std::max(ratio, 1 / ratio) > 2;
    picture->setContentMode(isSign   ? UIViewContentMode::center
                            : isLong ? UIViewContentMode::scaleAspectFit
                                     : UIViewContentMode::scaleAspectFill);
    picture->setImage(image);
}

void EffectCell::layoutSubviews() {
    picture->setFrame(bounds());
    backdropView->setFrame(bounds());
}
