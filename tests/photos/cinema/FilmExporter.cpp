/*
 * Exports a film to a temporary file and hands that file to the photo library, with an alert for
 * the progress and another for the outcome. The way leads from start() through showProgress() to
 * the session, whose end comes back to exported() on the main queue, and from there to tell(),
 * unless the person cancelled. The session marks an export under way, and the folder has to last
 * until the library has taken the file.
 */
#include "tests/photos/cinema/FilmExporter.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Timer.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/photos/PHPhotoLibrary.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIProgressView.h"

FilmExporter::FilmExporter(UIViewController& screen, const Ref<AVAsset>& film, const QString& name)
    : screen(&screen)
    , film(film)
    , name(name) {}

void FilmExporter::start() {
    // A second call during an export does nothing. exported() empties the session, after which a
    // new start is possible.
    if (session) return;
    session = AVAssetExportSession::create(film, AVAssetExportPreset::highestQuality);
    if (!session) return tell("Not exported", "There is nothing in this film.");
    folder = std::make_unique<QTemporaryDir>();
    session->outputURL = QUrl::fromLocalFile(folder->filePath(name + ".mov"));
    showProgress();
    // The session gets only a weak hold on the exporter, and its end is taken to the main queue,
    // where the alerts belong.
    const auto done = weakly(this, [](FilmExporter& self) { self.exported(); });
    session->exportAsynchronously([done] { DispatchQueue::main().async(done); });
}

void FilmExporter::showProgress() {
    alert = make<UIAlertController>("Exporting", name, UIAlertController::Style::alert);
    const auto bar = make<UIProgressView>();
    bar->setFrame({{}, {UIAlertController::width - 32, bar->intrinsicContentSize().height}});
    alert->setContentView(bar);
    // Cancelling only asks the session to stop. Tidying up is left to exported(), which finds the
    // status "cancelled" and removes the folder without a message.
    alert->addAction(make<UIAlertAction>("Cancel", UIAlertAction::Style::cancel,
                                         [session = session](UIAlertAction&) { session->cancelExport(); }));
    if (const auto living = screen.lock()) living->present(alert, true);
    timer = make<Timer>(0.1, Timer::repeating, [bar, session = session] { bar->setProgress(session->progress()); });
}

void FilmExporter::exported() {
    timer->invalidate();
    // Taken out of the member to allow the next start, but kept here, as its status, error and
    // file are still needed.
    const auto ended = std::exchange(session, nullptr);
    if (ended->status() == AVAssetExportSessionStatus::cancelled) return folder.reset();
    if (const auto error = ended->error()) return tell("Not exported", error->localizedDescription());
    PHPhotoLibrary::shared().performChanges(
        [&](PHPhotoLibrary::Changes& changes) { changes.addAsset(PHAssetResourceType::video, ended->outputURL); },
        [self = Ref<FilmExporter>(this)](bool isSaved, const std::optional<Error>& error) {
            if (isSaved) return self->tell("Exported", "The film is in " + PHPhotoLibrary::ownFolder());
            self->tell("Not saved", error ? error->localizedDescription() : QString());
        });
}

void FilmExporter::tell(const QString& title, const QString& message) {
    folder.reset();
    const auto result = make<UIAlertController>(title, message, UIAlertController::Style::alert);
    result->addAction(make<UIAlertAction>("OK", UIAlertAction::Style::default_));
    // Holds copies and not the exporter, so it can still run after the exporter is gone. If the
    // screen has gone, nothing is shown.
    const auto show = [screen = screen, result] {
        if (const auto living = screen.lock()) living->present(result, true);
    };
    // The result waits until the progress alert has been dismissed. For an empty film there is no
    // such alert, and the result appears at once.
    if (const auto progress = std::exchange(alert, nullptr)) return progress->dismiss(true, show);
    show();
}
