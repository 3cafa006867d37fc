#pragma once

#include "platform/foundation/Object.h"

#include <vector>

class UIView;

// A control with several things of which one is chosen. Whoever cannot see it hears all of them, and which one it is.
class ChoiceRow {
public:
    // One for each, in their order, whether it is in sight or not.
    virtual std::vector<Ref<UIView>> accessibilityChoices() const = 0;
    // Less than 0 if none is.
    virtual int accessibilityChosen() const = 0;
    // As a hand does.
    virtual void chooseByName(int index) = 0;

protected:
    ~ChoiceRow() = default;
};
