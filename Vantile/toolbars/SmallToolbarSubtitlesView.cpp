#include "Vantile/toolbars/SmallToolbarSubtitlesView.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/panels/effectLook.h"
#include "Vantile/toolbars/SmallToolbarCell.h"
#include "Vantile/toolbars/SmallToolbarCollectionView.h"
#include "Vantile/toolbars/base/SmallToolbarAction.h"
#include "Vantile/toolbars/changeInOneStep.h"

namespace {

std::vector<SmallToolbarCollectionView::Item> effects() {
    std::vector<SmallToolbarCollectionView::Item> all;
    for (std::size_t i = 0; i < rawTexts(SubtitlesAnimationEffect()).size(); ++i)
        all.emplace_back(SubtitlesAnimationEffect(i));
    return all;
}

} // namespace

SmallToolbarSubtitlesView::SmallToolbarSubtitlesView(const Ref<EditorPreviewModel>& element, const Ref<UIImage>& page,
                                                     const std::function<void()>& showAll)
    : samples(make<SmallToolbarCollectionView>(effects(), page)) {
    model = element;
    if (showAll) samples->toolbarActionCell->setAction(make<SmallToolbarAction>(SmallToolbarType::settings, showAll));
    samples->handler = [element](int row) {
        const Ref<Subtitles> subtitles = element->additionalInfo->subtitles;
        const auto next = SubtitlesAnimationEffect(row);
        if (!subtitles || subtitles->style->animationEffect == next) return;
        changeInOneStep(*element, [&] { subtitles->style->animationEffect = next; });
    };
    addSubview(samples);
    subtitlesSubscription = element->additionalInfo->subtitles.afterChange(
        weakly(this, [](SmallToolbarSubtitlesView& self) { self.followStyle(); }));
    followStyle();
}

SmallToolbarSubtitlesView::~SmallToolbarSubtitlesView() = default;

void SmallToolbarSubtitlesView::followStyle() {
    const Ref<Subtitles> subtitles = as<EditorPreviewModel>(model)->additionalInfo->subtitles;
    if (!subtitles) return;
    effectSubscription = subtitles->style->animationEffect.sink(
        weakly(this, [](SmallToolbarSubtitlesView& self, SubtitlesAnimationEffect effect) {
            self.setTitle(effectTitle(effect));
            self.samples->select(effect);
        }));
}

void SmallToolbarSubtitlesView::layoutSubviews() {
    samples->setFrame(bounds());
}
