/*
 * Makes the small pictures that stand for exported files. Where the export left a picture at hand
 * it is used; otherwise the file is read, as the first picture of a film, a whole GIF or a plain
 * image. The thumbnail is made from the first picture found.
 */
#include "Vantile/export/ResultPreview.h"

#include "PellamFoundation/Images.h"
#include "Vantile/export/ExportResult.h"
#include "animated-image/ZqImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"

namespace {

constexpr CGSize screen{780, 1200}, inFan{800, 800}, inMessage{200, 200};

Ref<UIImage> firstPicture(const QUrl& film) {
    const auto generator = make<AVAssetImageGenerator>(make<AVURLAsset>(film));
    // Without it, a film that is stored on its side would be shown that way.
    generator->appliesPreferredTrackTransform = true;
    try {
        return make<UIImage>(generator->copyCGImage(CMTime::zero));
    } catch (const Error&) {
        return nullptr;
    }
}

Ref<UIImage> pictureOf(const QUrl& file) {
    if (isFilm(file)) return firstPicture(file);
    const QString path = file.toLocalFile();
    return isGIF(file) ? Ref<UIImage>(ZqImage::fromFile(path)) : UIImage::fromFile(path);
}

} // namespace

Ref<UIImage> previewOf(const Ref<UIImage>& picture) {
    return resizedByDrawing(picture, screen);
}

ResultPreview previewOf(const ExportResult& result) {
    ResultPreview preview;
    for (std::size_t i = 0; i < result.files.size(); ++i) {
        const QUrl& file = result.files[i];
        // There may be fewer pictures than files, or empty places among them; both mean that the
        // file has to be read.
        const Ref<UIImage> atHand = i < result.pictures.size() ? result.pictures[i] : nullptr;
        const Ref<UIImage> picture = atHand ? atHand : pictureOf(file);
        // A file that can't be read is left out, so the positions in the preview may differ from
        // those in result.files.
        if (!picture) continue;
        // One that moves has to stay as it is.
        preview.pictures.push_back(isGIF(file) ? picture
                                               : resizedByDrawing(picture, result.files.size() > 1 ? inFan : screen));
    }
    if (!preview.pictures.empty()) preview.thumbnail = resizedByDrawing(preview.pictures.front(), inMessage);
    return preview;
}
