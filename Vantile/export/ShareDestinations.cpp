#include "Vantile/export/ShareDestinations.h"

#include "Vantile/store/explanation.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/OpenURL.h"
#include "platform/foundation/UTType.h"
#include "platform/graphics/UIImage.h"
#include "platform/photos/PHPhotoLibrary.h"
#include "platform/ui/UIPasteboard.h"

namespace {

QString storiesKey(ExportType type) {
    switch (type) {
    case ExportType::video:
        return QStringLiteral("com.instagram.sharedSticker.backgroundVideo");
    case ExportType::sticker:
        return QStringLiteral("com.instagram.sharedSticker.stickerImage");
    case ExportType::image:
    case ExportType::gif:
        break;
    }
    return QStringLiteral("com.instagram.sharedSticker.backgroundImage");
}

std::optional<QByteArray> contents(const QUrl& file) {
    try {
        return FileManager::read(file);
    } catch (const Error&) {
        return std::nullopt;
    }
}

} // namespace

bool copyToPasteboard(const ExportResult& result) {
    UIPasteboard& pasteboard = UIPasteboard::general();
    const QUrl& file = result.files.front();
    if (result.type == ExportType::gif || result.type == ExportType::video) {
        const auto bytes = contents(file);
        if (bytes)
            pasteboard.setData(*bytes, result.type == ExportType::gif ? QStringLiteral("com.compuserve.gif")
                                                                      : QStringLiteral("public.mpeg-4"));
        return bytes.has_value();
    }
    const Ref<UIImage> image = UIImage::fromFile(file.toLocalFile());
    if (!image) return false;
    if (result.files.size() > 1) {
        pasteboard.setFiles(result.files);
    } else {
        pasteboard.setImage(image);
    }
    return true;
}

bool shareToStories(const ExportResult& result) {
    constexpr double fiveMinutes = 300;
    const auto bytes = contents(result.files.front());
    if (!bytes) return true;
    const QUrl stories(QStringLiteral("instagram-stories://share?source_application=orvane.stories"));
    if (!canOpenURL(stories)) return false;
    UIPasteboard::general().setItem({{storiesKey(result.type), *bytes}},
                                    Clock::current().now().addingTimeInterval(fiveMinutes));
    openURL(stories);
    return true;
}

void saveToPhotos(const ExportResult& result, std::function<void(const std::optional<Error>&)> completion) {
    PHPhotoLibrary::shared().performChanges(
        [&](PHPhotoLibrary::Changes& changes) {
            for (const QUrl& file : result.files) {
                const bool isFilm = UTType::ofFile(file.fileName()).conformsTo(QStringLiteral("public.movie"));
                changes.addAsset(isFilm ? PHAssetResourceType::video : PHAssetResourceType::photo, file);
            }
        },
        [completion = std::move(completion)](bool, const std::optional<Error>& error) { completion(error); });
}

QString saveFailureMessage(const std::optional<Error>& error) {
    const int photosCode = error && error->domain() == QLatin1String(PHPhotosError::domain) ? error->code() : 0;
    switch (photosCode) {
    case PHPhotosError::accessRestricted:
    case PHPhotosError::accessRestricted + 1:
        return localized(QStringLiteral("Can't access your Photos library. Enable access in Settings → Privacy & "
                                        "Security → Photos, then try again."));
    case PHPhotosError::missingResource:
        return localized(QStringLiteral("The exported file could not be found. Please export it again."));
    case PHPhotosError::notEnoughSpace:
        return localized(
            QStringLiteral("Not enough storage on your device to save the video. Free up space in Settings → General "
                           "→ iPhone Storage (remove some photos, videos, or apps), then try again."));
    default:
        break;
    }
    if (error && isDiskFull(*error)) return explanation(*error);
    if (error && !error->localizedDescription().isEmpty())
        return localized(QStringLiteral("Couldn't save the video: ")) + error->localizedDescription();
    return localized(QStringLiteral("Couldn't save the video. Please try again."));
}
