#pragma once

#include "platform/ui/UIButton.h"

// One of the things that can be added to a page: a tile with a picture, or a card that shows what it gives.
class PickerViewButton final : public UIButton {
public:
    explicit PickerViewButton(const QString& name);

    // Above the name.
    void setIcon(const Ref<UIImage>& icon);
    // Fills the card but for its foot.
    void setSample(const Ref<UIView>& sample);

    void setHighlighted(bool isHighlighted) override;
    void layoutSubviews() override;

private:
    const Ref<UILabel> name;
    Ref<UIView> sample;
    Ref<UIImageView> icon;
};
