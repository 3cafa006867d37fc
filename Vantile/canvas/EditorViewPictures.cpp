#include "Vantile/canvas/CanvasView.h"
#include "Vantile/canvas/DottedView.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/canvas/SelectionHandles.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/rendering/PreviewVideoView.h"
#include "platform/foundation/Clock.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/draw.h"
#include "platform/ui/UIImageView.h"

Ref<UIImage> EditorView::makeCanvasSnapshot() const {
    if (!tempIsReady || !window()) return nullptr;
    std::vector<Ref<UIView>> tools{handles, xMagnetView, yMagnetView, backgroundView};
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

Ref<UIImage> EditorView::captureCanvas(const Ref<UIImage>& videoFrame) const {
    const auto film = as<PreviewVideoView>(backgroundAssetView.get());
    if (!film || !videoFrame) return nullptr;
    const auto picture = make<UIImageView>(videoFrame);
    picture->setFrame(film->bounds());
    film->addSubview(picture);
    const auto page = makeCanvasSnapshot();
    picture->removeFromSuperview();
    return page;
}

void EditorView::updatePageThumbnail() {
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
