#pragma once

#include "Vantile/imports/PickedAsset.h"
#include "platform/foundation/Task.h"

#include <vector>

struct UTType;

// Copies of what belongs to somebody else, in the temporary folder. A photo with more than 8192 pixels on a side is
// made smaller. They are made on any thread, and there is nothing for other kinds of files and when it fails.
std::optional<PickedAsset> copyPicked(const QUrl& original);
// Of a photo that is no file yet.
std::optional<PickedAsset> copyPicked(const QByteArray& photo, const UTType& type);

// The files that could be copied, in their order. A sign tells the person that it takes a while, if it does.
Task<std::vector<PickedAsset>> copyAllPicked(std::vector<QUrl> originals);

// A photo with each of its pixels. On any thread but the main one.
Ref<UIImage> wholePicture(const PickedAsset& photo);
// To open it in a screen of its own. Nothing when it can't be read, or when the person has gone on meanwhile.
Task<Ref<UIImage>> wholePictureToOpen(PickedAsset photo);

bool isPhotoOrFilm(const QUrl& file);
