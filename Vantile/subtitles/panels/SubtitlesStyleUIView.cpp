#include "Vantile/subtitles/panels/SubtitlesStyleUIView.h"

#include "PellamComponents/TransparentHostingController.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/items/SubtitleStyleManager.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/panels/SubtitlesStyleView.h"

SubtitlesStyleUIView::SubtitlesStyleUIView() = default;
SubtitlesStyleUIView::~SubtitlesStyleUIView() = default;

void SubtitlesStyleUIView::setModel(const Ref<ModelPlaceble>& model) {
    ToolbarView::setModel(model);
    if (const auto former = std::exchange(host, nullptr)) former->view()->removeFromSuperview();
    const auto element = as<EditorPreviewModel>(model);
    if (!element) return;
    if (const Ref<Subtitles> subtitles = element->additionalInfo->subtitles)
        SubtitleStyleManager::shared()->recognize(*subtitles->style.get());
    host = make<TransparentHostingController>(SubtitlesStyleView{SubtitleStyleManager::shared(), element, scroll});
    addSubview(host->view());
    setNeedsLayout();
}

void SubtitlesStyleUIView::layoutSubviews() {
    ToolbarView::layoutSubviews();
    if (host) host->view()->setFrame(bounds());
}

void SubtitlesStyleUIView::showPart(int) {
    const auto element = as<EditorPreviewModel>(model());
    const Ref<Subtitles> subtitles = element ? element->additionalInfo->subtitles.get() : nullptr;
    const auto& styles = SubtitleStyleManager::shared()->styles.get();
    // Above the first one there is a button.
    if (!subtitles || styles.empty() || subtitles->style->id == styles.front()->id) return;
    layoutIfNeeded();
    scroll.scrollTo(subtitles->style->id, Center);
}
