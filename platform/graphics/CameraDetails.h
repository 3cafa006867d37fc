#pragma once

#include "platform/foundation/Value.h"
#include "platform/graphics/UIImage.h"

#include <map>

// What a camera has written into the file of a photo, of which the first part will do: DateTimeOriginal, DateTime,
// Make, Model and Orientation as they stand there, Latitude and Longitude in degrees. What is missing or damaged is
// left out.
std::map<QString, Value> cameraDetails(const QByteArray& file);

// How the camera was held, out of the details alone, as PNG and WebP store them.
UIImageOrientation orientationIn(const QByteArray& details);
