#include "Vantile/export/exportPage.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/export/ExportFiles.h"
#include "Vantile/export/PageExport.h"
#include "Vantile/export/PageFilm.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/export/runExport.h"
#include "Vantile/items/VideoItem.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"

#include <algorithm>

namespace {

using Status = AVAssetExportSessionStatus;

AVAssetExportPreset preset(const AVAsset& film, CGSize size) {
    constexpr double ultraHD = 3840 * 2160;
    const std::vector<AVAssetExportPreset> possible = exportPresetsCompatible(film);
    const bool isCompact = size.width * size.height <= ultraHD &&
                           std::ranges::count(possible, AVAssetExportPreset::hevcHighestQuality) > 0;
    return isCompact ? AVAssetExportPreset::hevcHighestQuality : AVAssetExportPreset::highestQuality;
}

// A computer that cannot make the film as large as that may still make a smaller one.
std::optional<CGSize> smallerSize(CGSize size) {
    constexpr double box = 1920;
    const double ratio = size.width / size.height;
    const CGSize smaller{std::min(ratio * box, box), std::min(box / ratio, box)};
    const bool isSmaller = smaller.width < size.width - 1 || smaller.height < size.height - 1;
    return isSmaller ? std::optional(smaller) : std::nullopt;
}

Task<ExportResult> renderVideoExport(Ref<EditorModel> page, CGSize size, ExportProgress progress, bool allowRetry) {
    const PageFilm film(*page, size);
    // A clip whose file has gone since it was opened would be black.
    const bool isComplete = std::ranges::all_of(page->videoClips, [](const Ref<VideoItem>& clip) {
        return clip->asset() && FileManager::fileExists(clip->asset()->url());
    });
    if (!isComplete || film.clips.composition->duration() <= CMTime::zero)
        throw Error(QStringLiteral("render"), -1, QStringLiteral("The clips of the page cannot be read."));
    const PageExport made = co_await exportView(page, size, PageExport::Purpose::film);
    film.pictures->animationTool = make<AVVideoCompositionCoreAnimationTool>(made.film, made.view->layer());

    const QUrl file = newExportFile(QStringLiteral("video.mov"), FileManager::temporaryDirectory());
    const auto session = AVAssetExportSession::create(film.clips.composition, preset(*film.clips.composition, size));
    if (session) {
        session->outputURL = file;
        session->videoComposition = film.pictures;
        session->audioMix = page->makeAudioMix(film.clips);
        session->audioTimePitchAlgorithm = film.clips.pitchAlgorithm;
        co_await runExport(session, [progress](double done) {
            if (progress) progress(done, ExportType::video);
        });
        if (session->status() == Status::completed) co_return ExportResult{ExportType::video, {file}};
    }

    const Error reason = (session ? session->error() : std::nullopt).value_or(ShareError(ShareError::unknown));
    if (session && session->status() == Status::cancelled) throw reason;
    print(QStringLiteral("video export failed at %1x%2: %3")
              .arg(int(size.width))
              .arg(int(size.height))
              .arg(reason.localizedDescription()));
    const std::optional<CGSize> smaller = allowRetry ? smallerSize(size) : std::nullopt;
    if (!smaller) throw reason;
    co_return co_await renderVideoExport(page, *smaller, progress, false);
}

} // namespace

Task<ExportResult> exportPage(Ref<EditorModel> page, CGSize size, ExportProgress progress) {
    co_await Task<>::sleep(exportDelay);
    const auto background = page->backgroundModel.get();
    if (background && as<VideoItem>(background->item.get()))
        co_return co_await renderVideoExport(page, size, progress, true);
    co_return co_await renderSceneImage(page, size);
}
