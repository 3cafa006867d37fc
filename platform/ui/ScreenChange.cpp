#include "platform/ui/ScreenChange.h"

#include "platform/ui/UIWindow.h"

Ref<ScreenChange> ScreenChange::in(const UIWindow& window) {
    for (const auto& view : window.subviews()) {
        if (auto change = as<ScreenChange>(view)) return change;
    }
    return nullptr;
}

Ref<ScreenChange> ScreenChange::begin(UIWindow& window) {
    const auto change = make<ScreenChange>(window.bounds());
    window.addSubview(change);
    return change;
}

void ScreenChange::whenOver(UIWindow& window, std::function<void()> work) {
    if (const auto change = in(window)) {
        change->waiting.push_back(std::move(work));
    } else {
        work();
    }
}

void ScreenChange::end(const std::function<void()>& completion) {
    const Ref<UIWindow> in(window());
    removeFromSuperview();
    if (completion) completion();
    if (!in) return;
    for (auto& work : std::exchange(waiting, {}))
        whenOver(*in, std::move(work));
}
