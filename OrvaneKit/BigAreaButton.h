#pragma once

#include "platform/ui/UIButton.h"

// The usual button of the app: easy to hit, since it takes touches around itself as well.
class BigAreaButton : public UIButton {
public:
    // Whether it is half clear while a finger is on it.
    explicit BigAreaButton(bool needHightLight = false);

    bool needHightLight;
    // From its edges to those of its touch area, which negative values enlarge.
    UIEdgeInsets hitInsets{-14, -14, -14, -14};
    std::function<void()> onContextMenuEnd;

    void setHighlighted(bool isHighlighted) override;
    bool pointInside(CGPoint point) const override;
    void menuWillEnd() override;
};
