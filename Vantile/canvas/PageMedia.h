#pragma once

#include "platform/foundation/Object.h"

#include <QString>
#include <QUrl>

#include <optional>

class CollageInfo;
class EditorModel;
class EditorPreviewModel;
struct PhotoStickerURL;

// A photo or a film that a person has picked for a page.
struct PageMedia {
    // Goes into the project.
    QUrl file;
    bool isVideo = false;
    // In the photo library.
    std::optional<QString> assetID = {};
    // Of a picture that was made of several.
    Ref<CollageInfo> collageInfo = {};
    // In seconds: what was chosen of a long film.
    std::optional<double> trimStart = {};
    std::optional<double> trimDuration = {};
};

// Fills the page, behind everything else. Throws when the file cannot be taken, and is false when it holds no picture;
// the page is as before then.
bool setBackgroundMedia(EditorModel& page, const PageMedia& media);

// Another photo in the place of that of a photo sticker, in its colour and cropped to its shape. False when it cannot
// be read; the sticker is as before then.
bool replacePhoto(EditorPreviewModel& element, const PhotoStickerURL& photo);
