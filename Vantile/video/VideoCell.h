#pragma once

#include "platform/ui/UICollectionViewCell.h"

class PHAsset;
class PhotoView;
class UILabel;

// A film of the photo library with its length.
class VideoCell final : public UICollectionViewCell {
public:
    VideoCell();

    void show(const Ref<PHAsset>& film);

    void prepareForReuse() override;
    void layoutSubviews() override;

private:
    const Ref<PhotoView> photoView;
    const Ref<UILabel> durationLabel;
};
