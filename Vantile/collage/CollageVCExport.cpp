#include "OrvaneKit/OrvaneAlert.h"
#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/app/EditorScreen.h"
#include "Vantile/app/WindowLookups.h"
#include "Vantile/collage/CanvasContainer.h"
#include "Vantile/collage/CollageContainerView.h"
#include "Vantile/collage/CollageExportVideoService.h"
#include "Vantile/collage/CollageHistory.h"
#include "Vantile/collage/CollageMediaItemView.h"
#include "Vantile/collage/CollageMediaView.h"
#include "Vantile/collage/CollageVC.h"
#include "Vantile/collage/CollageVCModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/export/ExportFiles.h"
#include "Vantile/export/ShareDestinations.h"
#include "Vantile/export/askToStopExport.h"
#include "Vantile/export/runExport.h"
#include "Vantile/export/saveToPhotoLibrary.h"
#include "Vantile/imports/BusySign.h"
#include "Vantile/imports/PageMedia.h"
#include "Vantile/imports/PickedAsset.h"
#include "Vantile/items/CollageInfo.h"
#include "Vantile/rendering/ExportVideoLoadingView.h"
#include "Vantile/rendering/ExportVideoObservers.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/store/explanation.h"
#include "composition/CompositionGenerator.h"
#include "platform/foundation/Continuation.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerTree.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVPlayer.h"
#include "platform/ui/UIFeedbackGenerator.h"

#include <QFile>

#include <algorithm>

using namespace Qt::StringLiterals;

// What becomes of a finished collage.

namespace {

PickedAsset newResult(const char* extension, bool isVideo) {
    const QUrl file =
        appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + QString::fromLatin1(extension));
    return {.url = file, .isVideo = isVideo, .leftover = {nullptr, [path = file.toLocalFile()](std::nullptr_t) {
                                                              QFile::remove(path);
                                                          }}};
}

void showFailure(const Error& error) {
    OrvaneAlert(u"error.title"_s, explanation(error)).cancelAction(u"common.ok_button"_s).show();
}

// For as long as it lives, a screen shows how far its film is.
class ProgressSign {
public:
    explicit ProgressSign(CollageVC& screen)
        : overlay(make<ExportVideoLoadingView>(UIBlurEffect::Style::prominent, screen.view()->bounds())) {
        overlay->loadingText = localized("viewer.export_title") + u'\n' + localized("viewer.export_subtitle");
        screen.view()->addSubview(overlay);
        ExportVideoObservers::shared().progress = 0.01F;
    }
    ProgressSign(const ProgressSign&) = delete;
    ProgressSign& operator=(const ProgressSign&) = delete;
    ~ProgressSign() { overlay->removeFromSuperview(); }

private:
    const Ref<ExportVideoLoadingView> overlay;
};

} // namespace

// What was chosen a moment ago belongs to it, and says whether it is a film.
Task<> CollageVC::exportWhenComplete(bool showInEditor) {
    const Ref<CollageVC> self(this);
    // Whoever presses twice means it once.
    if (std::exchange(isAwaitingMedia, true)) co_return;
    co_await mediaCome();
    isAwaitingMedia = false;
    // The person may have left.
    if (view()->window()) exportCollage(showInEditor);
}

void CollageVC::exportCollage(bool showInEditor) {
    if (!canvas().isComplete())
        return void(Task<>::start([self = Ref(this), showInEditor] { return self->exportWhenComplete(showInEditor); }));
    const bool hasFilm =
        std::ranges::any_of(canvas().containers, [](const auto& cell) { return cell->mediaView->isVideo(); });
    if (!hasFilm) return startExport(0, showInEditor);
    UISelectionFeedbackGenerator().selectionChanged();
    const auto quality = [&](int framesPerSecond) {
        return weakly(this, [framesPerSecond, showInEditor](CollageVC& self, UIAlertAction&) {
            self.startExport(framesPerSecond, showInEditor);
        });
    };
    OrvaneAlert(u"✌️"_s)
        .roundedMessage(u"chooseQCollage"_s)
        .defaultAction(u"collageQBest"_s, quality(60))
        .defaultAction(u"collageQGood"_s, quality(30))
        .cancelAction(u"cancel"_s)
        .show();
}

