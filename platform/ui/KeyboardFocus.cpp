#include "platform/ui/KeyboardFocus.h"

#include "platform/ui/ListView.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

namespace {

// By the Tab key.
Weak<UIResponder> reached;

// What takes keys, or all that scrolls together: nothing beside it comes between.
struct Stop {
    std::vector<Ref<UIView>> views;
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
    // While contents move, a finger would only stop them.
    return hit &&
           (hit->isDescendantOf(*seen) || (seen->isDescendantOf(*hit) && dynamic_cast<UIScrollView*>(hit.get())));
}

// Line by line. A line holds everything whose middle is not below the first thing in it, which may be a whole list.
void sortForReading(std::vector<Stop>& stops) {
    constexpr double highest = 88;
    std::sort(stops.begin(), stops.end(), [](const Stop& a, const Stop& b) { return a.place.midY() < b.place.midY(); });
    for (auto line = stops.begin(); line != stops.end();) {
        const double bottom = line->place.midY() + std::min(line->place.height(), highest) / 2;
        const auto end =
            std::find_if(line + 1, stops.end(), [&](const Stop& each) { return each.place.midY() >= bottom; });
        std::sort(line, end, [](const Stop& a, const Stop& b) { return a.place.minX() < b.place.minX(); });
        line = end;
    }
}

void collect(const UIView& view, UIWindow& window, std::vector<Stop>& stops);

std::vector<Ref<UIView>> inOrder(const UIView& view, UIWindow& window) {
    std::vector<Stop> stops;
    collect(view, window, stops);
    sortForReading(stops);
    std::vector<Ref<UIView>> views;
    for (const Stop& each : stops)
        views.insert(views.end(), each.views.begin(), each.views.end());
    return views;
}

// Arrows lead from item to item, so only the buttons of the one that they have reached are on the way. Texts always
// are: a form is filled in from field to field.
void leaveOutOtherItems(const ListView& list, std::vector<Ref<UIView>>& views) {
    const auto item = list.focusedCell();
    std::erase_if(views, [&](const Ref<UIView>& each) {
        if (each->textInput() || each->isFirstResponder() || (item && each->isDescendantOf(*item))) return false;
        const UIView* above = each.get();
        while (above != &list && !dynamic_cast<const ListCell*>(above))
            above = above->superview();
        return above != &list;
    });
}

void collect(const UIView& view, UIWindow& window, std::vector<Stop>& stops) {
    for (const auto& child : view.subviews()) {
        if (child->isHidden() || !child->isUserInteractionEnabled() || child->alpha() < 0.01) continue;
        const CGRect place = child->convertTo(&window, child->bounds());
        const bool isStop = child->canBecomeFirstResponder() && isReachable(*child, window);
        if (isStop) stops.push_back({{child}, place});
        if (!dynamic_cast<const UIScrollView*>(child.get())) {
            collect(*child, window, stops);
            continue;
        }
        auto views = inOrder(*child, window);
        const auto* list = dynamic_cast<const ListView*>(child.get());
        if (list && isStop) leaveOutOtherItems(*list, views);
        if (!isStop) stops.push_back({{}, place});
        auto& together = stops.back().views;
        together.insert(together.end(), views.begin(), views.end());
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
    const auto stops = inOrder(window, window);
    if (stops.empty()) return false;
    const auto now = std::ranges::find_if(stops, [](const auto& each) { return each->isFirstResponder(); });
    const std::size_t count = stops.size(), place = std::size_t(now - stops.begin());
    const std::size_t next =
        now == stops.end() ? (isBackwards ? count - 1 : 0) : (place + (isBackwards ? count - 1 : 1)) % count;
    const Ref<UIView> view = stops[next];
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
