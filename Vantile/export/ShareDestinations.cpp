#include "Vantile/export/ShareDestinations.h"

#include "Vantile/store/explanation.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/OpenURL.h"
#include "platform/graphics/UIImage.h"
#include "platform/photos/PHPhotoLibrary.h"
#include "platform/ui/UIPasteboard.h"

#include <algorithm>

namespace {

// Of the first page, as "Stories" take no more.
QString storiesKey(const ExportResult& result) {
    if (isFilm(result.files.front())) return QStringLiteral("com.instagram.sharedSticker.backgroundVideo");
    return result.type == ExportType::sticker ? QStringLiteral("com.instagram.sharedSticker.stickerImage")
                                              : QStringLiteral("com.instagram.sharedSticker.backgroundImage");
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
    if (result.files.size() > 1) {
        if (!std::ranges::all_of(result.files, FileManager::fileExists)) return false;
        pasteboard.setFiles(result.files);
        return true;
    }
    if (isGIF(file) || isFilm(file)) {
        const auto bytes = contents(file);
        if (bytes)
            pasteboard.setData(*bytes,
                               isGIF(file) ? QStringLiteral("com.compuserve.gif") : QStringLiteral("public.mpeg-4"));
        return bytes.has_value();
    }
    const Ref<UIImage> image = UIImage::fromFile(file.toLocalFile());
    if (image) pasteboard.setImage(image);
    return image != nullptr;
}

std::optional<QString> shareToStories(const ExportResult& result) {
    constexpr double fiveMinutes = 300;
    const QUrl stories(QStringLiteral("instagram-stories://share?source_application=orvane.stories"));
    if (!canOpenURL(stories)) return QStringLiteral("viewer.share_insta_error");
    const auto bytes = contents(result.files.front());
    if (!bytes) return QStringLiteral("The exported file could not be found. Please export it again.");
    UIPasteboard::general().setItem({{storiesKey(result), *bytes}},
                                    Clock::current().now().addingTimeInterval(fiveMinutes));
    openURL(stories);
    return std::nullopt;
}

void saveToPhotos(const ExportResult& result, std::function<void(const std::optional<Error>&)> completion) {
    PHPhotoLibrary::shared().performChanges(
        [&](PHPhotoLibrary::Changes& changes) {
            for (const QUrl& file : result.files) {
                changes.addAsset(isFilm(file) ? PHAssetResourceType::video : PHAssetResourceType::photo, file);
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
