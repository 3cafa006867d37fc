#include "DustEffect/DustEffectView.h"
#include "PellamComponents/DottedView.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/canvas/CanvasView.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/canvas/wayBetween.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemIdentifiable.h"
#include "Vantile/rendering/PreviewVideoView.h"
#include "platform/foundation/Clock.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/draw.h"
#include "platform/media/AVPlayerLayer.h"
#include "platform/ui/UIImageView.h"

#include <algorithm>

namespace {

// A film is shown by its player.
bool isBeingRead(const EditorPreviewModel& element) {
    return !element.baseImage && element.isMakingImages() && element.item->itemType() != EditorItemType::video;
}

} // namespace

bool EditorView::isReading() const {
    return page() &&
           std::ranges::any_of(page()->elementsAndLayers(), [](const auto& element) { return isBeingRead(*element); });
}

Ref<UIImage> EditorView::makeCanvasSnapshot() const {
    if (!tempIsReady || !window() || isReading()) return nullptr;
    std::vector<Ref<UIView>> tools{xMagnetView,  yMagnetView, backgroundView, dustView,
                                   surroundView, coverView,   frameView};
    if (const auto& preview = focusedPreview->preview) tools.push_back(preview->borderImageView);
    std::erase_if(tools, [](const auto& view) { return view->isHidden(); });
    canvasView->layoutIfNeeded();
    for (const auto& view : tools)
        view->setHidden(true);
    const LayerTree page = snapshot(*canvasView->layer());
    for (const auto& view : tools)
        view->setHidden(false);
    return UIGraphicsImageRenderer(canvasView->bounds().size).image([&](CGContext& context) {
        render(page, context, Clock::current().mediaTime());
    });
}

Ref<UIImage> EditorView::pictureWhileTyping() const {
    const Ref<UIImage> page = makeCanvasSnapshot();
    const Ref<PreviewContentView> typed = focusedPreview->template_;
    if (!page || !typed) return page;
    const Ref<CALayer> letters = typed->snapshotLayer();
    return UIGraphicsImageRenderer(page->size()).image([&](CGContext& context) {
        page->draw(context, {{}, page->size()});
        context.concatenate(wayBetween(*letters, *canvasView->layer()));
        render(snapshot(*letters), context, Clock::current().mediaTime());
    });
}

Ref<UIImage> EditorView::captureCanvas(const Ref<UIImage>& videoFrame) const {
    const auto film = as<PreviewVideoView>(backgroundAssetView.get());
    if (!film || !videoFrame) return nullptr;
    const Ref<CGImage> shown = film->playerLayer->contents();
    film->playerLayer->setContents(videoFrame->cgImage());
    const auto page = makeCanvasSnapshot();
    film->playerLayer->setContents(shown);
    return page;
}

void EditorView::updatePageThumbnail() {
    awaitsThumbnail = isReading();
    if (awaitsThumbnail) return followReading();
    const auto film = as<PreviewVideoView>(backgroundAssetView.get());
    if (!film) return storeThumbnail(makeCanvasSnapshot());
    if (isCapturingVideoThumb || !window() || !tempIsReady) return;
    isCapturingVideoThumb = true;
    constexpr double longestSide = 400;
    page()->captureCurrentFrame(
        longestSide, weakly(this, [film = Weak<PreviewRenderView>(film)](EditorView& self, const Ref<UIImage>& frame) {
            self.isCapturingVideoThumb = false;
            // Another page may be on the canvas by now.
            if (self.backgroundAssetView == film.lock()) self.storeThumbnail(self.captureCanvas(frame));
        }));
}

void EditorView::storeThumbnail(const Ref<UIImage>& image) const {
    if (!image) return;
    page()->pageThumbnail = image;
    page()->pageThumbnailDirty = true;
}

void EditorView::coverWhileReading() {
    awaitsThumbnail = false;
    followReading();
    coverView->setHidden(!isReading());
    updateCover();
}

void EditorView::followReading() {
    const auto update = weakly(this, [](EditorView& self) { self.updateCover(); });
    const auto updateSoon = [update] { DispatchQueue::main().async(update); };
    coverSubscriptions.clear();
    coverSubscriptions.add(page()->pageThumbnail.afterChange(updateSoon));
    for (const auto& element : page()->elementsAndLayers()) {
        if (isBeingRead(*element)) coverSubscriptions.add(element->realtimeFinalImage.afterChange(updateSoon));
    }
}

void EditorView::updateCover() {
    if (awaitsThumbnail) updatePageThumbnail();
    if (coverView->isHidden()) return;
    coverView->setHidden(!isReading());
    coverView->setImage(coverView->isHidden() ? nullptr : page()->pageThumbnail.get());
}

Ref<UIView> EditorView::pictureOf(PreviewView& item, const UIView& within) {
    const auto picture = item.snapshotView(), box = make<UIView>(within.convertFrom(&item, item.bounds()));
    picture->setTransform3D(lookWithin(item, within));
    // What is turned in space reaches farther to one side.
    picture->setCenter(within.convertFrom(&item, ::center(item.bounds())) - box->frame().origin);
    box->addSubview(picture);
    return box;
}

// Blows away as dust what a person takes off the page.
void EditorView::disintegrate(const Ref<PreviewRenderView>& view) {
    // Without a history, a new text is being typed: it comes back at once.
    if (!view || isReloadingModel || view->isHidden() || !view->window() || !page()->undoManager) return;
    const auto picture = pictureOf(*view, *canvasView);
    const CGRect seen = picture->frame().intersection(canvasView->bounds());
    if (seen.isNull() || seen.isEmpty()) return;
    const auto image = UIGraphicsImageRenderer(seen.size).image([&](CGContext& context) {
        context.translateBy(picture->frame().minX() - seen.minX(), picture->frame().minY() - seen.minY());
        render(snapshot(*picture->layer()), context, Clock::current().mediaTime());
    });
    dustView->layer()->setZPosition(view->layer()->zPosition());
    dustView->dustLayer->addItem(image, seen);
}
