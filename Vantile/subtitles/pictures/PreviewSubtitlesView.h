#pragma once

#include "Vantile/rendering/FastFontUpdateDelegate.h"
#include "Vantile/rendering/PreviewRenderView.h"

class Subtitles;
class SubtitlesContent;
class SubtitleStyleInfo;

// The subtitles of a page on the canvas. Whoever changes words, times or breaks sets the `subtitles` of the settings
// again, the same object too; everything else is noticed by itself.
class PreviewSubtitlesView final : public PreviewRenderView, public FastFontUpdateDelegate {
public:
    explicit PreviewSubtitlesView(const Ref<EditorPreviewModel>& model);
    ~PreviewSubtitlesView() override;

    // With its glass.
    Ref<CALayer> animatedLayer() const override { return contentLayer; }
    void layoutSubviews() override;
    // The words that are seen now: the box takes a third of the film. It is held as a whole while its frame is seen.
    CGRect reachableBounds() const override;

    // Spacing does not count for subtitles.
    void updateAlignment(const std::optional<NSTextAlignment>& alignment) override;
    void updateTextCase(const std::optional<TextCase>& textCase) override;
    void updateLetterSpacing(double) override {}
    void updateLineSpacing(double) override {}

protected:
    void bindModel() override;
    CGSize fittedContentSize(CGSize size) const override;

private:
    // What the next layout has to do. Many changes come together, and a film has hundreds of words.
    enum class Work { none, relayout, rebuild };
    void need(Work more);
    void watch(Tokens& tokens, Properties properties, Work work);

    void fontDidChange();
    void subtitlesWillChange(const Ref<Subtitles>& next);
    void styleWillChange(const SubtitleStyleInfo& style);

    const Ref<SubtitlesContent> content;
    Tokens fontSubscriptions;
    Token subtitlesSubscription;
    Token styleSubscription;
    Tokens styleSubs;
    Work work = Work::none;
};
