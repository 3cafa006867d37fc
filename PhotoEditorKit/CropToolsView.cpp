/*
 * Shows a centred row of tiles, one for each crop axis, and keeps track of which is chosen and
 * what value each has. Every change of selection, value or scrubbing is stored first and then
 * shown by a refresh of all tiles, so no tile holds state of its own that could differ. Only taps
 * are reported through the callbacks; selecting from code stays silent.
 */
#include "PhotoEditorKit/CropToolsView.h"

#include "PhotoEditorKit/RingTile.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIControl.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double tileSize = 52, spacing = 28, largestAngle = 45;

const char* symbol(CropAxis axis) {
    switch (axis) {
    case CropAxis::straighten:
        return "rectangle.portrait.rotate";
    case CropAxis::vertical:
        return "trapezoid.and.line.vertical";
    default:
        return "trapezoid.and.line.horizontal";
    }
}

} // namespace

QString title(CropAxis axis) {
    switch (axis) {
    case CropAxis::straighten:
        return photoEditorText(u"Straighten"_s);
    case CropAxis::vertical:
        return photoEditorText(u"Vertical"_s);
    default:
        return photoEditorText(u"Horizontal"_s);
    }
}

class CropToolsView::Tile final : public UIControl {
public:
    explicit Tile(CropAxis axis)
        : icon(UIImage::system(QString::fromLatin1(symbol(axis)),
                               symbolBox(RingTile::iconSize, UIImageSymbolWeight::regular)))
        , ring(make<RingTile>()) {
        addSubview(ring);
        setAccessibilityLabel(title(axis));
    }

    void show(double value, bool isSelected, bool showsValue) {
        ring->show({.icon = icon,
                    .value = value,
                    .fullValue = largestAngle,
                    .isSelected = isSelected,
                    .showsValue = showsValue});
    }
    void layoutSubviews() override { ring->setFrame(bounds()); }

private:
    const Ref<UIImage> icon;
    const Ref<RingTile> ring;
};

CropToolsView::CropToolsView() {
    // Tiles, values and axes share one index, so the order of CropAxis is also the order on the
    // screen, and another axis needs larger arrays.
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        const auto axis = CropAxis(i);
        tiles[i] = make<Tile>(axis);
        tiles[i]->on(UIControlEvents::touchUpInside, [this, axis] {
            // This must be read before select() changes the chosen axis, or each tap would look
            // like a repeated one.
            const bool isSame = axis == chosen;
            select(axis);
            if (const auto& told = isSame ? onReselect : onSelect) told();
        });
        addSubview(tiles[i]);
    }
    refresh();
}

void CropToolsView::select(CropAxis axis) {
    chosen = axis;
    // A newly chosen tile shows its icon until the ruler moves again.
    isScrubbing = false;
    refresh();
}

void CropToolsView::setValue(CropAxis axis, double value) {
    values[std::size_t(axis)] = value;
    refresh();
}

void CropToolsView::setScrubbing(bool isMoving) {
    isScrubbing = isMoving;
    refresh();
}

void CropToolsView::refresh() {
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        const bool isSelected = CropAxis(i) == chosen;
        tiles[i]->show(values[i], isSelected, isSelected && isScrubbing);
    }
}

void CropToolsView::layoutSubviews() {
    const double count = double(tiles.size()), step = tileSize + spacing;
    // The last tile has no gap after it, so one spacing is given back. Three tiles take 3 * 80 -
    // 28 = 212, which in a width of 390 leaves 89 on either side.
    double x = (bounds().width() - count * step + spacing) / 2;
    for (const auto& tile : tiles) {
        tile->setFrame({x, (bounds().height() - tileSize) / 2, tileSize, tileSize});
        x += step;
    }
}
