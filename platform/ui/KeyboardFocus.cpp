#include "platform/ui/KeyboardFocus.h"

#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

namespace {

// By the Tab key.
Weak<UIResponder> reached;

struct Stop {
    Ref<UIView> view;
    CGRect place;
};

// Whether a finger could get there, if need be after scrolling.
bool isReachable(const UIView& view, UIWindow& window) {
    const UIView* seen = &view;
    CGPoint middle{view.bounds().midX(), view.bounds().midY()};
    for (const UIView* above = view.superview(); above; above = above->superview()) {
        if (!dynamic_cast<const UIScrollView*>(above) || above->bounds().contains(seen->convertTo(above, middle)))
            continue;
        seen = above;
        middle = {above->bounds().midX(), above->bounds().midY()};
    }
    const Ref<UIView> hit = window.hitTest(seen->convertTo(&window, middle));
    return hit && hit->isDescendantOf(*seen);
}

void collect(const UIView& view, UIWindow& window, std::vector<Stop>& stops) {
    for (const auto& child : view.subviews()) {
        if (child->isHidden() || !child->isUserInteractionEnabled() || child->alpha() < 0.01) continue;
        if (child->canBecomeFirstResponder() && isReachable(*child, window))
            stops.push_back({child, child->convertTo(&window, child->bounds())});
        collect(*child, window, stops);
    }
}

// Line by line. A line holds everything whose middle is not below the first thing in it.
void sortForReading(std::vector<Stop>& stops) {
    std::sort(stops.begin(), stops.end(), [](const Stop& a, const Stop& b) { return a.place.midY() < b.place.midY(); });
    for (auto line = stops.begin(); line != stops.end();) {
        const double bottom = line->place.maxY();
        const auto end =
            std::find_if(line + 1, stops.end(), [&](const Stop& each) { return each.place.midY() >= bottom; });
        std::sort(line, end, [](const Stop& a, const Stop& b) { return a.place.minX() < b.place.minX(); });
        line = end;
    }
}

void scrollIntoView(const UIView& view) {
    constexpr double margin = 16;
    for (UIView* above = view.superview(); above; above = above->superview()) {
        if (auto* scrolling = dynamic_cast<UIScrollView*>(above))
            scrolling->scrollRectToVisible(view.convertTo(above, view.bounds().insetBy(-margin, -margin)), true);
    }
}

} // namespace

bool moveKeyboardFocus(UIWindow& window, bool isBackwards) {
    window.layoutIfNeeded();
    std::vector<Stop> stops;
    collect(window, window, stops);
    if (stops.empty()) return false;
    sortForReading(stops);
    const auto now =
        std::find_if(stops.begin(), stops.end(), [](const Stop& each) { return each.view->isFirstResponder(); });
    const std::size_t count = stops.size(), place = std::size_t(now - stops.begin());
    const std::size_t next =
        now == stops.end() ? (isBackwards ? count - 1 : 0) : (place + (isBackwards ? count - 1 : 1)) % count;
    const Ref<UIView> view = stops[next].view;
    reached = Weak<UIResponder>(view);
    if (!view->becomeFirstResponder()) return false;
    scrollIntoView(*view);
    return true;
}

bool hasKeyboardFocus(const UIView& view) {
    return reached.lock().get() == &view;
}

void followWithKeys(UIResponder& used) {
    const UIWindow* window = used.window();
    if (window && !window->firstResponder() && used.becomeFirstResponder()) reached = Weak<UIResponder>(&used);
}

void endKeyboardFocus(UIWindow& window) {
    const auto focused = window.firstResponder();
    const bool isReached = focused && reached == Weak<UIResponder>(focused);
    reached = nullptr;
    if (isReached && !focused->textInput()) focused->resignFirstResponder();
}
