#include "Vantile/subtitles/panels/SubtitlesEffectView.h"

#include "Vantile/subtitles/panels/effectLook.h"
#include "Vantile/toolbars/EffectCell.h"
#include "Vantile/toolbars/base/CenteredSelectionScroller.h"
#include "animated-image/ZqImage.h"
#include "platform/ui/UILabel.h"

namespace {

constexpr double frameWidth = 114, gap = 23, rowTop = 65, titleTop = 214, margin = 16;

} // namespace

SubtitlesEffectView::SubtitlesEffectView()
    : centeredScroller(make<CenteredSelectionScroller>())
    , selectionTitleLabel(make<UILabel>()) {
    centeredScroller->setItemWidth(frameWidth);
    centeredScroller->setItemHeight(frameWidth);
    centeredScroller->setSpacing(gap);
    centeredScroller->onSelectionChanged =
        weakly(this, [](SubtitlesEffectView& self, int index, bool isByHand) { self.choose(index, isByHand); });
    selectionTitleLabel->setFont(UIFont::system(16, UIFontWeight::bold));
    selectionTitleLabel->setTextAlignment(NSTextAlignment::center);
    addSubview(centeredScroller);
    addSubview(selectionTitleLabel);
}

void SubtitlesEffectView::show(SubtitlesAnimationEffect current, const Ref<UIImage>& videoImage) {
    std::vector<Ref<UIView>> cells;
    for (int i = 0; i < int(rawTexts(current).size()); ++i) {
        const auto effect = SubtitlesAnimationEffect(i);
        const auto cell = make<EffectCell>();
        cell->setAccessibilityLabel(effectTitle(effect));
        if (videoImage) cell->setImage(videoImage, false);
        cell->setMovingImage(ZqImage::named(effectPreview(effect)));
        cell->itemPressed = weakly(this, [i](SubtitlesEffectView& self) {
            self.centeredScroller->selectItem(i, true);
            self.choose(i, true);
        });
        cells.push_back(cell);
    }
    centeredScroller->setItems(cells);
    selectionIndex = int(current);
    selectionTitleLabel->setText(effectTitle(current));
    centeredScroller->selectItem(selectionIndex, false);
}

void SubtitlesEffectView::choose(int index, bool isByHand) {
    if (!isByHand || index == selectionIndex) return;
    selectionIndex = index;
    selectionTitleLabel->setText(effectTitle(SubtitlesAnimationEffect(index)));
    if (effectChanged) effectChanged(SubtitlesAnimationEffect(index));
}

void SubtitlesEffectView::layoutSubviews() {
    ToolbarView::layoutSubviews();
    constexpr double frame = 10;
    centeredScroller->setFrame({0, rowTop - frame, bounds().width(), frameWidth + 2 * frame});
    selectionTitleLabel->setFrame({margin, titleTop, bounds().width() - 2 * margin, 21});
}
