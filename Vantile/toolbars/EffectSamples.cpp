#include "Vantile/toolbars/EffectSamples.h"

#include "Vantile/toolbars/EffectCell.h"
#include "Vantile/toolbars/base/CenteredSelectionScroller.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UIScrollView.h"

#include <algorithm>

namespace {

constexpr double margin = 16;

bool isGrid() {
    return UIScreen::main().isWide();
}

} // namespace

EffectSamples::EffectSamples()
    : row(make<CenteredSelectionScroller>())
    , grid(make<UIScrollView>())
    , ring(make<UIView>()) {
    constexpr double gap = 23, ringRadius = 20;
    row->setItemWidth(side);
    row->setItemHeight(side);
    row->setSpacing(gap);
    row->onSelectionChanged = weakly(this, [](EffectSamples& self, int next, bool isByHand) {
        if (!isByHand || next == self.index) return;
        self.index = next;
        if (self.chosen) self.chosen(next, true);
    });
    row->onRest = weakly(this, [](EffectSamples& self) {
        if (self.rests) self.rests();
    });
    ring->setUserInteractionEnabled(false);
    ring->layer()->setCornerRadius(ringRadius);
    ring->layer()->setBorderWidth(3);
    ring->layer()->setBorderColor(UIColor::white());
    grid->setAdjustsInsetForSafeArea(false);
    grid->addSubview(ring);
    addSubview(row);
    addSubview(grid);
}

EffectSamples::~EffectSamples() = default;

void EffectSamples::setSamples(std::vector<Ref<EffectCell>> samples) {
    for (const auto& old : std::exchange(cells, std::move(samples)))
        old->removeFromSuperview();
    for (std::size_t i = 0; i < cells.size(); ++i)
        cells[i]->itemPressed = weakly(this, [i](EffectSamples& self) { self.choose(int(i)); });
    row->setItems({cells.begin(), cells.end()});
    index = 0;
    setNeedsLayout();
}

void EffectSamples::select(int next) {
    index = next;
    row->selectItem(next, false);
    setNeedsLayout();
}

void EffectSamples::choose(int next) {
    if (next == index) return;
    index = next;
    if (!isGrid()) row->selectItem(next, true);
    setNeedsLayout();
    if (chosen) chosen(next, false);
}

double EffectSamples::placeIn(const UIView& panel, double below) {
    constexpr double gridTop = 112, aboveGrid = 32, rowTop = 55, belowRow = 214;
    const CGSize room = panel.bounds().size;
    if (isGrid()) {
        setFrame({0, gridTop + below, room.width, std::max(room.height - gridTop - below, 0.0)});
        return aboveGrid + below;
    }
    setFrame({0, rowTop + below, room.width, side + 20});
    return belowRow + below;
}

void EffectSamples::layoutSubviews() {
    UIControl::layoutSubviews();
    row->setHidden(isGrid());
    grid->setHidden(!isGrid());
    if (isGrid()) return layOutGrid();
    row->setFrame(bounds());
    if (cells.empty() || cells.front()->superview() != grid.get()) return;
    row->setItems({cells.begin(), cells.end()});
    row->selectItem(index, false);
}

void EffectSamples::layOutGrid() {
    constexpr double gap = 8, least = 100;
    const double width = bounds().width() - 2 * margin;
    columns = std::max(int((width + gap) / (least + gap)), 1);
    const double step = (width + gap) / columns;
    grid->setFrame(bounds());
    if (!cells.empty() && cells.front()->superview() != grid.get()) row->setItems({});
    CGRect last;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        if (cells[i]->superview() != grid.get()) grid->insertSubview(cells[i], 0);
        last = {margin + double(int(i) % columns) * step, gap + double(int(i) / columns) * step, step - gap,
                step - gap};
        cells[i]->setFrame(last);
    }
    grid->setContentSize({bounds().width(), last.maxY() + margin});
    const bool hasChosen = index >= 0 && index < int(cells.size());
    ring->setHidden(!hasChosen);
    if (hasChosen) ring->setFrame(cells[std::size_t(index)]->frame().insetBy(-4, -4));
}

// A row tells of its samples itself.
std::vector<Ref<UIView>> EffectSamples::accessibilityChoices() const {
    return isGrid() ? std::vector<Ref<UIView>>(cells.begin(), cells.end()) : std::vector<Ref<UIView>>();
}

// A row takes the keys itself.
bool EffectSamples::canBecomeFirstResponder() const {
    return isGrid() && UIControl::canBecomeFirstResponder();
}

bool EffectSamples::keyPressed(const UIKey& key) {
    using enum UIKey::Code;
    const int way = key.code == left    ? -1
                    : key.code == right ? 1
                    : key.code == up    ? -columns
                    : key.code == down  ? columns
                                        : 0;
    if (!isFirstResponder() || key.control || key.alt || way == 0) return UIControl::keyPressed(key);
    const int next = index + way;
    if (next >= 0 && next < int(cells.size())) {
        choose(next);
        layoutIfNeeded();
        grid->scrollRectToVisible(ring->frame(), true);
    }
    return true;
}
