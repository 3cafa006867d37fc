/*
 * Reads sizes and dates of files and states sizes in units. fileSize() and fileSizeInMB() get
 * theirs from sizeOf(), which prints a failure; the first turns it into 0, the second into
 * nothing.
 */
#include "OrvaneKit/FileSizes.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/graphics/ImageData.h"

#include <QDateTime>
#include <QFileInfo>

namespace {

// Each unit is 1024 of the one before, so the values of DataUnits have to keep their order: 2, the
// megabyte, gives 1 << 20 = 1048576.
std::int64_t bytesIn(DataUnits unit) {
    return std::int64_t{1} << (10 * int(unit));
}

std::optional<std::int64_t> sizeOf(const QUrl& file) {
    const auto size = FileManager::fileSize(file);
    if (!size) print(QLatin1String("FileAttribute error: cannot read ") + file.fileName());
    return size;
}

} // namespace

std::optional<DataUnits> dataUnit(const QString& name) {
    constexpr const char* names[] = {"byte", "kilobyte", "megabyte", "gigabyte"};
    for (int unit = 0; unit < 4; ++unit) {
        if (name == QLatin1String(names[unit])) return DataUnits(unit);
    }
    return std::nullopt;
}

std::optional<FileAttributes> attributes(const QUrl& file) {
    const QFileInfo info(file.toLocalFile());
    if (!info.exists()) {
        print(QLatin1String("FileAttribute error: there is no ") + file.fileName());
        return std::nullopt;
    }
    return FileAttributes{.size = info.size(),
                          .creationDate = FileManager::creationDate(file),
                          .modificationDate = Date::since1970(double(info.lastModified().toMSecsSinceEpoch()) / 1000),
                          .isDirectory = info.isDir()};
}

// Measures the image encoded as PNG, whatever file it came from. Only whole units count: 1500000
// bytes are 1 megabyte.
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
    // Rounds down, so a file below 1048576 bytes has 0, which differs from the nothing of an
    // unreadable one.
    return *size / bytesIn(DataUnits::megabyte);
}
