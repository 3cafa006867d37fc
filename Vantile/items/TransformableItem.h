#pragma once

#include "platform/foundation/Object.h"

#include <QByteArray>

#include <optional>

class UIImage;
struct Gradient;

// An item whose picture the photo editor can change.
class TransformableItem {
public:
    virtual void setEditedImage(const Ref<UIImage>& image) = 0;
    virtual void setPhotoEditState(const std::optional<QByteArray>& state) = 0;
    // With adjustments and crop, as it is shown.
    virtual Ref<UIImage> editedImage(const std::optional<Gradient>& tint = {}) = 0;

protected:
    ~TransformableItem() = default;
};
