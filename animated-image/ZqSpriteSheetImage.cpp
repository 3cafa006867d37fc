#include "animated-image/ZqSpriteSheetImage.h"

ZqSpriteSheetImage::ZqSpriteSheetImage(const Ref<UIImage>& sheet, const std::vector<Frame>& frames, int loopCount)
    : UIImage(sheet->cgImage(), sheet->scale(), sheet->orientation())
    , frames(frames)
    , loopCount(loopCount) {}

Ref<UIImage> ZqSpriteSheetImage::animatedImageFrameAtIndex(int) const {
    return const_cast<ZqSpriteSheetImage*>(this);
}

double ZqSpriteSheetImage::animatedImageDurationAtIndex(int index) const {
    return index >= 0 && index < animatedImageFrameCount() ? frames[std::size_t(index)].duration : 0;
}

std::optional<CGRect> ZqSpriteSheetImage::animatedImageContentsRectAtIndex(int index) const {
    return index >= 0 && index < animatedImageFrameCount() ? frames[std::size_t(index)].contentsRect : CGRect();
}
