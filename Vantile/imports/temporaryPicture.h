#pragma once

#include "platform/foundation/Object.h"

#include <QUrl>

#include <optional>

class UIImage;

// Writes a picture to a file for whoever places it on a page. Nothing when it cannot be written.
std::optional<QUrl> temporaryPicture(const Ref<UIImage>& image);
