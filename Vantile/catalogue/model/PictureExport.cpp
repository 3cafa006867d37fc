/*
 * Loads a picture, tints and pads it and writes it as a PNG. A thrown Error ends as nullopt, just
 * like a missing picture.
 */
#include "Vantile/catalogue/model/PictureExport.h"

#include "PellamFoundation/Images.h"
#include "gradients/Tinting.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/ImageData.h"

QUrl placeForExport(const QString& name) {
    const QUrl url = appendingPathComponent(FileManager::documentDirectory(), name);
    if (FileManager::fileExists(url)) FileManager::removeItem(url);
    return url;
}

std::optional<QUrl> exportPicture(const std::optional<QUrl>& picture, const std::optional<Gradient>& tint,
                                  const QString& name) {
    try {
        // Comes before the picture is loaded, so that a failure there does not leave the last
        // export behind under this name.
        const QUrl url = placeForExport(name);
        const auto image = picture ? UIImage::fromFile(picture->toLocalFile()) : nullptr;
        if (!image) return std::nullopt;
        const QByteArray file = pngData(padImageToMinimumSize(tinted(image, tint)));
        if (file.isEmpty()) return std::nullopt;
        FileManager::write(file, url);
        return url;
    } catch (const Error&) {
        return std::nullopt;
    }
}
