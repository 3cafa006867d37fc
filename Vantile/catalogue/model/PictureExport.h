#pragma once

#include "gradients/Gradient.h"

#include <QUrl>

#include <optional>

// Writes a picture in a tint to a PNG file of that name in the documents folder, in place of the last one. Nothing when
// there is no picture or no room for it; then no file is left either.
std::optional<QUrl> exportPicture(const std::optional<QUrl>& picture, const std::optional<Gradient>& tint,
                                  const QString& name);

// Removes the file of the last export, and tells where the next one goes.
QUrl placeForExport(const QString& name);
