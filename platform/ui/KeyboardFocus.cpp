#include "platform/ui/KeyboardFocus.h"

#include "platform/ui/ListView.h"
#include "platform/ui/ReadTogether.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <typeindex>

namespace {

constexpr double highest = 88;
// In widths of a control.
constexpr double farAway = 4;

// By the Tab key, and where it had been before: there it goes on once what it reached has gone.
Weak<UIResponder> reached;
std::vector<Weak<UIView>> before;
// Where the latest of them was in its window when a key was pressed there, which may have replaced it.
CGRect placeOfPress;
// The foremost one when the key was last pressed.
Weak<UIViewController> lastPage;
// All that could be reached when Return or Space was pressed, unless another key came since, and the parts of the
// screen that held it.
std::vector<std::pair<Weak<UIView>, Weak<UIView>>> beforeOpening;
// The part that was asked for by name since the latest key or click.
Weak<const UIView> expected;

bool isReadTogether(const UIView& view) {
    const auto* part = dynamic_cast<const ReadTogether*>(&view);
    return part && part->isReadTogether();
}

// What takes keys, or all that scrolls together: nothing beside it comes between.
struct Stop {
    std::vector<Ref<UIView>> views;
    CGRect place;
};

CGPoint middleOf(const UIView& view) {
    return {view.bounds().midX(), view.bounds().midY()};
}

// What scrolls may go on below a bar that floats over it.
bool isBelowBar(const UIView& view, UIWindow& window) {
    for (const UIView* above = view.superview(); above; above = above->superview()) {
        if (!dynamic_cast<const UIScrollView*>(above)) continue;
        const Ref<UIView> hit = window.hitTest(above->convertTo(&window, middleOf(*above)));
        if (hit && hit->isDescendantOf(*above)) return true;
    }
    return false;
}

// Whether a finger could get there, if need be after scrolling.
bool isReachable(const UIView& view, UIWindow& window) {
    const UIView* seen = &view;
    CGPoint middle = middleOf(view);
    for (const UIView* above = view.superview(); above; above = above->superview()) {
        if (!dynamic_cast<const UIScrollView*>(above) || above->bounds().contains(seen->convertTo(above, middle)))
            continue;
        seen = above;
        middle = middleOf(*above);
    }
    const Ref<UIView> hit = window.hitTest(seen->convertTo(&window, middle));
    // While contents move, a finger would only stop them.
    const bool isHit =
        hit && (hit->isDescendantOf(*seen) || (seen->isDescendantOf(*hit) && dynamic_cast<UIScrollView*>(hit.get())));
    return isHit || isBelowBar(view, window);
}

// Line by line. A line holds everything whose middle is not below the first thing in it, which may be a whole list.
void sortForReading(std::vector<Stop>& stops) {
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
        CGRect place = child->convertTo(&window, child->bounds());
        const bool isWhole = isReadTogether(*child);
        // Parts that begin side by side are read from left to right, however long they are.
        if (isWhole) place.size.height = std::min(place.height(), highest);
        const bool isStop = child->canBecomeFirstResponder() && isReachable(*child, window);
        if (isStop) stops.push_back({{child}, place});
        if (!isWhole && !dynamic_cast<const UIScrollView*>(child.get())) {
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

// What is larger than the room and in sight stays where it is: a strip of film would be wound back.
void scrollIntoView(const UIView& view) {
    constexpr double margin = 16;
    for (UIView* above = view.superview(); above; above = above->superview()) {
        auto* scrolling = dynamic_cast<UIScrollView*>(above);
        if (!scrolling) continue;
        CGRect wanted = view.convertTo(above, view.bounds().insetBy(-margin, -margin));
        const CGRect room = scrolling->bounds();
        const bool isInSight = wanted.intersects(room);
        if (isInSight && wanted.width() >= room.width()) wanted = {room.midX(), wanted.minY(), 0, wanted.height()};
        if (isInSight && wanted.height() >= room.height()) wanted = {wanted.minX(), room.midY(), wanted.width(), 0};
        const auto told = scrolling->delegate.lock();
        if (!told || !told->scrollViewBringsIntoSight(*scrolling, wanted)) scrolling->scrollRectToVisible(wanted, true);
    }
}

// A panel, or a tool that stands in a part of the screen.
Ref<UIView> partOf(const Ref<UIView>& view, const UIWindow& window) {
    const auto isTool = [&](const UIView& each) {
        return dynamic_cast<const UIViewController*>(each.nextResponder()) &&
               each.bounds().height() < window.bounds().height();
    };
    UIView* above = view.get();
    while (above && !isReadTogether(*above) && !isTool(*above))
        above = above->superview();
    return Ref<UIView>(above);
}

// What Return has just opened, beside the place from which that was done. What is new in another part that was there
// already has only been drawn anew, such as the days of a calendar that got another style.
Ref<UIView> whatHasOpened(const std::vector<Ref<UIView>>& stops, const UIWindow& window) {
    const auto known = std::exchange(beforeOpening, {});
    if (known.empty()) return nullptr;
    const Ref<UIView> focused = as<UIView>(window.firstResponder());
    const Ref<UIView> here = focused ? partOf(focused, window) : nullptr;
    const auto isNew = [&](const Ref<UIView>& stop) {
        const Ref<UIView> part = partOf(stop, window);
        return part && std::ranges::none_of(known, [&](const auto& each) {
                   return each.first.lock() == stop || (part != here && each.second.lock() == part);
               });
    };
    const auto found = std::ranges::find_if(stops, isNew);
    return found == stops.end() ? nullptr : *found;
}

// None that is farther away than half the size of what was there.
Ref<UIView> nearestTo(const CGRect& place, const std::vector<Ref<UIView>>& stops, const UIWindow& window) {
    Ref<UIView> nearest;
    double least = std::max(place.width(), place.height()) / 2;
    for (const Ref<UIView>& each : stops) {
        const CGPoint middle = each->convertTo(&window, middleOf(*each));
        const double distance = std::hypot(middle.x - place.midX(), middle.y - place.midY());
        if (distance >= least) continue;
        nearest = each;
        least = distance;
    }
    return nearest;
}

// Also fields that stand at the foot of the window in place of its view.
bool belongsTo(const UIView& view, const UIViewController& screen) {
    const UIResponder* each = &view;
    while (each && each != &screen)
        each = each->nextResponder();
    return each;
}

// A screen that has come since is entered first, and whoever returns from it is where he left.
Ref<UIView> nextStop(UIWindow& window, const std::vector<Ref<UIView>>& stops, bool isBackwards) {
    const Ref<UIViewController> screen = window.foremostScreen(), page = window.foremostPage();
    const bool isOtherScreen = std::exchange(lastPage, Weak<UIViewController>(page)).lock() != page;
    const auto after = [&](auto place) {
        if (isBackwards) return place == stops.begin() ? stops.back() : *std::prev(place);
        return std::next(place) == stops.end() ? stops.front() : *std::next(place);
    };
    const Ref<const UIView> wanted = std::exchange(expected, nullptr).lock();
    const Ref<UIView> opened = whatHasOpened(stops, window);
    if (wanted && !isBackwards) {
        const auto first = std::ranges::find_if(stops, [&](const auto& each) { return each->isDescendantOf(*wanted); });
        if (first != stops.end()) return *first;
    }
    if (opened && !isOtherScreen && !isBackwards) return opened;
    const auto isInFront = [&](const Ref<UIView>& view) { return !screen || belongsTo(*view, *screen); };
    const auto now = std::ranges::find_if(stops, [](const auto& each) { return each->isFirstResponder(); });
    if (now != stops.end() && (!isOtherScreen || isInFront(*now))) return after(now);

    std::vector<Ref<UIView>> inFront;
    std::ranges::copy_if(stops, std::back_inserter(inFront), isInFront);
    if (inFront.empty()) inFront = stops;
    const bool isReplaced = !before.empty() && std::ranges::find(inFront, before.back().lock()) == inFront.end();
    if (const auto next = isReplaced && !isOtherScreen ? nearestTo(placeOfPress, inFront, window) : nullptr)
        return next;
    for (const auto& each : before | std::views::reverse) {
        const auto known = std::ranges::find(inFront, each.lock());
        if (known != inFront.end()) return isOtherScreen ? *known : after(std::ranges::find(stops, *known));
    }
    return isBackwards ? inFront.back() : inFront.front();
}

bool reach(const Ref<UIView>& next) {
    reached = Weak<UIResponder>(next);
    expected = nullptr;
    std::erase_if(before, [&](const auto& each) { return each.isGone() || each.lock() == next; });
    before.emplace_back(next);
    if (!next->becomeFirstResponder()) return false;
    scrollIntoView(*next);
    return true;
}

// What scrolls, is read or stands as a whole.
const UIView* areaOf(const UIView& view) {
    const UIView* area = view.superview();
    while (area && area->superview() && !dynamic_cast<const UIScrollView*>(area) &&
           !dynamic_cast<const ReadTogether*>(area) && !dynamic_cast<const UIViewController*>(area->nextResponder()))
        area = area->superview();
    return area;
}

bool areInOneBar(const UIView& one, const UIView& other) {
    return one.superview() == other.superview() && dynamic_cast<const UIButton*>(&one) &&
           dynamic_cast<const UIButton*>(&other);
}

// Most of the foremost screen goes to the left and right.
bool isForLeafing(UIWindow& window) {
    const Ref<UIViewController> screen = window.foremostScreen();
    if (!screen) return false;
    const Ref<UIView> hit = window.hitTest(screen->view()->convertTo(&window, middleOf(*screen->view())));
    for (const UIView* view = hit.get(); view; view = view->superview()) {
        const auto* scrolling = dynamic_cast<const UIScrollView*>(view);
        const bool isLarge = view->bounds().height() > screen->view()->bounds().height() / 3;
        if (scrolling && isLarge && scrolling->canMoveAcross()) return true;
    }
    return false;
}

} // namespace

bool moveKeyboardFocus(UIWindow& window, bool isBackwards) {
    window.layoutIfNeeded();
    const auto stops = inOrder(window, window);
    return !stops.empty() && reach(nextStop(window, stops, isBackwards));
}

bool moveAmongAlike(const UIView& from, CGPoint way) {
    UIWindow* window = from.window();
    if (!window || !hasKeyboardFocus(from)) return false;
    const UIView* area = areaOf(from);
    // Rows that scroll each by itself lie below each other.
    const auto isRow = [](const UIView* each) {
        const auto* scrolling = dynamic_cast<const UIScrollView*>(each);
        return scrolling && !scrolling->canMoveDown();
    };
    const auto isSameArea = [&](const UIView* other) {
        return other == area || (way.y != 0 && isRow(area) && isRow(other) && areaOf(*area) == areaOf(*other));
    };
    const CGRect own = from.convertTo(window, from.bounds());
    Ref<UIView> nearest;
    double least = 0;
    for (const Ref<UIView>& each : inOrder(*window, *window)) {
        const CGRect place = each->convertTo(window, each->bounds());
        const UIView& other = *each;
        const CGPoint to(place.midX() - own.midX(), place.midY() - own.midY());
        // Cards below each other are as high as what they hold.
        const bool isSameSize =
            std::abs(place.height() - own.height()) < 1 || (way.y != 0 && std::abs(place.width() - own.width()) < 1);
        const bool isAlike = (typeid(other) == typeid(from) && isSameSize) ||
                             (way.x != 0 && std::abs(to.y) < 1 && areInOneBar(from, other));
        const double along = to.x * way.x + to.y * way.y, aside = std::abs(to.x * way.y) + std::abs(to.y * way.x);
        if (!isAlike || along < 1 || !isSameArea(areaOf(other))) continue;
        // A row ends at its end.
        if (way.x != 0 && aside > own.height() / 2) continue;
        // The next row may be centred.
        const double distance = along + (way.y != 0 ? 0.5 : 2) * aside;
        if (nearest && distance >= least) continue;
        nearest = each;
        least = distance;
    }
    if (!nearest) return false;
    // The ends of a bar above pictures to leaf through: an arrow means those.
    const bool isFar = least > farAway * own.width();
    return !(isFar && way.x != 0 && isForLeafing(*window)) && reach(nearest);
}

bool moveUpOrDown(const UIView& panel, const UIKey& key) {
    UIWindow* window = panel.window();
    const bool isUp = key.code == UIKey::Code::up;
    if (!window || (!isUp && key.code != UIKey::Code::down) || key.control || key.alt || key.shift) return false;
    const Ref<UIView> from = as<UIView>(window->firstResponder());
    if (!from || !hasKeyboardFocus(*from) || from->textInput()) return false;
    // After a click, arrows are about the page.
    if (const auto list = as<ListView>(from); list && !list->itemOfKeys()) return false;
    const CGRect own = from->convertTo(window, from->bounds());
    const auto nearestIn = [&](const UIView& part) {
        Ref<UIView> nearest;
        double least = 0;
        for (const Ref<UIView>& each : inOrder(part, *window)) {
            const CGRect place = each->convertTo(window, each->bounds());
            const double along = isUp ? own.minY() - place.maxY() : place.minY() - own.maxY();
            if (along < -1) continue;
            const double aside = std::max({place.minX() - own.maxX(), own.minX() - place.maxX(), 0.0});
            // Of several that stand there, the one that begins at the same side.
            const double distance = along + aside + 0.01 * std::abs(place.minX() - own.minX());
            if (nearest && distance >= least) continue;
            nearest = each;
            least = distance;
        }
        return nearest;
    };
    // What scrolls along first, since other things may lie over it.
    for (const UIView* part = from->superview(); part; part = part->superview()) {
        if (part != &panel && !dynamic_cast<const UIScrollView*>(part)) continue;
        if (const Ref<UIView> nearest = nearestIn(*part)) return reach(nearest);
        if (part == &panel) break;
    }
    return false;
}

bool moveBelow(UIView& from) {
    UIWindow* window = from.window();
    if (!window) return false;
    const auto next = [&]() -> Ref<UIView> {
        window->layoutIfNeeded();
        const auto stops = inOrder(*window, *window);
        const double bottom = from.convertTo(window, from.bounds()).maxY();
        const Ref<UIView> part = partOf(Ref<UIView>(&from), *window);
        const auto found = std::find_if(std::ranges::find(stops, &from, [](const auto& each) { return each.get(); }),
                                        stops.end(), [&](const Ref<UIView>& each) {
                                            return each->convertTo(window, middleOf(*each)).y > bottom &&
                                                   partOf(each, *window) == part;
                                        });
        return found == stops.end() ? nullptr : *found;
    };
    // A search that ends with its field may have another list below it.
    if (!next() || !from.resignFirstResponder()) return false;
    const Ref<UIView> below = next();
    return below && reach(below);
}

void expectOpening(UIWindow& window, bool mayOpen, bool keepsEntry) {
    beforeOpening.clear();
    if (!keepsEntry) expected = nullptr;
    const Ref<UIView> focused = as<UIView>(window.firstResponder());
    // It may have been left behind another screen.
    if (focused && hasKeyboardFocus(*focused) && isReachable(*focused, window)) {
        placeOfPress = focused->convertTo(&window, focused->bounds());
        lastPage = Weak<UIViewController>(window.foremostPage());
    }
    if (!mayOpen || !window.firstResponder() || reached != Weak<UIResponder>(window.firstResponder())) return;
    for (const Ref<UIView>& each : inOrder(window, window))
        beforeOpening.emplace_back(each, partOf(each, window));
}

void expectEntry(const UIView& part) {
    expected = &part;
}

bool enterExpected(UIWindow& window) {
    return expected.lock() && moveKeyboardFocus(window, false);
}

bool hasKeyboardFocus(const UIView& view) {
    return reached.lock().get() == &view;
}

void followWithKeys(UIResponder& used) {
    const UIWindow* window = used.window();
    if (window && !window->firstResponder() && used.becomeFirstResponder()) reached = Weak<UIResponder>(&used);
}

void goOnWithKeys(const Ref<UIView>& answer) {
    const UIWindow* window = answer->window();
    const Ref<UIResponder> focused = window ? window->firstResponder() : nullptr;
    if (!before.empty() && !(focused && focused->textInput())) reach(answer);
}

void endKeyboardFocus(UIWindow& window) {
    const auto focused = window.firstResponder();
    const bool isReached = focused && reached == Weak<UIResponder>(focused);
    reached = nullptr;
    expected = nullptr;
    before.clear();
    if (!isReached || focused->textInput()) return;
    // What stands at the foot of the window would go with its focus, before the finger gets there.
    UIResponder* owner = focused->nextResponder();
    while (owner && !owner->inputAccessoryView())
        owner = owner->nextResponder();
    if (!owner || !owner->becomeFirstResponder()) focused->resignFirstResponder();
}

Weak<UIView> placeOfKeys(const UIWindow& window) {
    const Ref<UIView> focused = as<UIView>(window.firstResponder());
    return focused && hasKeyboardFocus(*focused) ? Weak<UIView>(focused) : Weak<UIView>();
}

void returnKeysTo(const Weak<UIView>& place) {
    const Ref<UIView> view = place.lock();
    const Ref<UIWindow> window(view ? view->window() : nullptr);
    if (!window || before.empty()) return;
    window->layoutIfNeeded();
    if (isReachable(*view, *window)) followWithKeys(*view);
}

std::function<void()> keptPlaceOfKeys(const UIView& part) {
    const UIWindow* shown = part.window();
    const Ref<UIView> focused = shown ? as<UIView>(shown->firstResponder()) : nullptr;
    if (!focused || !hasKeyboardFocus(*focused) || focused->textInput() || !focused->isDescendantOf(part)) return [] {};
    const UIView& old = *focused;
    const UIView* panel = focused->superview();
    while (panel && !isReadTogether(*panel))
        panel = panel->superview();
    const auto* list = dynamic_cast<const ListView*>(&old);
    return [known = Weak<const UIView>(&part), kind = std::type_index(typeid(old)), panel = Weak<const UIView>(panel),
            same = Weak<UIView>(focused), place = old.convertTo(shown, old.bounds()),
            item = list ? list->itemOfKeys() : std::nullopt] {
        const Ref<const UIView> part = known.lock();
        UIWindow* window = part ? part->window() : nullptr;
        if (!window || window->firstResponder() || before.empty()) return;
        window->layoutIfNeeded();
        auto stops = inOrder(*window, *window);
        std::erase_if(stops, [&](const Ref<UIView>& each) {
            const UIView& view = *each;
            return std::type_index(typeid(view)) != kind || !view.isDescendantOf(*part);
        });
        Ref<UIView> made = nearestTo(place, stops, *window);
        // It may have moved itself.
        if (!made && std::ranges::find(stops, same.lock()) != stops.end()) made = same.lock();
        // It may have been scrolled back.
        if (!made) expected = panel;
        if (!made || !reach(made)) return;
        const auto madeList = as<ListView>(made);
        if (madeList && item && madeList->cellForItem(*item)) madeList->focus(*item);
    };
}
