#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <optional>
#include <vector>

class CIImage;

// Which picture an effect works on.
struct VideoConfigurationEffectInfo {
    // Of the film, not of the item.
    CMTime time;
    CGSize renderSize;
    // When the item is seen.
    CMTimeRange timeRange;
};

// Something that is done to the picture of an item.
class VideoConfigurationProtocol : public Object {
public:
    // Each effect decides by itself whether it heeds it.
    std::optional<CMTimeRange> timeRange;

    virtual Ref<CIImage> applyEffect(const Ref<CIImage>& image, const VideoConfigurationEffectInfo& info) = 0;
};

enum class BaseContentMode {
    aspectFit,
    aspectFill,
    aspectFillUncropped,
    // Stretched to the frame.
    custom,
};

// Where the picture of an item is seen, and what is done to it there.
class VideoConfiguration : public VideoConfigurationProtocol {
public:
    VideoConfiguration() = default;

    BaseContentMode contentMode = BaseContentMode::aspectFit;
    // All of the film by default.
    std::optional<CGRect> frame;
    // Around the middle of the picture.
    std::optional<CGAffineTransform> transform;
    double opacity = 1;
    std::vector<Ref<VideoConfigurationProtocol>> configurations;
    // Of the view on which the transform was made, if its translation is to grow with the film.
    CGSize videoViewSize;

    // The same place and opacity, without the effects.
    virtual Ref<VideoConfiguration> copy() const;

    Ref<CIImage> applyEffect(const Ref<CIImage>& image, const VideoConfigurationEffectInfo& info) override;
    // How large a pixel of a picture becomes.
    double scale(CGSize picture, CGSize renderSize) const;

private:
    CGAffineTransform fitting(const CGRect& picture, CGSize renderSize) const;
};
