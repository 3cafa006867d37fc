#pragma once

#include "platform/ui/UIButton.h"

// An entry of a menu that stands on the screen. Pressing it can be felt.
class MenuButton final : public UIButton {
public:
    explicit MenuButton(const QString& title);

    void setHighlighted(bool isHighlighted) override;

private:
    void pressed();
};
