/*
 * Builds a capsule-shaped cell from a blur, a white border and a title. updateAppearance() derives
 * the look from isSelected(), so it runs after construction, on each selection change and on
 * reuse.
 */
#include "Vantile/templates/TitleCell.h"

#include "platform/ui/UILabel.h"
#include "platform/ui/UIVisualEffectView.h"

TitleCell::TitleCell()
    : titleLabel(make<UILabel>())
    , blurEffectView(make<UIVisualEffectView>())
    , selectionView(make<UIView>()) {
    setClipsToBounds(true);
    titleLabel->setTextAlignment(NSTextAlignment::center);
    selectionView->layer()->setBorderColor(UIColor::white());
    selectionView->layer()->setBorderWidth(2);
    // The order is from back to front: the title is added last and lies above the blur and the
    // border.
    for (const Ref<UIView>& part : {Ref<UIView>(blurEffectView), selectionView, Ref<UIView>(titleLabel)}) {
        part->setFrame(contentView()->bounds());
        part->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
        contentView()->addSubview(part);
    }
    updateAppearance();
}

void TitleCell::setBackgroundColor(const UIColor& color) {
    UICollectionViewCell::setBackgroundColor(color);
    // Even a faint colour hides the blur; only an alpha of 0 shows it.
    blurEffectView->setHidden(color.alpha() > 0);
}

void TitleCell::setSelected(bool isSelected) {
    // The base class comes first, since updateAppearance() reads the state back through
    // isSelected().
    UICollectionViewCell::setSelected(isSelected);
    updateAppearance();
}

void TitleCell::prepareForReuse() {
    UICollectionViewCell::prepareForReuse();
    // Goes through the override above, so the blur is brought up to date along with the colour.
    setBackgroundColor({});
    updateAppearance();
}

void TitleCell::layoutSubviews() {
    UICollectionViewCell::layoutSubviews();
    // Half the height makes the ends round: a height of 40 gives a radius of 20. It is set at each
    // layout because the height can change.
    const double radius = bounds().height() / 2;
    layer()->setCornerRadius(radius);
    selectionView->layer()->setCornerRadius(radius);
}

void TitleCell::updateAppearance() {
    using Style = UIBlurEffect::Style;
    blurEffectView->setEffect(
        UIBlurEffect{isSelected() ? Style::systemUltraThinMaterialLight : Style::systemUltraThinMaterialDark});
    selectionView->setHidden(!isSelected());
    titleLabel->setTextColor(UIColor::white());
}
