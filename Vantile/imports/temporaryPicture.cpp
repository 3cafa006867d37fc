#include "Vantile/imports/temporaryPicture.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/ImageData.h"

#include <QUuid>

using namespace Qt::StringLiterals;

std::optional<QUrl> temporaryPicture(const Ref<UIImage>& image) {
    const QByteArray file = image ? pngData(image) : QByteArray();
    if (file.isEmpty()) return std::nullopt;
    // One of its own for each: the last one may still be on its way to the page.
    const QUrl url = appendingPathComponent(FileManager::temporaryDirectory(),
                                            QUuid::createUuid().toString(QUuid::WithoutBraces) + ".png");
    try {
        FileManager::write(file, url);
        return url;
    } catch (const std::exception& error) {
        print(u"A picture cannot be put aside: "_s + QString::fromUtf8(error.what()));
        return std::nullopt;
    }
}
