#pragma once

#include "animated-image/ZqAnimatedImage.h"

#include <vector>

// Moves through the parts of one sheet.
class ZqSpriteSheetImage : public UIImage, public ZqAnimatedImage {
public:
    struct Frame {
        // In points of the sheet.
        CGRect contentsRect;
        // In seconds.
        double duration;
    };

    // The sheet must have pixels, and there must be a frame.
    ZqSpriteSheetImage(const Ref<UIImage>& sheet, const std::vector<Frame>& frames, int loopCount);

    int animatedImageFrameCount() const override { return int(frames.size()); }
    int animatedImageLoopCount() const override { return loopCount; }
    qint64 animatedImageBytesPerFrame() const override { return 0; }
    // Always the whole sheet.
    Ref<UIImage> animatedImageFrameAtIndex(int index) const override;
    double animatedImageDurationAtIndex(int index) const override;
    std::optional<CGRect> animatedImageContentsRectAtIndex(int index) const override;

private:
    const std::vector<Frame> frames;
    const int loopCount;
};
