#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Value.h"

#include <QUrl>

#include <functional>
#include <map>
#include <optional>

class UIDocumentPickerViewController;
class UIImage;

// What a person may choose. The bits add up.
namespace MediaFilter {
constexpr unsigned image = 1, video = 2, all = image | video;
}

// The file that was chosen, and what it holds: a picture that can be read has its image.
struct PickedMedia {
    unsigned type = MediaFilter::image;
    QUrl file;
    Ref<UIImage> originalImage;
    std::optional<QUrl> movieUrl;
    // PixelWidth and PixelHeight of a picture, and what its camera has written down: see `cameraDetails`.
    std::map<QString, Value> metaData = {};
};

// What a picker tells. It has closed by then.
struct ImagePickerControllerDelegate {
    std::function<void(const PickedMedia&)> didFinishPickingMedia;
    std::function<void()> didCancel;
};

// Lets a person choose a photo or a film. The caller presents it.
Ref<UIDocumentPickerViewController>
imagePicker(unsigned allowed, std::function<void(const PickedMedia&, UIDocumentPickerViewController&)> didPick);

// Closures instead of a delegate, as for scroll views.
UIDocumentPickerViewController& updateWithHandler(UIDocumentPickerViewController& picker,
                                                  const std::function<void(ImagePickerControllerDelegate&)>& handler);
void clearClosureDelegates(UIDocumentPickerViewController& picker);
