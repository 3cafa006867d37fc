#pragma once

#include "platform/graphics/UIImage.h"

#include <QUrl>

#include <optional>

// What an image viewer shows.
struct KbImageInfo {
    // Whole, or as large as covers the screen.
    enum class ImageMode { aspectFit = 1, aspectFill = 2 };

    Ref<UIImage> image;
    ImageMode imageMode = ImageMode::aspectFit;
    // A sharper copy, which takes the place of the image as soon as it has come.
    std::optional<QUrl> imageHD = {};

    // Of a view that shows the image on a screen of this size.
    CGSize fittedSize(CGSize screen) const;
};
