#include "Vantile/rendering/PreviewVideoView.h"

#include "PellamFoundation/media/Assets.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/PageComposition.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/rendering/ElementLayers.h"
#include "Vantile/rendering/FilmLayers.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVPlayer.h"
#include "platform/media/AVPlayerLayer.h"

PreviewVideoView::PreviewVideoView(const Ref<EditorPreviewModel>& model, const Ref<EditorModel>& editorModel)
    : PreviewRenderView(model)
    , editorModel(editorModel)
    , playerLayer(make<AVPlayerLayer>()) {}

PreviewVideoView::~PreviewVideoView() = default;

void PreviewVideoView::didInit() {
    PreviewRenderView::didInit();
    if (const auto page = editorModel.lock()) {
        pageSubscriptions.add(
            page->clipsChanged.sink(weakly(this, [](PreviewVideoView& self) { self.reloadPlayerItem(); })));
        pageSubscriptions.add(page->clipPlacementChanged.sink(
            weakly(this, [](PreviewVideoView& self) { self.applyTimelineVideoComposition(); })));
        follow({page->canvasType, page->originalRatio, page->customCanvasSize}, [this] {
            applyTimelineVideoComposition();
            setNeedsLayout();
        });
        // The canvas only tells the elements. A film as a whole can come, go and move as they do.
        follow({page->currentTime}, [this] {
            if (const auto page = editorModel.lock()) animationLayer->setTimeOffset(page->currentTime->seconds());
        });
    }
    follow({model->item}, [this] { reloadPlayerItem(); });
    if (const auto page = editorModel.lock()) follow({page->thumbnailImage}, [this] { showStill(); });
}

// A long film takes a moment until it is open and found its place.
void PreviewVideoView::showStill() {
    const Ref<UIImage> still = editorModel.lock()->thumbnailImage;
    const auto& player = playerLayer->player();
    if (!still || (player && player->picture().get())) return;
    playerLayer->setContents(still->cgImage());
}

void PreviewVideoView::bindModel() {
    PreviewRenderView::bindModel();
    playerLayer->setVideoGravity(AVLayerVideoGravity::resizeAspectFill);
    contentLayer->addSublayer(playerLayer);
    followBounds(*backLayer, [this] { updateOutline(); });
    const auto settings = model->additionalInfo.get();
    follow({settings->blurInfo, settings->noiseInfo, settings->filterInfo},
           [this] { applyTimelineVideoComposition(); });
}

Ref<AVURLAsset> PreviewVideoView::asset() const {
    const auto video = as<VideoItem>(item());
    return video ? video->asset() : nullptr;
}

Ref<EditorModel> PreviewVideoView::pageWithClips() const {
    const auto page = editorModel.lock();
    return page && !page->videoClips.empty() ? page : nullptr;
}

void PreviewVideoView::reloadPlayerItem() {
    Ref<AVPlayerItem> film;
    if (const auto page = pageWithClips()) {
        timeline = std::make_unique<PageComposition>(page->makeComposition());
        film = make<AVPlayerItem>(timeline->composition);
        film->audioTimePitchAlgorithm = AVAudioTimePitchAlgorithm::spectral;
        film->videoComposition = page->makeVideoComposition(*timeline);
        film->audioMix = page->makeAudioMix(*timeline);
    } else if (const auto own = asset()) {
        film = make<AVPlayerItem>(own);
        film->videoComposition = make<AVMutableVideoComposition>(*own);
    } else {
        return;
    }
    if (const auto player = playerLayer->player()) {
        player->pause();
        player->replaceCurrentItem(film);
    } else {
        playerLayer->setPlayer(make<AVPlayer>(film));
    }
    if (const auto page = editorModel.lock()) playerLayer->player()->seek(page->currentTime);
    updateOutline();
}

// The film stays, with its time and its sound.
void PreviewVideoView::applyTimelineVideoComposition() {
    const auto page = editorModel.lock();
    const Ref<AVPlayerItem> film = playerLayer->player() ? playerLayer->player()->currentItem().get() : nullptr;
    if (!page || !timeline || !film) return;
    if (const auto composition = page->makeVideoComposition(*timeline)) film->videoComposition = composition;
    updateOutline();
}

void PreviewVideoView::updateOutline() {
    if (const auto old = std::exchange(clipOutlineLayer, nullptr)) old->removeFromSuperlayer();
    const auto page = pageWithClips();
    const auto settings = model->additionalInfo.get();
    if (!settings->outlineEnabled || !page || !timeline) return;
    const double width = outlineWidth * settings->outlineSize;
    const CGRect film({width, width}, backLayer->bounds().size);
    clipOutlineLayer =
        clipOutline(page->makeClipInstructions(*timeline, nullptr, film), film, settings->outlineColor->color, width);
    outlineLayer->addSublayer(clipOutlineLayer);
}

CGSize PreviewVideoView::contentSize() const {
    const auto own = asset();
    const CGSize film = own ? videoSize(*own) : CGSize{100, 100};
    const auto page = pageWithClips();
    if (!page) return film;
    return filmSize(page->aspectRatio(), own);
}

double PreviewVideoView::contentAspectRatio() const {
    if (const auto page = pageWithClips()) return page->aspectRatio();
    const auto own = asset();
    return own ? videoSize(*own).width / videoSize(*own).height : 1;
}

CGSize PreviewVideoView::fittedContentSize(CGSize size) const {
    const auto page = pageWithClips();
    const double ratio = page ? page->aspectRatio() : 0;
    return ratio > 0 ? CGSize{size.width, size.width / ratio} : size;
}

void PreviewVideoView::layoutContent() {
    PreviewRenderView::layoutContent();
    playerLayer->setFrame(backLayer->bounds());
}

// A film of another size does not grow into its place. The shape of the page may be another one by now, too.
void PreviewVideoView::updateLayout(const Ref<const CAAnimation>& animation) {
    // The player may have a picture before the element has its first one.
    if (!currentSize) currentSize = contentSize();
    const bool isSameSize = std::exchange(lastPlaceholderSize, currentSize) == currentSize;
    applyContentSize();
    PreviewRenderView::updateLayout(isSameSize ? animation : nullptr);
}
