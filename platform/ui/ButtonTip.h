#pragma once

#include "platform/ui/UIView.h"

#include <memory>

// Says what a button without words is called, once the mouse rests on it.
class ButtonTip {
public:
    explicit ButtonTip(UIWindow& window);
    ~ButtonTip();

    void pointAt(CGPoint place);
    void hide();

private:
    void show();

    UIWindow& window;
    Weak<UIView> button;
    Ref<UIView> bubble;
    unsigned rests = 0;
    std::shared_ptr<ButtonTip*> self = std::make_shared<ButtonTip*>(this);
};
