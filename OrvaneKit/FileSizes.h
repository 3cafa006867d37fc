#pragma once

#include "platform/foundation/Date.h"
#include "platform/foundation/Object.h"

#include <cstdint>
#include <optional>

class QString;
class QUrl;
class UIImage;

// Each is 1024 of the one before.
enum class DataUnits { byte, kilobyte, megabyte, gigabyte };
// By the same names.
std::optional<DataUnits> dataUnit(const QString& name);

// How much the image takes as PNG, in whole units.
std::int64_t fileSizeIn(const Ref<UIImage>& image, DataUnits unit);

// A file that is not there has no bytes, which the log tells.
std::int64_t fileSize(const QUrl& file);
// "1.6 MB"
QString fileSizeString(const QUrl& file);
// In whole ones of 1024 × 1024 bytes.
std::optional<std::int64_t> fileSizeInMB(const QUrl& file);

struct FileAttributes {
    std::int64_t size;
    std::optional<Date> creationDate;
    Date modificationDate;
    bool isDirectory;
};
// None for what is not there, which the log tells.
std::optional<FileAttributes> attributes(const QUrl& file);
