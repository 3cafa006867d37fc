#pragma once

#include "platform/declarative/AnyValue.h"
#include "platform/declarative/Binding.h"

#include <functional>
#include <optional>

class View;
View Group(std::vector<View> views);

// Another screen that shows while a value is there: what a sheet or a destination of the navigation is made from.
struct Presented {
    // Another one is another screen; none for no screen.
    std::optional<AnyValue> id;
    std::function<View()> build;
    // The value goes.
    std::function<void()> clear;
};

template <class Item, class Build>
Presented presentedWhile(Published<std::optional<Item>>& item, const Build& build) {
    const Binding<std::optional<Item>> binding(item);
    const std::optional<Item> now = item.get();
    if (!now) return {{}, {}, {}};
    Presented presented{{}, [now, build] { return View(build(*now)); }, [binding] { binding.set({}); }};
    if constexpr (requires { now->id; }) {
        presented.id = AnyValue(now->id);
    } else {
        presented.id = AnyValue(*now);
    }
    return presented;
}

template <class Build>
Presented presentedWhile(Published<bool>& flag, const Build& build) {
    const Binding<bool> binding(flag);
    if (!flag.get()) return {{}, {}, {}};
    return {AnyValue(true), [build] { return View(build()); }, [binding] { binding.set(false); }};
}
