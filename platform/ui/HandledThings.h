#pragma once

#include "platform/foundation/Object.h"

#include <QString>

#include <functional>
#include <vector>

class UIView;

// A view on which a hand picks things up, moves, sizes and turns them. Whoever cannot see them does it by name.
class HandledThings {
public:
    struct Action {
        QString name;
        std::function<void()> work;
    };
    // What can be done with a view below this one, at first what a tap does. Nothing for those that are no such thing.
    virtual std::vector<Action> accessibilityActions(const UIView& thing) = 0;
    // The one that the keys move, if there is one.
    virtual Ref<UIView> chosenThing() const = 0;

protected:
    ~HandledThings() = default;
};
