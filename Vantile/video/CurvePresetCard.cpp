/*
 * Shows one curve preset as a small tile with its title below, acting as a control that can be
 * chosen. The constructor builds all parts at once, and the preset, fixed from then on, decides
 * which are seen: the glyph only for custom, the bar only for linear. Layout places the parts and
 * draws the curve anew, while selection and slope change only the tile's border and the bar's
 * rotation.
 */
#include "Vantile/video/CurvePresetCard.h"

#include "Vantile/video/SpeedCurveEditorView.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double leastWidth = 56, glyphSize = 26, barHeight = 2.8, nameGap = 4, nameHeight = 14;

} // namespace

CurvePresetCard::CurvePresetCard(CurvePreset preset)
    : preset(preset)
    , tile(make<UIView>())
    , lineBar(make<UIView>())
    , glyph(make<UIImageView>(
          UIImage::system(u"slider.horizontal.3"_s, {.pointSize = 17, .weight = UIImageSymbolWeight::medium})))
    , curveLayer(make<CAShapeLayer>())
    , name(make<UILabel>()) {
    // Touches pass through the tile, so that they land on the control itself.
    tile->setUserInteractionEnabled(false);
    tile->setBackgroundColor(UIColor::gray(1, 0.08));
    tile->layer()->setCornerRadius(10);
    tile->layer()->setBorderColor(UIColor::named(u"pellamAccent"_s));
    glyph->setContentMode(UIImageView::ContentMode::scaleAspectFit);
    glyph->setTintColor(UIColor::white());
    glyph->setHidden(preset != CurvePreset::custom);
    lineBar->setBackgroundColor(UIColor::white());
    lineBar->layer()->setCornerRadius(barHeight / 2);
    lineBar->setHidden(preset != CurvePreset::linear);
    curveLayer->setFillColor(UIColor::clear());
    curveLayer->setStrokeColor(UIColor::named(u"systemYellow"_s));
    curveLayer->setStroke({.lineWidth = 2, .cap = LineCap::round, .join = LineJoin::round});
    name->setText(title(preset));
    name->setFont(UIFont::system(11, UIFont::Weight::medium));
    name->setTextAlignment(NSTextAlignment::center);
    name->setTextColor(UIColor::white());
    addSubview(tile);
    tile->addSubview(glyph);
    tile->addSubview(lineBar);
    tile->layer()->addSublayer(curveLayer);
    addSubview(name);
}

void CurvePresetCard::setSelected(bool isSelected) {
    UIControl::setSelected(isSelected);
    tile->layer()->setBorderWidth(isSelected ? 2 : 0);
}

void CurvePresetCard::setSlope(double angle) {
    lineBar->setTransform(CGAffineTransform::rotation(angle));
}

QString CurvePresetCard::accessibilityLabel() const {
    return name->text();
}

// The height is always 52 + 4 + 14 = 70. The width follows the title but doesn't fall below 56.
CGSize CurvePresetCard::intrinsicContentSize() const {
    return {std::max(name->intrinsicContentSize().width, leastWidth), tileSize + nameGap + nameHeight};
}

void CurvePresetCard::layoutSubviews() {
    UIControl::layoutSubviews();
    const double width = bounds().width();
    // A wide title leaves the tile centred: at a width of 80 it starts at (80 - 52) / 2 = 14.
    tile->setFrame({(width - tileSize) / 2, 0, tileSize, tileSize});
    glyph->setFrame({(tileSize - glyphSize) / 2, (tileSize - glyphSize) / 2, glyphSize, glyphSize});
    // Bounds and centre are set instead of the frame, because the bar may be rotated by setSlope,
    // and a frame means nothing reliable under a transform.
    lineBar->setBounds({0, 0, glyphSize, barHeight});
    lineBar->setCenter({tileSize / 2, tileSize / 2});
    name->setFrame({0, tileSize + nameGap, width, nameHeight});
    curveLayer->setPath(curve());
}

CGPath CurvePresetCard::curve() const {
    constexpr int steps = 40;
    // Leaves 36 by 28 points, from (8, 12) to (44, 40). Normal speed has a height of about 0.59,
    // so it lies at y = 40 - 28 * 0.59, about 23.5.
    const CGRect area = CGRect(0, 0, tileSize, tileSize).insetBy(8, 12);
    // Custom has no points here, which ends the loop below before its first step and leaves the
    // path empty.
    const auto points = preset == CurvePreset::custom ? std::vector<SpeedCurvePoint>() : curvePoints(preset);
    CGPath path;
    for (int i = 0; i <= steps && !points.empty(); ++i) {
        const double position = double(i) / steps;
        const CGPoint place{area.minX() + position * area.width(),
                            area.maxY() -
                                area.height() * SpeedCurveEditorView::heightOf(speedCurveSpeed(points, position))};
        i == 0 ? path.move(place) : path.addLine(place);
    }
    return path;
}
