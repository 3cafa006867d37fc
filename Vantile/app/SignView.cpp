#include "Vantile/app/SignView.h"

#include "PellamFoundation/HexColors.h"
#include "platform/layers/CAShapeLayer.h"

#include <numbers>

namespace {

constexpr CGSize wholeSize{134, 124};
// Where both pages stand.
constexpr CGPoint foot{67, 115};
constexpr double lean = 20 * std::numbers::pi / 180;

// To the left with -1, to the right with 1.
Ref<CAShapeLayer> page(double side, unsigned color) {
    const auto page = make<CAShapeLayer>();
    page->setPath(CGPath::roundedRect({-25, -114, 50, 114}, 16));
    page->setFillColor(rgb(color));
    page->setPosition({foot.x + side * 6, foot.y});
    page->setTransform(CATransform3D::rotation(side * lean, 0, 0, 1));
    return page;
}

} // namespace

SignView::SignView(double height)
    : UIView({0, 0, height * wholeSize.width / wholeSize.height, height}) {
    const auto sign = make<CALayer>();
    sign->addSublayer(page(-1, 0x57514A));
    sign->addSublayer(page(1, 0x7A7369));
    // What both pages share: the right one once more, seen through the left one.
    const auto lamp = make<CALayer>();
    lamp->addSublayer(page(1, 0xFFDE54));
    lamp->setMask(page(-1, 0));
    sign->addSublayer(lamp);
    sign->setTransform(CATransform3D::scale(height / wholeSize.height, height / wholeSize.height, 1));
    layer()->addSublayer(sign);
}
