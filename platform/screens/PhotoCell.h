#pragma once

#include "platform/photos/PHImageManager.h"
#include "platform/ui/UICollectionViewCell.h"

class UIImageView;
class UILabel;

// A photo or video in a grid: its picture, how long it is, and which number of the choice it has.
class PhotoCell final : public UICollectionViewCell {
public:
    explicit PhotoCell(const CGRect& frame = {});
    ~PhotoCell() override;

    void show(const Ref<PHAsset>& asset);
    // 0 when it is not chosen. A single choice needs no number.
    void setChosen(int number, bool showsNumber);
    void setOffered(bool isOffered);

    void prepareForReuse() override;
    void layoutSubviews() override;

private:
    const Ref<UIImageView> picture;
    const Ref<UILabel> note, badge;
    PHImageRequestID request = 0;
};
