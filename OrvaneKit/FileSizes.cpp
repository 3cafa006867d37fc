#include "OrvaneKit/FileSizes.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/graphics/ImageData.h"

namespace {

std::int64_t bytesIn(DataUnits unit) {
    return std::int64_t{1} << (10 * int(unit));
}

std::optional<std::int64_t> sizeOf(const QUrl& file) {
    const auto size = FileManager::fileSize(file);
    if (!size) print(QLatin1String("FileAttribute error: cannot read ") + file.fileName());
    return size;
}

} // namespace

std::int64_t fileSizeIn(const Ref<UIImage>& image, DataUnits unit) {
    return pngData(image).size() / bytesIn(unit);
}

std::int64_t fileSize(const QUrl& file) {
    return sizeOf(file).value_or(0);
}

QString fileSizeString(const QUrl& file) {
    return fileSizeText(fileSize(file));
}

std::optional<std::int64_t> fileSizeInMB(const QUrl& file) {
    const auto size = sizeOf(file);
    if (!size) return {};
    return *size / bytesIn(DataUnits::megabyte);
}
