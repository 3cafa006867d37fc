#pragma once

#include "platform/graphics/Geometry.h"

// Where a story or a short video will be seen. Its app lays buttons and captions over the page.
enum class OverlayType { normal, instagram, tiktok, reels, youtubeShorts, telegram, vk, none };

struct OverlayLook {
    // Of the asset that shows the app; null when there is nothing to be seen.
    const char* image;
    // What lies under the app's own things, in parts of the canvas.
    UIEdgeInsets insets;
};
constexpr OverlayLook overlayLook(OverlayType type) {
    switch (type) {
    case OverlayType::normal:
        return {nullptr, {0.024, 0.05, 0.024, 0.05}};
    case OverlayType::instagram:
        return {"instagramOverlay", {0.12, 0.05, 0.024, 0.05}};
    case OverlayType::tiktok:
        return {"tiktokOverlay", {0.12, 0.05, 0.21, 0.19}};
    case OverlayType::reels:
        return {"reelsOverlay", {0.14, 0.05, 0.16, 0.155}};
    case OverlayType::youtubeShorts:
        return {"youtubeShortsOverlay", {0.12, 0.05, 0.024, 0.05}};
    case OverlayType::telegram:
        return {"telegramOverlay", {0.1, 0.05, 0.024, 0.05}};
    case OverlayType::vk:
        return {"vkOverlay", {0.1, 0.05, 0.024, 0.05}};
    case OverlayType::none:
        break;
    }
    return {nullptr, {}};
}
