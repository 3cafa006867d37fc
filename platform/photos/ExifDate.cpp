/*
 * Reads the date a picture was taken from its camera details, or nothing if there is none that
 * parses.
 */
#include "platform/photos/ExifDate.h"

#include "platform/graphics/CameraDetails.h"

#include <QDateTime>

using namespace Qt::StringLiterals;

std::optional<Date> exifDate(const QByteArray& file) {
    const auto details = cameraDetails(file);
    auto found = details.find(u"DateTimeOriginal"_s);
    // The date of the last change stands in where that of the shot is missing.
    if (found == details.end()) found = details.find(u"DateTime"_s);
    if (found == details.end()) return std::nullopt;
    const auto date = QDateTime::fromString(found->second.text().value_or(QString()), "yyyy:MM:dd HH:mm:ss");
    if (!date.isValid()) return std::nullopt;
    return Date::since1970(double(date.toMSecsSinceEpoch()) / 1000);
}