void CollageVC::startExport(int framesPerSecond, bool showInEditor) {
    if (std::exchange(isExporting, true)) return;
    UISelectionFeedbackGenerator().selectionChanged();
    for (const auto& cell : canvas().containers)
        if (const auto& player = cell->mediaView->mediaView->videoView->player()) player->pause();
    reportCollageExport(model->item.id);
    exporting = Task<>::start([weak = Weak<CollageVC>(this), framesPerSecond, showInEditor]() -> Task<> {
        const auto self = weak.lock();
        if (!self) co_return;
        std::optional<Error> failure;
        try {
            // A person may go on meanwhile.
            const Ref<CollageInfo> shown = self->collageInfo();
            self->history->beginSharing();
            PickedAsset result =
                co_await (framesPerSecond > 0 ? self->exportFilm(framesPerSecond) : self->exportPicture());
            result.collageInfo = shown;
            co_await self->endQuestion();
            self->finish(std::move(result), showInEditor);
        } catch (const CancellationError&) {
        } catch (const Error& error) {
            failure = error;
        }
        self->isExporting = false;
        self->setupNavigationItems();
        if (!failure || Task<>::isCancelled()) co_return;
        co_await self->endQuestion();
        showFailure(*failure);
    });
}

void CollageVC::askToStop(ExportEnd end) {
    isAskingToStop = true;
    askToStopExport(end,
                    weakly(this,
                           [](CollageVC& self) {
                               self.isAskingToStop = false;
                               self.exporting.cancel();
                           }),
                    weakly(this, [](CollageVC& self) { self.isAskingToStop = false; }));
}

// What is finished comes in its place.
Task<> CollageVC::endQuestion() {
    if (!std::exchange(isAskingToStop, false) || !presentedViewController()) co_return;
    co_await continuation<>([this](const Continuation<>& closed) { dismiss(true, [closed] { closed.resume(); }); });
}

Task<PickedAsset> CollageVC::exportPicture() {
    PickedAsset result = newResult(".png", false);
    {
        const BusySign sign;
        const double width = model->canvasSize.width * screenScale;
        result.picture = co_await onPool([tree = canvas().result(), width, file = result.url] {
            const Ref<UIImage> image = renderCollage(tree, width);
            writePNG(image->cgImage(), file);
            return image;
        });
    }
    co_return result;
}

Task<PickedAsset> CollageVC::exportFilm(int framesPerSecond) {
    const PickedAsset result = newResult(".mov", true);
    {
        const ProgressSign sign(*this);
        const auto film = co_await CollageExportVideoService::makeFilm(canvas(), model->canvasSize, framesPerSecond);
        const auto session = film->buildExportSession(AVAssetExportPreset::highestQuality);
        if (!session) throw ShareError(ShareError::unknown);
        session->outputURL = result.url;
        co_await runExport(session,
                           [](double done) { ExportVideoObservers::shared().progress = float(std::max(done, 0.01)); });
        if (session->status() != AVAssetExportSessionStatus::completed)
            throw session->error().value_or(ShareError(ShareError::unknown));
        constexpr double timeToSeeTheEnd = 0.3;
        ExportVideoObservers::shared().progress = 1.0F;
        co_await Task<>::sleep(timeToSeeTheEnd);
    }
    co_return result;
}

void CollageVC::finish(PickedAsset result, bool showInEditor) {
    if (!showInEditor) return save(result);
    AnalyticsProvider::reportEvent(u"Subtitles"_s, u"Show Collage Editor"_s);
    // It closes this screen once the page has the collage.
    if (customShareHandler) return customShareHandler(result);
    openEditor(result);
    history->collageWasShared();
}

Ref<CollageInfo> CollageVC::collageInfo() const {
    const auto info = make<CollageInfo>();
    info->collageTemplateID = model->item;
    info->canvasSize = model->canvasSize;
    info->borderColor = Gradient(model->color.get());
    info->borderWidth = model->dividerWidth;
    info->cornerRadius = model->canvasCorner;
    for (const auto& [media, place] : canvas().contents()) {
        if (media) {
            info->items.push_back(media->copy());
            info->items.back()->cell = int(info->transforms.size());
        }
        info->transforms.push_back(place);
    }
    return info;
}

void CollageVC::openEditor(const PickedAsset& result) {
    const auto project = ProjectManager::shared()->createProject();
    project->loadModels();
    EditorModel& page = *project->currentModel.get();
    page.canvasType = CanvasType::original;
    setBackgroundMedia(page, result);
    const auto editor = makeEditor(project);
    if (!editor) return;
    editor->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    topPresentedViewController()->present(editor, true);
}

void CollageVC::save(const PickedAsset& result) {
    ExportResult finished{result.isVideo ? ExportType::video : ExportType::image, {result.url}};
    nameFiles(finished, localized("Collage"));
    // The file stays until it is saved.
    saveToPhotos(finished, [result, self = Ref(this)](const std::optional<Error>& error) {
        if (!error) self->history->collageWasShared();
        tellOfSaving(error);
    });
}
