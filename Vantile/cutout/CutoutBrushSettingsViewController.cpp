/*
 * Builds a scrolling strip of brush kinds above two sliders and passes what is chosen there on
 * through callbacks. The strip asks this object for its cells, which read kind and color, so both
 * must be up to date before reloadData(). Values from outside come in through show(); taps leave
 * through didSelectItem() and slider moves through the function that slider() was given.
 */
#include "Vantile/cutout/CutoutBrushSettingsViewController.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/cutout/BrushCell.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/ui/UICollectionViewFlowLayout.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double top = 32, margin = 16, gap = 6, stripHeight = 96, sliderHeight = 84;
constexpr CGSize cellSize{72, 92};
const QString identifier = u"BrushCell"_s;

} // namespace

CutoutBrushSettingsViewController::CutoutBrushSettingsViewController(BrushKind kind, const UIColor& color, double size,
                                                                     double flow)
    : kind(kind)
    , color(color)
    , initialSize(size)
    , initialFlow(flow) {}

void CutoutBrushSettingsViewController::viewDidLoad() {
    row = make<UICollectionViewFlowLayout>();
    row->setScrollDirection(UICollectionViewFlowLayout::ScrollDirection::horizontal);
    row->setItemSize(cellSize);
    row->setMinimumLineSpacing(gap);
    row->setSectionInset({0, margin, 0, margin});
    strip = make<components::FadingCollectionView>(CGRect(), row);
    strip->setLeftToRight(true);
    strip->showsHorizontalScrollIndicator = false;
    strip->registerCell<BrushCell>(identifier);
    strip->dataSource = this;
    strip->delegate = this;

    // y runs down the view as parts are placed: the strip starts at 32, the size slider at 32 + 96
    // + 6 = 134 and the flow slider at 134 + 84 + 6 = 224, so the last one ends at 308. The order
    // of the place() calls is the order on the screen.
    double y = top;
    const auto place = [&](const Ref<UIView>& part, double height, double sides) {
        part->pin(Anchor::left, sides);
        part->pin(Anchor::right, -sides);
        part->pin(Anchor::top, y);
        part->pin(Anchor::height, height);
        view()->addSubview(part);
        y += height + gap;
    };
    place(strip, stripHeight, 0);
    sizeSlider = slider("removebg.size", 5, 120, initialSize, 1, onSize);
    sizeSlider->on(UIControlEvents::editingDidEnd, [this] {
        if (onSizeChosen) onSizeChosen();
    });
    place(sizeSlider, sliderHeight, margin);
    flowSlider = slider("removebg.flow", 0.05, 1, initialFlow, 100, onFlow);
    place(flowSlider, sliderHeight, margin);
}

// All kinds are seen at once where that makes them only a little narrower.
void CutoutBrushSettingsViewController::viewDidLayoutSubviews() {
    constexpr double narrowest = 52, closest = 2;
    const double count = double(MaskableView::brushKinds.size());
    // Five kinds in a width of 360 would give (360 - 12 - 4 × 2) / 5 = 68, which lies between 52
    // and 72, so the cells shrink to 68 and all are in sight. At 72 or more they keep their full
    // width, and below 52 they do too and the strip scrolls.
    const double fitting = (view()->bounds().width() - 2 * gap - (count - 1) * closest) / count;
    const bool fits = fitting >= narrowest && fitting < cellSize.width;
    row->setItemSize({fits ? std::floor(fitting) : cellSize.width, cellSize.height});
    row->setMinimumLineSpacing(fits ? closest : gap);
    const double side = fits ? gap : margin;
    row->setSectionInset({0, side, 0, side});
    strip->setFadeTop(side);
    strip->setFadeBottom(side);
}

void CutoutBrushSettingsViewController::show(BrushKind shown, const UIColor& next, double size, double flow) {
    kind = shown;
    color = next;
    // Without views there is nothing to reload; the kind and color stored above are what the first
    // cells will show.
    if (!strip) return;
    strip->reloadData();
    sizeSlider->value = size;
    flowSlider->value = flow;
}

Ref<BigSlider> CutoutBrushSettingsViewController::slider(const char* title, double lowest, double highest, double value,
                                                         double multiplier, std::function<void(double)>& report) {
    const auto slider = make<BigSlider>();
    slider->title = localized(QString::fromLatin1(title));
    slider->minValue = lowest;
    slider->maxValue = highest;
    slider->value = value;
    slider->valueMultiplier = multiplier;
    // Rounds down to whole steps for display only: a size of 50.7 reads 50, and a flow of 0.579
    // becomes 57 and reaches percentText() as 0.57.
    slider->valueDescription = [multiplier](double value) {
        // 0.57 × 100 is a little less than 57.
        const double whole = std::floor(value * multiplier + 1e-6);
        return multiplier == 1 ? QString::number(int(whole)) : percentText(whole / multiplier);
    };
    // report is one of this object's own members, held by reference, so a callback assigned after
    // the slider was built is still found. The slider is held as a plain pointer, because a Ref
    // inside its own handler would keep it alive for good.
    slider->on(UIControlEvents::valueChanged, [&report, slider = slider.get()] {
        if (report) report(slider->value);
    });
    return slider;
}

int CutoutBrushSettingsViewController::numberOfItems(UICollectionView&, int) {
    return int(MaskableView::brushKinds.size());
}

Ref<UICollectionViewCell> CutoutBrushSettingsViewController::cellForItem(UICollectionView& list, IndexPath item) {
    const auto cell = list.dequeueReusableCell<BrushCell>(identifier);
    const BrushKind shown = MaskableView::brushKinds[std::size_t(item.item)];
    cell->show(shown, color, shown == kind);
    return cell;
}

void CutoutBrushSettingsViewController::didSelectItem(UICollectionView& list, IndexPath item) {
    // The former kind tells a first tap on the color brush, which only selects it, from a second
    // one, which asks for the picker. That request comes last, as its receiver may dismiss this
    // controller.
    const BrushKind before = std::exchange(kind, MaskableView::brushKinds[std::size_t(item.item)]);
    if (onBrushKind) onBrushKind(kind);
    list.reloadData();
    if (kind == BrushKind::color && before == kind && onRequestColorPicker) onRequestColorPicker();
}
