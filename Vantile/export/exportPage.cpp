/*
 * Exports one page or all pages of a project. Both entries look for missing clips first, then
 * choose by type between a picture, letters alone and a film. renderFilm lays the layers of
 * exportView over the clips of PageFilm, runs an export session and, if that fails, may try once
 * more at a smaller size. exportPages takes the pages in order, turns their progress into one for
 * the whole, and keeps either all files or none.
 */
#include "Vantile/export/exportPage.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/export/ExportFiles.h"
#include "Vantile/export/PageExport.h"
#include "Vantile/export/PageFilm.h"
#include "Vantile/export/exportElement.h"
#include "Vantile/export/exportType.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/export/runExport.h"
#include "Vantile/store/Project.h"
#include "Vantile/video/StillImageVideo.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/AVError.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

using Status = AVAssetExportSessionStatus;

// HEVC is taken up to the area of 3840 by 2160, and only where the film allows it. A square film
// of 3840 by 3840 is beyond that and gets highestQuality.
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
    // Fits the film into a square of 1920: 3840 by 2160 becomes 1920 by 1080. If that saves no
    // more than a pixel on either side, there is no smaller size to try.
    const CGSize smaller{std::min(ratio * box, box), std::min(box / ratio, box)};
    const bool isSmaller = smaller.width < size.width - 1 || smaller.height < size.height - 1;
    return isSmaller ? std::optional(smaller) : std::nullopt;
}

// Whole rounds, so that the film can go on and on.
double motionSeconds(double longestRound) {
    constexpr double shortest = 3;
    // A round of 0.8 seconds fits 3.75 times into 3, so four rounds make 3.2 seconds. The small
    // deduction keeps a quotient a hair above 2 from costing a third round. Without any round the
    // film takes 3 seconds.
    return longestRound > 0 ? std::ceil(shortest / longestRound - 0.001) * longestRound : shortest;
}

// Removes its file at the end of the scope, also when an exception ends it. It can't be copied, as
// two owners would remove the same file. The file may never have been written, hence the question
// whether it exists.
struct TemporaryFile {
    const QUrl url = newExportFile(".mov");

    TemporaryFile() = default;
    TemporaryFile(const TemporaryFile&) = delete;
    TemporaryFile& operator=(const TemporaryFile&) = delete;
    ~TemporaryFile() {
        if (FileManager::fileExists(url)) FileManager::removeItem(url);
    }
};

struct FilmOptions {
    CGSize size;
    ExportProgress progress;
    // Of the page, where there are several.
    std::optional<int> number;
    // False in the second attempt, so there are two at most.
    bool allowsRetry = true;
};

Task<QUrl> renderFilm(Ref<EditorModel> page, FilmOptions options) {
    // Films have even sides: a page that is made larger only when it is written has a dark line there.
    const auto even = [](double side) { return 2 * std::round(side / 2); };
    // A side of 1081 becomes 1082.
    const CGSize size{even(options.size.width), even(options.size.height)};
    const bool hasClips = !page->videoClips.empty();
    const PageExport made =
        co_await exportView(page, size, hasClips ? PageExport::Purpose::film : PageExport::Purpose::motion);
    // Has to outlive the session, which reads the still clip while it exports.
    const TemporaryFile still;
    // Without clips there is no video for the layers to lie over. A small black one takes that
    // place, and its length becomes that of the film.
    if (!hasClips) {
        constexpr int side = 64, framesPerSecond = 30;
        QImage ground(side, side, QImage::Format_RGB32);
        ground.fill(Qt::black);
        co_await writeStillImageVideoAsync(make<CGImage>(std::move(ground)), motionSeconds(made.longestRound),
                                           framesPerSecond, still.url);
    }
    const PageFilm film = hasClips ? PageFilm(*page, size) : PageFilm(still.url, size);
    film.pictures->animationTool = make<AVVideoCompositionCoreAnimationTool>(made.film, made.view->layer());

    const QUrl file = newExportFile(".mov");
    // There may be no session for this film. That is treated like a failed one below, with an
    // unknown error as the reason.
    const auto session = AVAssetExportSession::create(film.clips.composition, preset(*film.clips.composition, size));
    if (session) {
        session->outputURL = file;
        session->videoComposition = film.pictures;
        session->audioMix = page->makeAudioMix(film.clips);
        session->audioTimePitchAlgorithm = AVAudioTimePitchAlgorithm::spectral;
        co_await runExport(session, [progress = options.progress](double done) {
            if (progress) progress(done, ExportType::video);
        });
        if (session->status() == Status::completed) co_return file;
    }

    const Error reason = (session ? session->error() : std::nullopt).value_or(ShareError(ShareError::unknown));
    // Comes before the second attempt: otherwise an export that was stopped would start again at a
    // smaller size.
    if (session && session->status() == Status::cancelled) throw reason;
    print(u"video export failed at %1x%2: %3"_s.arg(int(size.width))
              .arg(int(size.height))
              .arg(reason.localizedDescription()));
    // A clip that can't be decoded won't be any better in a smaller film, so this is reported at
    // once, with the number of the page where there is one.
    if (reason.code() == AVError::decodeFailed) throw damagedClip(options.number);
    const std::optional<CGSize> smaller = options.allowsRetry ? smallerSize(size) : std::nullopt;
    if (!smaller) throw reason;
    // Everything is built anew, as views, layers and clips are laid out for one size.
    co_return co_await renderFilm(page, {*smaller, options.progress, options.number, false});
}

} // namespace

