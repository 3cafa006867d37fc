#pragma once

#include "platform/ui/UICollectionViewCell.h"

class UIImage;
class UIImageView;
class ZqAnimatedImageView;
enum class AnimationEffect : unsigned char;

// A sample in the strip: a picture with an effect, or one that moves.
class SmallToolbarCollectionCell final : public UICollectionViewCell {
public:
    static constexpr double width = 50, height = 56;

    SmallToolbarCollectionCell();

    void showNone();
    void showSample(const Ref<UIImage>& image);
    // Again and again, in step with the other cells.
    void play(AnimationEffect effect, const Ref<UIImage>& image);
    // Over the sample.
    void playOver(const Ref<UIImage>& movingImage);

    void setSelected(bool isSelected) override;
    void prepareForReuse() override;

private:
    const Ref<UIView> borderView;
    const Ref<UIImageView> imageView;
    Ref<ZqAnimatedImageView> movingView;
};
