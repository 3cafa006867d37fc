#pragma once

#include "Vantile/rendering/PreviewRenderView.h"

class AVPlayerLayer;
class AVURLAsset;
class EditorModel;
struct PageComposition;

// The film behind the elements of a page: the page's clips one after the other, or without clips the element's own
// film. It stands where the page stands; whoever plays it takes `playerLayer`'s player.
class PreviewVideoView final : public PreviewRenderView {
public:
    explicit PreviewVideoView(const Ref<EditorPreviewModel>& model, const Ref<EditorModel>& editorModel = nullptr);
    ~PreviewVideoView() override;

    const Weak<EditorModel> editorModel;
    const Ref<AVPlayerLayer> playerLayer;

    // A new film is paused.
    void reloadPlayerItem();

    CGSize contentSize() const override;
    double contentAspectRatio() const override;

protected:
    void didInit() override;
    void bindModel() override;
    void layoutContent() override;
    CGSize fittedContentSize(CGSize size) const override;
    // The player has the pictures.
    void updatePicture() override {}
    void updateOutline() override;
    void updateLayout(const Ref<const CAAnimation>& animation) override;

private:
    Ref<AVURLAsset> asset() const;
    // The page, if it has clips.
    Ref<EditorModel> pageWithClips() const;
    void applyTimelineVideoComposition();
    void showStill();

    // Of the clips that are in the player.
    std::unique_ptr<const PageComposition> timeline;
    Ref<CALayer> clipOutlineLayer;
    std::optional<CGSize> lastPlaceholderSize;
    Tokens pageSubscriptions;
};
