#pragma once

#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIImage.h"

#include <QtGlobal>

#include <optional>

// What moves frame by frame. Frames count from 0; all of it may be called on any thread. To find out whether an image
// moves: as<ZqAnimatedImage>(image), with more than one frame.
class ZqAnimatedImage {
public:
    virtual ~ZqAnimatedImage() = default;

    virtual int animatedImageFrameCount() const = 0;
    // 0 is endless.
    virtual int animatedImageLoopCount() const = 0;
    // Of a decoded frame; 0 when unknown.
    virtual qint64 animatedImageBytesPerFrame() const = 0;
    // Ready for display; nothing for a damaged frame.
    virtual Ref<UIImage> animatedImageFrameAtIndex(int index) const = 0;
    // In seconds.
    virtual double animatedImageDurationAtIndex(int index) const = 0;
    // The earliest frame that must be decoded to arrive at this one, unless the one before it was read last.
    virtual int animatedImageFirstNeededAtIndex(int index) const { return index; }
    // The part of the image that is the frame, in points; nothing when each frame is an image of its own.
    virtual std::optional<CGRect> animatedImageContentsRectAtIndex(int /*index*/) const { return std::nullopt; }
};
