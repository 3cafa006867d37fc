#include "Vantile/browser/ProjectThumbnails.h"

#include "Vantile/store/Project.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/MemoryCache.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"

#include <QDateTime>
#include <QFileInfo>

namespace {

constexpr int maximumSide = 600; // pixels
constexpr std::int64_t memory = 100 << 20;

MemoryCache<Ref<UIImage>>& recentThumbnails() {
    static MemoryCache<Ref<UIImage>> cache(1000, memory);
    return cache;
}

Ref<UIImage> readThumbnail(const QUrl& file) {
    try {
        const auto source = CGImageSource::create(FileManager::read(file));
        const auto image = source ? source->thumbnail(maximumSide) : nullptr;
        return image ? make<UIImage>(image) : nullptr;
    } catch (const Error&) {
        return nullptr;
    }
}

} // namespace

void loadProjectThumbnail(const Project& project, std::function<void(const Ref<UIImage>&)> show) {
    const QUrl file = appendingPathComponent(project.url(), "thumbnail.png");
    const QFileInfo info(file.toLocalFile());
    if (!info.exists()) return show(nullptr);
    const QString key = info.filePath() + '|' + QString::number(info.lastModified().toMSecsSinceEpoch());
    if (const auto recent = recentThumbnails().object(key)) return show(*recent);
    DispatchQueue::global(QualityOfService::userInitiated).async([file, key, show = std::move(show)]() mutable {
        const auto image = readThumbnail(file);
        if (image) {
            const CGSize size = image->size();
            recentThumbnails().setObject(key, image, std::int64_t(size.width * size.height * 4));
        }
        DispatchQueue::main().async([image, show = std::move(show)] { show(image); });
    });
}
