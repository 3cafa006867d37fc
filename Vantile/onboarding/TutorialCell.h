#pragma once

#include "platform/ui/UICollectionViewCell.h"

class TutorialInfo;
class UIImageView;
class UILabel;

// A square card: what is learned, as a picture and in a few words.
class TutorialCell final : public UICollectionViewCell {
public:
    explicit TutorialCell(const CGRect& frame = {});

    void setCurrentItem(const Ref<TutorialInfo>& item);

private:
    const Ref<UIImageView> imageView;
    const Ref<UILabel> emojiLabel, titleLabel;
};
