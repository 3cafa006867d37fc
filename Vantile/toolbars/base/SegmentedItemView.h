#pragma once

#include "platform/ui/UIControl.h"

class UILabel;

// A word in a row of words, one of which is chosen. Its owner places the label.
class SegmentedItemView final : public UIControl {
public:
    explicit SegmentedItemView(const CGRect& frame = {});

    const Ref<UILabel> titleLabel;
    // For the row: how much room the word needs on either side.
    double sidePadding = 16;
    std::function<void()> onTap;
};
