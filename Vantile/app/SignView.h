#pragma once

#include "platform/ui/UIView.h"

// The sign of the program: two dark pages that open like a V, and light where they meet.
class SignView final : public UIView {
public:
    explicit SignView(double height);

    CGSize intrinsicContentSize() const override { return bounds().size; }
};
