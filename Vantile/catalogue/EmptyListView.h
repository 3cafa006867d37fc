#pragma once

#include "platform/ui/UIView.h"

class UIImageView;
class UILabel;

// Says in the place of a list that nothing was found, and what helps.
class EmptyListView final : public UIView {
public:
    EmptyListView();

    void layoutSubviews() override;

private:
    const Ref<UIImageView> symbolView;
    const Ref<UILabel> titleLabel, subtitleLabel;
};
