#pragma once

#include "Vantile/toolbars/base/SmallToolbarType.h"
#include "platform/foundation/Published.h"

#include <functional>
#include <optional>

// An action of the strip below the canvas. Whoever shows it follows its type, which may change.
class SmallToolbarAction final : public ObservableObject {
public:
    explicit SmallToolbarAction(const SmallToolbarType& type, std::function<void()> handler = {},
                                const std::optional<Publisher<bool>>& enabledModelPublisher = {})
        : type(type)
        , handler(std::move(handler))
        , enabledModelPublisher(enabledModelPublisher) {}

    Published<SmallToolbarType> type;
    // Keeps the type with what the element has, where that is part of it.
    Token following;
    std::function<void()> handler;
    // What cannot be done just now keeps its place.
    Published<bool> isAvailable = true;
    // Its tool is the one that is open.
    bool isOpen = false;
    // Whether the element has what the action is about: a shadow, a mask …
    const std::optional<Publisher<bool>> enabledModelPublisher;
};
