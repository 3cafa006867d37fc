#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/UIColor.h"

#include <functional>
#include <optional>

class UIImage;

// What a picture is mostly made of, and colours from it that can be read on that.
struct ImageColors {
    UIColor background;
    UIColor primary, secondary, detail;
};

// How long the longer side is of what is looked at, in points. The last is the whole picture.
enum class ImageColorsQuality { lowest = 50, low = 100, high = 250, highest = 0 };

// Nothing for a picture without any size. Any thread.
std::optional<ImageColors> getColors(const Ref<UIImage>& image, ImageColorsQuality quality = ImageColorsQuality::high);
// Works in the background and answers on the main thread.
void getColors(const Ref<UIImage>& image, ImageColorsQuality quality,
               std::function<void(const std::optional<ImageColors>&)> completion);
