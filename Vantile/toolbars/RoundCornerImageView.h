#pragma once

#include "platform/ui/UIView.h"

class UIImage;
class UIImageView;

// Shows the whole image, whose own corners are round whatever room there is around it.
class RoundCornerImageView final : public UIView {
public:
    explicit RoundCornerImageView(const CGRect& frame = {});

    const Ref<UIImage>& image() const;
    void setImage(const Ref<UIImage>& image);

    void layoutSubviews() override;

private:
    const Ref<UIImageView> imageView;
};
