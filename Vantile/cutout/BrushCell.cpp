/*
 * Draws one choice of brush: a rounded surface with a preview, a title below and a gear in the
 * corner. The constructor sets what stays the same, show() sets what depends on the brush and the
 * choice, and layoutSubviews() places the parts from the cell's width.
 */
#include "Vantile/cutout/BrushCell.h"

#include "Vantile/cutout/brushPreview.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// The parts need 64 + 6 + 14 = 84 points of height, whatever the cell's own height is.
constexpr double margin = 4, surfaceHeight = 64, swatchSize = 52, gap = 6, labelHeight = 14;
constexpr double badgeSize = 14, badgeMargin = 5;

} // namespace

BrushCell::BrushCell()
    : surface(make<UIView>())
    , swatch(make<UIImageView>())
    , settingsBadge(make<UIImageView>(UIImage::system(u"gearshape.fill"_s, {12, UIImageSymbolWeight::semibold})))
    , label(make<UILabel>()) {
    const UIColor accent = UIColor::named(u"premium_subtitles"_s);
    surface->layer()->setCornerRadius(14);
    surface->layer()->setBorderColor(accent);
    swatch->setContentMode(UIViewContentMode::scaleAspectFit);
    settingsBadge->setContentMode(UIViewContentMode::scaleAspectFit);
    settingsBadge->setTintColor(accent);
    label->setFont(UIFont::system(11, UIFont::Weight::medium));
    label->setTextAlignment(NSTextAlignment::center);
    label->setAdjustsFontSizeToFitWidth(true);
    label->setMinimumScaleFactor(0.8);
    // The surface goes in first, so that the preview and the gear lie above it.
    for (const Ref<UIView>& part : std::initializer_list<Ref<UIView>>{surface, swatch, settingsBadge, label})
        contentView()->addSubview(part);
}

// Each call sets both the chosen and the unchosen look in full, so a reused cell keeps nothing
// from its former brush.
void BrushCell::show(MaskableView::BrushKind kind, const UIColor& color, bool isOn) {
    swatch->setImage(brushPreview(kind, color));
    settingsBadge->setHidden(!isOn || kind != MaskableView::BrushKind::color);
    label->setText(MaskableView::title(kind));
    label->setTextColor(UIColor::gray(1, isOn ? 1 : 0.6));
    surface->layer()->setBorderWidth(isOn ? 2 : 0);
    surface->setBackgroundColor(UIColor::gray(1, isOn ? 0.18 : 0.1));
}

void BrushCell::layoutSubviews() {
    UICollectionViewCell::layoutSubviews();
    const double width = contentView()->bounds().width();
    surface->setFrame({margin, 0, width - 2 * margin, surfaceHeight});
    // A width of 80 leaves 66, so the swatch keeps its 52; a width of 60 leaves 46, and the swatch
    // shrinks to that and stays centred.
    const double side = std::min(swatchSize, width - 2 * margin - gap);
    swatch->setFrame({(width - side) / 2, (surfaceHeight - side) / 2, side, side});
    settingsBadge->setFrame({width - margin - badgeMargin - badgeSize, badgeMargin, badgeSize, badgeSize});
    label->setFrame({0, surfaceHeight + gap, width, labelHeight});
}
