#include "Vantile/subtitles/panels/SubtitlesEffectView.h"

#include "Vantile/subtitles/panels/effectLook.h"
#include "Vantile/toolbars/EffectCell.h"
#include "Vantile/toolbars/EffectSamples.h"
#include "animated-image/ZqImage.h"
#include "platform/ui/UILabel.h"

SubtitlesEffectView::SubtitlesEffectView()
    : samples(make<EffectSamples>())
    , title(make<UILabel>()) {
    samples->chosen = weakly(this, [](SubtitlesEffectView& self, int index, bool) {
        self.title->setText(effectTitle(SubtitlesAnimationEffect(index)));
        if (self.effectChanged) self.effectChanged(SubtitlesAnimationEffect(index));
    });
    title->setFont(UIFont::system(16, UIFontWeight::bold));
    title->setTextAlignment(NSTextAlignment::center);
    addSubview(samples);
    addSubview(title);
}

void SubtitlesEffectView::show(SubtitlesAnimationEffect current, const Ref<UIImage>& videoImage) {
    std::vector<Ref<EffectCell>> cells;
    for (int i = 0; i < int(rawTexts(current).size()); ++i) {
        const auto effect = SubtitlesAnimationEffect(i);
        const auto cell = make<EffectCell>();
        cell->setAccessibilityLabel(effectTitle(effect));
        if (videoImage) cell->setImage(videoImage, false);
        cell->setMovingImage(ZqImage::named(effectPreview(effect)));
        cells.push_back(cell);
    }
    samples->setSamples(std::move(cells));
    samples->select(int(current));
    title->setText(effectTitle(current));
}

void SubtitlesEffectView::layoutSubviews() {
    constexpr double margin = 16;
    ToolbarView::layoutSubviews();
    title->setFrame({margin, samples->placeIn(*this), bounds().width() - 2 * margin, 21});
}
