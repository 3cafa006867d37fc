#pragma once

#include <optional>

class QString;
class QUrl;

// Copies a file that belongs to somebody else into the temporary folder, under a name of its own. Without an extension
// it keeps that of the original. Nothing when that fails.
std::optional<QUrl> copyPickedFile(const QUrl& original, const std::optional<QString>& extension = {});
// The same for a photo. One with more than 8192 pixels on a side is made smaller.
std::optional<QUrl> copyPickedPhoto(const QUrl& original);
