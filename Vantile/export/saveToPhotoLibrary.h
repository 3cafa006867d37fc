#pragma once

#include "platform/foundation/Task.h"

#include <QString>

class Error;
class UIImage;

// Tells a person how that went; after success a tap shows the folder.
void tellOfSaving(const std::optional<Error>& error);

// Puts a picture among the person's photos, as large as it is and with what is clear in it, and tells them. False when
// that failed.
Task<bool> saveToPhotoLibrary(Ref<UIImage> picture, QString name);
