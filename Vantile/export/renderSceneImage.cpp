#include "Vantile/export/renderSceneImage.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/export/ExportFiles.h"
#include "Vantile/export/PageExport.h"
#include "Vantile/export/PageFilm.h"
#include "Vantile/export/ResultPreview.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/draw.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"

#include <algorithm>
#include <cmath>

namespace {

// What the clips show then. Nothing when their files are gone.
Ref<CGImage> pictureAt(const PageFilm& film, CMTime time) {
    const auto generator = make<AVAssetImageGenerator>(film.clips.composition);
    generator->videoComposition = film.pictures;
    generator->requestedTimeToleranceBefore = generator->requestedTimeToleranceAfter = CMTime::zero;
    try {
        return generator->copyCGImage(time);
    } catch (const Error&) {
        return nullptr;
    }
}

Ref<CGImage> painted(const LayerTree& page, CMTime time, CGSize size) {
    if (!isBearable(size.width, size.height)) throw ShareError(ShareError::unknown);
    QImage picture(int(size.width), int(size.height), QImage::Format_ARGB32_Premultiplied);
    if (picture.isNull()) throw ShareError(ShareError::unknown);
    draw(page, time.seconds(), picture, 1, CGRect({}, size));
    return make<CGImage>(std::move(picture));
}

Task<Ref<CGImage>> painted(Ref<EditorModel> page, CGSize size, PageExport::Purpose purpose, CMTime time) {
    const PageExport made = co_await exportView(page, size, purpose);
    if (made.film) {
        const PageFilm film(*page, size);
        made.film->setContents(co_await onPool([&] { return pictureAt(film, time); }));
    }
    const LayerTree tree = snapshot(*made.view->layer());
    co_return co_await onPool([&] { return painted(tree, time, size); });
}

} // namespace

Task<Ref<CGImage>> paintedPage(Ref<EditorModel> page, CGSize size) {
    return painted(page, size, PageExport::Purpose::still, CMTime::zero);
}

Task<Ref<UIImage>> paintedThumbnail(Ref<EditorModel> page, double side) {
    const double ratio = page->aspectRatio();
    const CGSize size{std::min(1.0, ratio) * side, std::min(1.0, 1 / ratio) * side};
    co_return make<UIImage>(co_await (page->videoClips.empty()
                                          ? paintedPage(page, size)
                                          : painted(page, size, PageExport::Purpose::film, page->currentTime)));
}

// In whole pixels, and at least as large as fits into a square of 1920. Who has typed a size wants just that.
CGSize pictureSize(const EditorModel& page, CGSize wanted) {
    const auto whole = [](CGSize size) { return CGSize(std::round(size.width), std::round(size.height)); };
    if (page.canvasType == CanvasType::canvasCustom) return whole(wanted);
    constexpr double box = 1920;
    const double ratio = wanted.width / wanted.height;
    const CGSize fitting{std::min(box * ratio, box), std::min(box / ratio, box)};
    const bool isLarger = wanted.width > fitting.width || wanted.height > fitting.height;
    return whole(isLarger ? wanted : fitting);
}

Task<ExportResult> renderSceneImage(Ref<EditorModel> page, CGSize size) {
    ExportResult made{ExportType::image, {newExportFile(".png")}};
    const Ref<CGImage> picture = co_await paintedPage(page, pictureSize(*page, size));
    co_await onPool([&] {
        writePNG(picture, made.files.front());
        made.pictures = {previewOf(make<UIImage>(picture))};
    });
    keepUnlessCancelled(made.files.front());
    co_return made;
}
