#include "platform/photos/ExifDate.h"

#include "platform/graphics/CameraDetails.h"

#include <QDateTime>

std::optional<Date> exifDate(const QByteArray& file) {
    const auto details = cameraDetails(file);
    auto found = details.find(QStringLiteral("DateTimeOriginal"));
    if (found == details.end()) found = details.find(QStringLiteral("DateTime"));
    if (found == details.end()) return std::nullopt;
    const auto date = QDateTime::fromString(found->second.text().value_or(QString()), "yyyy:MM:dd HH:mm:ss");
    if (!date.isValid()) return std::nullopt;
    return Date::since1970(double(date.toMSecsSinceEpoch()) / 1000);
}
