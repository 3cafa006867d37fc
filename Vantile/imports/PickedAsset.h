#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"

#include <QString>
#include <QUrl>

#include <memory>
#include <optional>

class CollageInfo;
class UIImage;

// A photo or a film that a person brings along, in whatever way it comes.
struct PickedAsset {
    // A copy, which whoever uses it moves into the project.
    QUrl url;
    // Under which the person knows it.
    QString name = {};
    // In the photo library.
    std::optional<QString> id = {};
    bool isVideo = false;
    // What was chosen of a long film.
    std::optional<CMTimeRange> part = {};
    // Of a photo, unless it cannot be read: with the pixels that a canvas needs.
    Ref<UIImage> picture = {};
    // Of a picture that was made of several.
    Ref<CollageInfo> collageInfo = {};
    // If nobody has moved the copy, it goes with the last one who knows it.
    std::shared_ptr<const void> leftover = {};
};
