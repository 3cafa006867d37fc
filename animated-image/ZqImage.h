#pragma once

#include "animated-image/ZqAnimatedImage.h"
#include "animated-image/ZqImageType.h"
#include "gradients/Gradient.h"

#include <QByteArray>

#include <mutex>
#include <vector>

class ZqImageDecoder;

// An image out of a file that may move (GIF, APNG, WebP): it looks like its first frame, and gives the others when they
// are asked for. With a tint, every frame comes tinted.
class ZqImage : public UIImage, public ZqAnimatedImage {
public:
    // All give nothing when the first frame cannot be read.
    //
    // From the resources, with or without extension, at the scale that suits the screen best.
    static Ref<ZqImage> named(const QString& name);
    // Names like "sun@2x.gif" give the scale.
    static Ref<ZqImage> fromFile(const QString& path, const std::optional<Gradient>& tintColor = std::nullopt);
    // A scale of 0 is that of the screen.
    static Ref<ZqImage> fromData(const QByteArray& data, double scale = 1,
                                 const std::optional<Gradient>& tintColor = std::nullopt);

    // The file, if it holds more than one frame.
    QByteArray animatedImageData() const;
    ZqImageType animatedImageType() const { return type; }
    // Of all frames when decoded; 0 for a still image.
    qint64 animatedImageMemorySize() const;

    // Counts for frames that are decoded from now on.
    std::optional<Gradient> tintColor() const;
    void setTintColor(const std::optional<Gradient>& tintColor);

    // Decodes all frames now and keeps them.
    bool preloadAllAnimatedImageFrames() const;
    void setPreloadAllAnimatedImageFrames(bool preload);

    // 0 for a still image.
    int animatedImageFrameCount() const override;
    int animatedImageLoopCount() const override;
    qint64 animatedImageBytesPerFrame() const override { return bytesPerFrame; }
    // Past the end: the last frame.
    Ref<UIImage> animatedImageFrameAtIndex(int index) const override;
    double animatedImageDurationAtIndex(int index) const override;
    int animatedImageFirstNeededAtIndex(int index) const override;

    // For the functions above.
    ZqImage(const UIImage& firstFrame, const Ref<ZqImageDecoder>& decoder, const std::optional<Gradient>& tintColor);

private:
    const ZqImageType type;
    // Only when there is more than one frame.
    const Ref<ZqImageDecoder> decoder;
    const qint64 bytesPerFrame;

    mutable std::mutex lock;
    std::optional<Gradient> tint;
    std::vector<Ref<UIImage>> preloadedFrames;
    bool isPreloading = false;
};
