#pragma once

#include "Vantile/imports/PickedAsset.h"

// Copies a photo or a film that belongs to somebody else into the temporary folder. A photo with more than 8192 pixels
// on a side is made smaller. Nothing for other kinds of files, and when it fails.
std::optional<PickedAsset> copyPicked(const QUrl& original);
