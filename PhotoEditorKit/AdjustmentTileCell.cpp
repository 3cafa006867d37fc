#include "PhotoEditorKit/AdjustmentTileCell.h"

#include "PhotoEditorKit/photoEditorText.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGGradient.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/symbolBox.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <numbers>

namespace {

constexpr double circleSize = 56, lineWidth = 2, iconSize = 24;
constexpr double disabledAlpha = 0.4;

// All colours in a disc; with stripes for vibrance, which spares those that are strong already.
Ref<UIImage> rainbow(bool isStriped) {
    const auto draw = [&](CGContext& context) {
        context.clip(CGPath::oval({0, 0, iconSize, iconSize}));
        CGGradient colors;
        for (int hue = 0; hue <= 48; ++hue)
            colors.colors.push_back(UIColor::hsb(hue / 48.0 * 0.82, 0.95, 1));
        const CGPoint left{0, iconSize / 2}, right{iconSize, iconSize / 2};
        context.drawLinearGradient(colors, isStriped ? left : right, isStriped ? right : left);
        if (!isStriped) return;
        context.setShouldAntialias(false);
        for (double x = 1; x <= iconSize - 2; x += 2)
            context.clear({x, 0, 1, iconSize});
    };
    return UIGraphicsImageRenderer({iconSize, iconSize}).image(draw)->withRenderingMode(
        UIImageRenderingMode::alwaysOriginal);
}

Ref<UIImage> iconOf(AdjustmentKind kind) {
    if (kind == AdjustmentKind::saturation) {
        static const Ref<UIImage> plain = rainbow(false);
        return plain;
    }
    if (kind == AdjustmentKind::vibrance) {
        static const Ref<UIImage> striped = rainbow(true);
        return striped;
    }
    return UIImage::system(icon(kind), symbolBox(iconSize, UIImageSymbolWeight::regular));
}

int signOf(double value) {
    return value > 0.001 ? 1 : value < -0.001 ? -1 : 0;
}

UIColor yellow() {
    return UIColor::named(QStringLiteral("systemYellow"));
}

} // namespace

AdjustmentTileCell::AdjustmentTileCell()
    : surface(make<CAShapeLayer>())
    , track(make<CAShapeLayer>())
    , progress(make<CAShapeLayer>())
    , icon(make<UIImageView>())
    , number(make<UILabel>()) {
    for (const auto& part : {surface, track, progress}) {
        part->setFillColor({});
        contentView()->layer()->addSublayer(part);
    }
    track->setStrokeColor(UIColor::gray(1, 0.18));
    track->setStroke({.lineWidth = lineWidth});
    progress->setStroke({.lineWidth = lineWidth, .cap = LineCap::round});
    icon->setContentMode(UIViewContentMode::scaleAspectFit);
    number->setTextAlignment(NSTextAlignment::center);
    number->setFont(UIFont::system(15, UIFont::Weight::light));
    contentView()->addSubview(icon);
    contentView()->addSubview(number);
}

void AdjustmentTileCell::layoutSubviews() {
    const CGRect all = contentView()->bounds();
    const CGRect circle{all.midX() - circleSize / 2, all.midY() - circleSize / 2, circleSize, circleSize};
    surface->setPath(CGPath::oval(circle.insetBy(1, 1)));
    track->setPath(CGPath::oval(circle.insetBy(lineWidth / 2, lineWidth / 2)));
    const double margin = (circleSize - iconSize) / 2;
    icon->setFrame(circle.insetBy(margin, margin));
    number->setFrame(circle);
    drawRing();
}

void AdjustmentTileCell::drawRing() {
    if (!shown) return;
    constexpr double top = -std::numbers::pi / 2, turn = 2 * std::numbers::pi;
    const bool isLess = shown->value < 0;
    const CGRect all = contentView()->bounds();
    CGPath ring;
    ring.addArc({all.midX(), all.midY()}, (circleSize - lineWidth) / 2, top, isLess ? top - turn : top + turn, !isLess);
    progress->setPath(ring);
}

void AdjustmentTileCell::show(const Contents& next) {
    if (shown == next) return;
    shown = next;
    const auto& [kind, value, isSelected, isEnabled, showsValue, isAutoOn] = next;
    const bool isAuto = kind == AdjustmentKind::auto_;
    const int sign = signOf(value);

    drawRing();
    progress->setStrokeEnd(isAuto || !isEnabled || sign == 0 ? 0 : std::min(std::abs(value) / 100, 1.0));
    progress->setStrokeColor(sign > 0 ? yellow() : UIColor::gray(0.78));
    surface->setFillColor(isSelected || (isAuto && isAutoOn) ? UIColor::gray(1, 0.14) : UIColor());

    number->setHidden(!showsValue);
    icon->setHidden(showsValue);
    number->setText(QString::number(int(std::round(value))));
    number->setTextColor(sign > 0 ? yellow() : sign < 0 ? UIColor::gray(0.78) : UIColor::white());
    icon->setImage(iconOf(kind));
    icon->setTintColor(isAuto && isAutoOn ? yellow() : UIColor::white());
    contentView()->setAlpha(isAuto || isEnabled ? 1 : disabledAlpha);
    setAccessibilityLabel(photoEditorText(title(kind)));
}
