#pragma once

#include "animated-image/ZqAnimatedImage.h"

#include <QByteArray>
#include <QStringList>

#include <functional>
#include <vector>

// Moves through images of which each is a file, or the data of one. None is kept: every frame is read when it is asked
// for.
class ZqFrameImage : public UIImage, public ZqAnimatedImage {
public:
    // Seconds for each frame. Nothing when the counts differ or the first frame cannot be read.
    static Ref<ZqFrameImage> fromFiles(const QStringList& paths, const std::vector<double>& frameDurations,
                                       int loopCount);
    static Ref<ZqFrameImage> fromData(const std::vector<QByteArray>& images, const std::vector<double>& frameDurations,
                                      int loopCount);

    int animatedImageFrameCount() const override { return int(frames.size()); }
    int animatedImageLoopCount() const override { return loopCount; }
    qint64 animatedImageBytesPerFrame() const override;
    Ref<UIImage> animatedImageFrameAtIndex(int index) const override;
    double animatedImageDurationAtIndex(int index) const override;

    struct Frame {
        std::function<Ref<UIImage>()> read;
        double duration;
    };
    // For the functions above.
    ZqFrameImage(const UIImage& first, std::vector<Frame> frames, int loopCount);

private:
    static Ref<ZqFrameImage> fromFrames(std::vector<Frame> frames, int loopCount);

    const std::vector<Frame> frames;
    const int loopCount;
};
