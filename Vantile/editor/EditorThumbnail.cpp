#include "Vantile/editor/EditorThumbnail.h"

#include "Vantile/canvas/EditorView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/rendering/PreviewVideoView.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/thumbnailFileName.h"
#include "platform/foundation/Continuation.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"

namespace {

QUrl thumbnailFile(const Project& project) {
    return appendingPathComponent(project.url(), thumbnailFileName());
}

// Of the page on which the project opens; of a film, the picture that is seen.
Task<Ref<UIImage>> pictureOf(Ref<EditorView> canvas, Ref<Project> project) {
    if (project->currentPage > 0) {
        co_await project->prepareModel(0);
        co_return co_await paintedThumbnail(project->model(0), thumbnailSide);
    }
    const Ref<EditorModel> page = project->currentModel;
    if (!as<PreviewVideoView>(canvas->backgroundAssetView.get())) co_return canvas->makeCanvasSnapshot();
    const auto frame = co_await continuation<Ref<UIImage>>([&](const Continuation<Ref<UIImage>>& answer) {
        page->captureCurrentFrame(thumbnailSide, [answer](const Ref<UIImage>& shown) { answer.resume(shown); });
    });
    co_return canvas->captureCanvas(frame);
}

} // namespace

Task<> EditorThumbnail::write() {
    isForgotten = false;
    const Ref<Project> shown = project;
    try {
        const Ref<UIImage> image = co_await pictureOf(canvas, shown);
        if (!image || shown->isEmpty() || shown->loadError()) co_return;
        // A picture from before shows more, and when all is there, lists make one.
        if (!shown->missingItems().empty()) co_return;
        const QUrl file = thumbnailFile(*shown);
        if (!shown->unloadedItems().empty() && FileManager::fileExists(file)) co_return;
        co_await onPool([image, file] { FileManager::write(pngData(image), file); });
    } catch (const Error& error) {
        print("The project's picture could not be written: " + error.localizedDescription());
    }
}

void EditorThumbnail::forget() {
    if (std::exchange(isForgotten, true)) return;
    const QUrl file = thumbnailFile(*project);
    try {
        if (FileManager::fileExists(file)) FileManager::removeItem(file);
    } catch (const Error& error) {
        // Where nothing can be removed, nothing can be saved either, which the next save tells.
        print("The project's picture could not be removed: " + error.localizedDescription());
    }
}