Task<ExportResult> exportPage(Ref<EditorModel> page, CGSize size, ExportProgress progress) {
    co_await Task<>::sleep(exportDelay);
    if (const auto failure = missingClip(*page, {})) throw Error(*failure);
    const ExportType type = exportType(*page);
    // Moving letters alone become a film here, with the page around them. exportPages makes a GIF
    // of them instead.
    if (type != ExportType::video && type != ExportType::gif) co_return co_await renderSceneImage(page, size);
    co_return ExportResult{ExportType::video, {co_await renderFilm(page, {.size = size, .progress = progress})}};
}

Task<ExportResult> exportPages(Ref<Project> project, ExportProgress progress) {
    co_await Task<>::sleep(exportDelay);
    const std::vector<Ref<EditorModel>> pages = project->models();
    const auto count = int(pages.size());
    std::vector<ExportType> types;
    for (int i = 0; i < count; ++i) {
        // Before minutes are spent on the films before it.
        if (const auto failure = missingClip(*pages[i], i + 1)) throw Error(*failure);
        types.push_back(exportType(*pages[i]));
    }
    const auto films = std::ranges::count(types, ExportType::video);
    // Letters that move don't count as films: a project of pictures and GIFs is of type image.
    // With films on some pages only, it is pages.
    ExportResult result{films == 0 ? ExportType::image : films == count ? ExportType::videos : ExportType::pages, {}};
    try {
        for (int i = 0; i < count; ++i) {
            const auto report = [&](double done, ExportType) {
                // Half of the second page of four is (1 + 0.5) / 4, so 0.375. The type passed on
                // is that of the whole result, not of the page.
                if (progress) progress((i + done) / count, result.type);
            };
            report(0, types[i]);
            const CGSize size = pages[i]->renderSize();
            if (types[i] == ExportType::video) {
                // report refers to variables of this round of the loop, which last until the film
                // is awaited.
                result.files.push_back(co_await renderFilm(pages[i], {size, report, i + 1}));
            } else {
                const bool isLetters = types[i] == ExportType::gif;
                const ExportResult made =
                    co_await (isLetters ? exportElement(loneElement(*pages[i])) : renderSceneImage(pages[i], size));
                result.files.push_back(made.files.front());
                // Fills the places of earlier films with null, so that each picture has the same
                // position as its file.
                result.pictures.resize(result.files.size());
                if (!made.pictures.empty()) result.pictures.back() = made.pictures.front();
            }
        }
    } catch (const Error&) {
        // Removes what earlier pages have made; the page that failed has not been added to the
        // list.
        for (const QUrl& file : result.files)
            FileManager::removeItem(file);
        throw;
    }
    co_return result;
}
