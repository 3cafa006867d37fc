/*
 * Finds the picture of a project in three steps: a cache in memory, the thumbnail file, and, if
 * there is no file, painting the first page. Painting writes the file and then starts over from
 * `loadProjectThumbnail`, so a new picture takes the same way through reading, scaling and caching
 * as an old one.
 */
#include "Vantile/browser/ProjectThumbnails.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/export/renderSceneImage.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/thumbnailFileName.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/MemoryCache.h"
#include "platform/foundation/Task.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/ImageData.h"

#include <QDateTime>
#include <QFileInfo>

namespace {

// In pixels.
constexpr int maximumSide = 600;
// Counted at four bytes a pixel: a picture of 600 by 600 takes 1,440,000, so 72 of them fit.
constexpr std::int64_t memory = 100 << 20;

// Each time a project is closed, its file is written anew.
struct Thumbnail {
    // Tells whether the image still belongs to the file: the cache is keyed by path, which stays
    // the same when the file is rewritten.
    QDateTime written;
    Ref<UIImage> image;
};

MemoryCache<Thumbnail>& recentThumbnails() {
    static MemoryCache<Thumbnail> cache(1000, memory);
    return cache;
}

// Null for a file that is missing, damaged or no picture.
Ref<UIImage> readThumbnail(const QUrl& file) {
    try {
        const auto source = CGImageSource::create(FileManager::read(file));
        const auto image = source ? source->thumbnail(maximumSide) : nullptr;
        return image ? make<UIImage>(image) : nullptr;
    } catch (const Error&) {
        return nullptr;
    }
}

// The program ended while the project was open.
Task<> makeThumbnail(Ref<Project> project, QUrl file, std::function<void(const Ref<UIImage>&)> show) {
    co_await project->prepareModel(0);
    const Ref<EditorModel> page = project->model(0);
    // Leaves without calling `show`, which has had its null already. A page with missing items is
    // not painted, as the file would go on showing it without them.
    if (!page || project->isEmpty() || !project->missingItems().empty()) co_return;
    try {
        const Ref<UIImage> made = co_await paintedThumbnail(page, thumbnailSide);
        // Another cell may have asked as well.
        if (!FileManager::fileExists(file)) co_await onPool([=] { FileManager::write(pngData(made), file); });
    } catch (const Error& error) {
        print("The picture of a project cannot be made: " + error.localizedDescription());
        // Must not go on to the call below: without a file that would start this function again,
        // over and over.
        co_return;
    }
    loadProjectThumbnail(project, std::move(show));
}

} // namespace

void loadProjectThumbnail(const Ref<Project>& project, std::function<void(const Ref<UIImage>&)> show) {
    const QUrl file = appendingPathComponent(project->url(), thumbnailFileName());
    const QFileInfo info(file.toLocalFile());
    if (!info.exists()) {
        // The cell is cleared at once; `show` is called a second time if a picture can be made.
        show(nullptr);
        Task<>::start([=, show = std::move(show)] { return makeThumbnail(project, file, show); });
        return;
    }
    const QString path = info.filePath();
    // Taken before the reading. If the file is rewritten meanwhile, the stored date no longer
    // matches and the next call reads again.
    const QDateTime written = info.lastModified();
    const auto recent = recentThumbnails().object(path);
    if (recent && recent->written == written) return show(recent->image);
    DispatchQueue::global(QualityOfService::userInitiated).async([=, show = std::move(show)]() mutable {
        const auto image = readThumbnail(file);
        // A failure is not cached, so the next call tries again.
        if (image) {
            const CGSize size = image->size();
            recentThumbnails().setObject(path, {written, image}, std::int64_t(size.width * size.height * 4));
        }
        // `show` is called on the main queue, also with null.
        DispatchQueue::main().async([image, show = std::move(show)] { show(image); });
    });
}
