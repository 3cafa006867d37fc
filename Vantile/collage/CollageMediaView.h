#pragma once

#include "Vantile/video/VideoViewInRange.h"

class CollageInfoItem;
class UIImageView;

// Shows the photo or the film of a cell, whole.
class CollageMediaView final : public UIView {
public:
    explicit CollageMediaView(const CGRect& frame = {});

    const Ref<VideoViewInRange> videoView;
    const Ref<UIImageView> imageView;
    // The film plays or stands still.
    std::function<void()> videoViewStatusChanged;

    void setMedia(const Ref<CollageInfoItem>& media);
};
