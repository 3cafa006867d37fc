#include "Vantile/toolbars/SmallColorCell.h"

#include "PellamFoundation/Rects.h"
#include "gradients/GradientLayers.h"
#include "gradients/colorName.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double edge = 0.5, ringWidth = 5, gapWidth = 2, signSize = 22;
constexpr double light = 0.9;

Ref<UIImage> imageOf(SmallColorCell::Role role) {
    switch (role) {
    case SmallColorCell::Role::none:
        return UIImage::named(u"clearColorIcon"_s);
    case SmallColorCell::Role::picker:
        return UIImage::named(u"pasteColorIcon"_s);
    case SmallColorCell::Role::eyedropper:
        return UIImage::named(u"eyedropperIcon"_s);
    case SmallColorCell::Role::swatch:
        return nullptr;
    }
    return nullptr;
}

} // namespace

SmallColorCell::SmallColorCell(const CGRect& frame)
    : UICollectionViewCell(frame)
    , disc(make<UIView>())
    , ring(make<UIView>())
    , gap(make<UIView>())
    , sign(make<UIImageView>()) {
    disc->setClipsToBounds(true);
    disc->layer()->setBorderColor(UIColor::gray(1, 0.18));
    ring->layer()->setBorderColor(UIColor::white());
    ring->layer()->setBorderWidth(ringWidth);
    ring->setHidden(true);
    gap->layer()->setBorderColor(UIColor::named(u"toolbarBackgroundColor"_s));
    gap->layer()->setBorderWidth(gapWidth);
    ring->addSubview(gap);
    sign->setTintColor(UIColor::white());
    sign->setContentMode(UIViewContentMode::scaleAspectFit);
    for (const Ref<UIView>& view : {disc, ring, Ref<UIView>(sign)})
        contentView()->addSubview(view);
}

void SmallColorCell::show(Role role, const Gradient& gradient) {
    if (color) std::exchange(color, nullptr)->removeFromSuperlayer();
    disc->setBackgroundColor(role == Role::swatch ? UIColor::clear() : UIColor::named(u"toolbarItemBackgroundColor"_s));
    disc->layer()->setBorderWidth(role == Role::swatch ? edge : 0);
    if (role == Role::swatch) color = gradientLayer(gradient.type, gradient.color);
    if (color) disc->layer()->insertSublayer(color, 0);
    const UIColor& tone = gradient.color;
    gap->setHidden(role != Role::swatch || gradient.type != GradientType::color ||
                   std::min({tone.red(), tone.green(), tone.blue()}) < light);
    sign->setImage(imageOf(role));
    tellsName = role != Role::swatch;
    setAccessibilityLabel(role == Role::none         ? u"no color"_s
                          : role == Role::picker     ? u"color wheel"_s
                          : role == Role::eyedropper ? u"eyedropper"_s
                                                     : colorName(gradient));
    setNeedsLayout();
}

void SmallColorCell::setSelected(bool isSelected) {
    UICollectionViewCell::setSelected(isSelected);
    ring->setHidden(!isSelected);
}

void SmallColorCell::layoutSubviews() {
    const double side = std::min(bounds().width(), bounds().height());
    const CGRect room = centered({0, 0, side, side}, ::center(bounds()));
    disc->setFrame(room);
    ring->setFrame(room);
    gap->setFrame(ring->bounds().insetBy(ringWidth, ringWidth));
    for (const Ref<UIView>& view : {disc, ring, gap})
        view->layer()->setCornerRadius(view->bounds().width() / 2);
    if (color) color->setFrame(disc->bounds());
    sign->setFrame(room.insetBy((side - signSize) / 2, (side - signSize) / 2));
}
