/*
 * Passes exported files on to the clipboard, to Stories or to the photo library, and puts a failed
 * save into words. The files are read or looked up only when they are shared, so one that has gone
 * by then shows up as a failure. Copying and Stories take the first file without asking, so the
 * result must have at least one.
 */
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

using namespace Qt::StringLiterals;

namespace {

// Of the first page, as "Stories" take no more.
QString storiesKey(const ExportResult& result) {
    // The file is asked before the type: a result of several pages may begin with a film or with a
    // picture, whatever its type says.
    if (isFilm(result.files.front())) return u"com.instagram.sharedSticker.backgroundVideo"_s;
    return result.type == ExportType::sticker ? u"com.instagram.sharedSticker.stickerImage"_s
                                              : u"com.instagram.sharedSticker.backgroundImage"_s;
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
    // Several files, or a film, are copied as files. A single GIF goes as its bytes, which keeps
    // it moving, and any other picture as an image.
    if (result.files.size() > 1 || isFilm(file)) {
        // Looked up before the clipboard is touched: if one of them is missing, what was copied
        // earlier remains.
        if (!std::ranges::all_of(result.files, FileManager::fileExists)) return false;
        pasteboard.setFiles(result.files);
        return true;
    }
    if (isGIF(file)) {
        const auto bytes = contents(file);
        if (bytes) pasteboard.setData(*bytes, u"com.compuserve.gif"_s);
        return bytes.has_value();
    }
    const Ref<UIImage> image = UIImage::fromFile(file.toLocalFile());
    if (image) pasteboard.setImage(image);
    return image != nullptr;
}

std::optional<QString> shareToStories(const ExportResult& result) {
    constexpr double fiveMinutes = 300;
    const QUrl stories(u"instagram-stories://share?source_application=orvane.stories"_s);
    // This question and the reading of the file come first, so that the clipboard is replaced only
    // when there is something to open and to show.
    if (!canOpenURL(stories)) return u"viewer.share_insta_error"_s;
    const auto bytes = contents(result.files.front());
    if (!bytes) return u"The exported file could not be found. Please export it again."_s;
    // The other app takes the picture from the clipboard, so it has to be there before the link is
    // opened. It expires after five minutes, so that a large film doesn't stay there.
    UIPasteboard::general().setItem({{storiesKey(result), *bytes}},
                                    Clock::current().now().addingTimeInterval(fiveMinutes));
    openURL(stories);
    return std::nullopt;
}

// The completion is moved into the handler, which may run after this function has returned. It is
// called unchecked, so it must not be empty.
void saveToPhotos(const ExportResult& result, std::function<void(const std::optional<Error>&)> completion) {
    PHPhotoLibrary::shared().performChanges(
        [&](PHPhotoLibrary::Changes& changes) {
            for (const QUrl& file : result.files) {
                // What is not a film is added as a photo, a GIF too.
                changes.addAsset(isFilm(file) ? PHAssetResourceType::video : PHAssetResourceType::photo, file);
            }
        },
        [completion = std::move(completion)](bool, const std::optional<Error>& error) { completion(error); });
}

QString saveFailureMessage(const std::optional<Error>& error) {
    // Codes mean something only within their domain: the same number from elsewhere must not lead
    // to advice about Photos. Such errors get 0 here and go on to the general explanation.
    const int photosCode = error && error->domain() == QLatin1String(PHPhotosError::domain) ? error->code() : 0;
    switch (photosCode) {
    case PHPhotosError::accessRestricted:
    case PHPhotosError::accessRestricted + 1:
        return localized(u"Can't access your Photos library. Enable access in Settings → Privacy & "
                         "Security → Photos, then try again."_s);
    case PHPhotosError::missingResource:
        return localized("The exported file could not be found. Please export it again.");
    case PHPhotosError::notEnoughSpace:
        return localized(u"Not enough storage on your device to save the video. Free up space in Settings → General "
                         "→ iPhone Storage (remove some photos, videos, or apps), then try again."_s);
    default:
        break;
    }
    // A save can fail without an error, and then only the general sentence is left.
    return error ? explanation(*error) : localized("Couldn't save the video. Please try again.");
}
