/*
 * Keeps the layer with the subtitles in step with the model. Binding subscribes to the item, the
 * settings, the subtitles and their style; a change there mostly just notes how much work it
 * causes and asks for a layout, which then does the work once. Subscriptions are nested, so a new
 * font, new subtitles or a new style renews those that hang on it. The update methods write to the
 * model and let these subscriptions bring the change back.
 */
#include "Vantile/subtitles/pictures/PreviewSubtitlesView.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/pictures/SubtitlesContent.h"
#include "Vantile/subtitles/pictures/SubtitlesLayout.h"
#include "platform/foundation/Clock.h"
#include "platform/layers/draw.h"

#include <algorithm>

PreviewSubtitlesView::PreviewSubtitlesView(const Ref<EditorPreviewModel>& model)
    : PreviewRenderView(model)
    , content(make<SubtitlesContent>()) {}

PreviewSubtitlesView::~PreviewSubtitlesView() = default;

void PreviewSubtitlesView::bindModel() {
    PreviewRenderView::bindModel();
    contentLayer->addSublayer(content);
    const auto settings = model->additionalInfo.get();
    follow({model->item}, [this] { fontDidChange(); });
    follow({settings->textCase}, [this] {
        clearSubtitleCaches(*model);
        need(Work::rebuild);
    });
    // Also when it is the same object.
    subtitlesSubscription = settings->subtitles.sink(
        weakly(this, [](PreviewSubtitlesView& self, const Ref<Subtitles>& next) { self.subtitlesWillChange(next); }));
    follow({settings->startTime}, [this] { need(Work::relayout); });
    follow({settings->glassinessInfo}, [this, settings] { content->setGlassiness(settings->glassinessInfo); });
}

// The offered size is ignored: the box stays the same however many words there are.
CGSize PreviewSubtitlesView::fittedContentSize(CGSize) const {
    return subtitlesBox;
}

void PreviewSubtitlesView::need(Work more) {
    // Relies on the order of the enumerators: a relayout asked for after a rebuild leaves the
    // rebuild standing, as that is the larger one.
    work = std::max(work, more);
    setNeedsLayout();
}

void PreviewSubtitlesView::watch(Tokens& tokens, Properties properties, Work work) {
    for (const AnyProperty& property : properties)
        tokens.add(property.afterChange(weakly(this, [work](PreviewSubtitlesView& self) { self.need(work); })));
}

// Caches and picture are renewed even if the item is no Font; only the subscriptions need one.
void PreviewSubtitlesView::fontDidChange() {
    fontSubscriptions.clear();
    clearSubtitleCaches(*model);
    need(Work::rebuild);
    const auto font = as<Font>(item());
    if (!font) return;
    watch(fontSubscriptions, {font->alignment}, Work::rebuild);
    // The catalogue may have it later.
    fontSubscriptions.add(font->font.afterChange(weakly(this, [](PreviewSubtitlesView& self) {
        clearSubtitleCaches(*self.model);
        self.need(Work::rebuild);
    })));
}

void PreviewSubtitlesView::subtitlesWillChange(const Ref<Subtitles>& next) {
    if (!next) return;
    styleSubscription = next->style.sink(
        weakly(this, [](PreviewSubtitlesView& self, const auto& style) { self.styleWillChange(*style); }));
}

void PreviewSubtitlesView::styleWillChange(const SubtitleStyleInfo& style) {
    // Drops the watches on the former style, whose changes no longer matter here.
    styleSubs.clear();
    need(Work::rebuild);
    watch(styleSubs, {style.animationEffect, style.baseColor}, Work::rebuild);
    // These get by with a relayout, while the effect and the base colour above need the content
    // built anew.
    watch(styleSubs,
          {style.emphasisColor, style.highlightActiveWord, style.activeWordColor, style.highlightBackgroundActiveWord,
           style.activeWordBackgroundColor},
          Work::relayout);
}

void PreviewSubtitlesView::layoutSubviews() {
    PreviewRenderView::layoutSubviews();
    // The work is reset before it is done, so that what is asked for meanwhile stays for the next
    // layout.
    switch (std::exchange(work, Work::none)) {
    case Work::none:
        break;
    case Work::relayout:
        content->relayout(*model);
        break;
    case Work::rebuild:
        content->rebuild(*model);
        break;
    }
}

CGRect PreviewSubtitlesView::reachableBounds() const {
    return showOutline() ? bounds() : shownPart(snapshot(*layer()), Clock::current().mediaTime(), 1, bounds());
}

void PreviewSubtitlesView::updateAlignment(const std::optional<NSTextAlignment>& alignment) {
    using enum NSTextAlignment;
    const auto font = as<Font>(item());
    if (!font) return;
    const NSTextAlignment now = font->alignment;
    // Without a value it steps from left to center to right and back to left; any other alignment
    // also becomes left.
    font->alignment = alignment.value_or(now == left ? center : now == center ? right : left);
    // Copied after the change, so that the style gets the new alignment in a font object of its
    // own.
    if (const Ref<Subtitles> subtitles = model->additionalInfo->subtitles) subtitles->style->font = font->copy();
}

void PreviewSubtitlesView::updateTextCase(const std::optional<TextCase>& textCase) {
    using enum TextCase;
    const auto settings = model->additionalInfo.get();
    const TextCase now = settings->textCase;
    // Without a value: normal, uppercase, lowercase, then normal again. Setting it also clears the
    // caches and asks for a rebuild, through the subscription in bindModel.
    settings->textCase = textCase.value_or(now == normal ? uppercase : now == uppercase ? lowercase : normal);
    if (const Ref<Subtitles> subtitles = settings->subtitles) subtitles->style->textCase = settings->textCase;
}
