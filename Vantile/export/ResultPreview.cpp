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
    generator->appliesPreferredTrackTransform = true;
    try {
        return make<UIImage>(generator->copyCGImage(CMTime::zero));
    } catch (const Error&) {
        return nullptr;
    }
}

} // namespace

ResultPreview previewOf(const ExportResult& result) {
    ResultPreview preview;
    for (const QUrl& file : result.files) {
        const QString path = file.toLocalFile();
        const Ref<UIImage> picture = isFilm(file)  ? firstPicture(file)
                                     : isGIF(file) ? Ref<UIImage>(ZqImage::fromFile(path))
                                                   : UIImage::fromFile(path);
        if (!picture) continue;
        // One that moves has to stay as it is.
        preview.pictures.push_back(isGIF(file) ? picture
                                               : resizedByDrawing(picture, result.files.size() > 1 ? inFan : screen));
    }
    if (!preview.pictures.empty()) preview.thumbnail = resizedByDrawing(preview.pictures.front(), inMessage);
    return preview;
}
