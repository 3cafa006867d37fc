/*
 * Keeps the views of one host in step with a declarative root. Setters and places only mark what
 * is outdated and schedule one settle for the end of the turn. Settling repeats rounds of show,
 * which builds, lays out and mounts, and of tell, which runs the handlers, until nothing is
 * outdated. Handlers may change state again, which is why there are rounds, and flags guard
 * against entering a pass twice.
 */
#include "platform/declarative/ViewTree.h"

#include "platform/declarative/Visit.h"
#include "platform/foundation/MainLoop.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/ui/UIAccessibility.h"
#include "platform/ui/UIView.h"
#include "platform/ui/UIViewController.h"

#include <QDebug>

#include <algorithm>

namespace {

// The whole contents as one view.
class TopPlace final : public TransparentPlace {
public:
    void show(const View& root, const EnvironmentRef& environment) { TransparentPlace::show(root, environment); }
    Room roomForContents() const override { return tree->room(); }

protected:
    void apply(const Node*) override {}
    CGSize measure(const Proposal& proposal) override { return children.bundle().size(proposal); }
    void arrange(const CGRect& area, const Proposal& proposal) override {
        children.bundle().place(area.origin, proposal);
    }
};

// Never destroyed, so a tree that ends late in the program's shutdown can still take itself off
// the list.
std::vector<ViewTree*>& trees() {
    static std::vector<ViewTree*>& all = *new std::vector<ViewTree*>;
    return all;
}

// With what the person has told the desktop.
EnvironmentRef asWished(Environment environment) {
    environment.reduceMotion = UIAccessibility::isReduceMotionEnabled();
    return std::make_shared<const Environment>(std::move(environment));
}

void followDesktop() {
    // The static makes the first tree subscribe for all of them; the token is never released, so
    // the subscription lasts as long as the program.
    static const auto& token = *new Token(NotificationCenter::default_().addObserver(
        UIAccessibility::reduceMotionStatusDidChangeNotification, [](const Notification&) {
            for (ViewTree* tree : trees())
                tree->desktopChanged();
        }));
    static_cast<void>(token);
}

} // namespace

const std::vector<ViewTree*>& ViewTree::all() {
    return trees();
}

ViewTree::ViewTree(UIView& host)
    : host(host)
    , top(std::make_unique<TopPlace>())
    , environment(asWished({})) {
    followDesktop();
    top->begin(*this, nullptr);
    trees().push_back(this);
}

ViewTree::~ViewTree() {
    // Off the list first, so that a change of the desktop no longer reaches this tree. Then top is
    // dropped by hand, ahead of the other members, so that farewells added while the places go are
    // still run below.
    std::erase(trees(), this);
    top = nullptr;
    // Those who were in sight until now: their tasks end here.
    for (const Action& farewell : farewells)
        farewell();
}

void ViewTree::setRoot(const View& next) {
    root = next;
    isRootOutdated = true;
    schedule();
}

void ViewTree::setEnvironment(const Environment& next) {
    const EnvironmentRef wished = asWished(next);
    // Compared after the desktop's wish is filled in, since only that form is stored.
    if (*environment == *wished) return;
    environment = wished;
    isRootOutdated = true;
    schedule();
}

void ViewTree::setRoom(const CGRect& next, const UIEdgeInsets& nowCovered) {
    // Until the first call bounds is empty and equals no rectangle, so even a zero one gets
    // through and allows layout to begin.
    if (bounds == next && covered == nowCovered) return;
    bounds = next;
    covered = nowCovered;
    layoutChanged();
}

Place::Room ViewTree::room() const {
    const CGRect all = bounds.value_or(CGRect());
    return {&host, nullptr, all, all.inset(covered)};
}

void ViewTree::setShown(bool next) {
    if (std::exchange(isShown, next) != next) schedule();
}

void ViewTree::structureChanged() {
    isStructureOutdated = true;
    schedule();
}

void ViewTree::layoutChanged() {
    isLayoutOutdated = true;
    schedule();
}

UIViewController* ViewTree::controller() const {
    UIResponder* responder = &host;
    // Climbs from the host to the nearest controller; the result is null if the chain ends without
    // one.
    while (responder && !dynamic_cast<UIViewController*>(responder))
        responder = responder->nextResponder();
    return static_cast<UIViewController*>(responder);
}

void ViewTree::remove(Visit& visit) {
    std::erase(visits, &visit);
}

void ViewTree::schedule() {
    // While settling nothing is scheduled, because the loop there looks at the outdated marks
    // itself. Otherwise the first call of a turn schedules and the later ones join it.
    if (isSettling || std::exchange(isScheduled, true)) return;
    MainLoop::atEndOfTurn([this, weak = Weak<UIView>(&host)] {
        // The host is checked before any member is touched, as the tree may have ended with it.
        if (weak.isGone()) return;
        isScheduled = false;
        settle();
    });
}

void ViewTree::settle() {
    if (isSettling || isShowing) return;
    // A handler may let go of the host; this reference keeps it until the rounds are over.
    const Ref<UIView> alive(&host);
    isSettling = true;
    constexpr int mostRounds = 32;
    int round = 0;
    do {
        if (++round > mostRounds) {
            qWarning("A screen changes itself without end: %s", qPrintable(host.className()));
            break;
        }
        // tell stands first in the condition so that it runs after every show. A layout mark
        // counts only with bounds: layOut leaves it set without them, and the loop would otherwise
        // turn until the limit.
        show();
    } while (tell() || isRootOutdated || !outdated.empty() || (bounds && isLayoutOutdated) || isStructureOutdated);
    isSettling = false;
}

void ViewTree::show() {
    // The order matters: building can outdate the layout and the structure, and both are dealt
    // with later in the same pass. The passages play once the views are mounted.
    if (std::exchange(isShowing, true)) return;
    ++passes;
    build();
    layOut();
    mount();
    passages.play();
    isShowing = false;
}

CGSize ViewTree::sizeThatFits(const Proposal& proposal) {
    // Brings pending changes in before measuring. Called from within a pass, settle returns at
    // once and the tree is measured as it stands.
    settle();
    return top->size(proposal);
}

void ViewTree::build() {
    // The mark is cleared before the work, so one set during it survives for the next round.
    if (std::exchange(isRootOutdated, false)) static_cast<TopPlace&>(*top).show(root, environment);
    while (!outdated.empty()) {
        // From the top, since a part may bring what lies within it up to date, or drop it.
        const auto next = std::min_element(outdated.begin(), outdated.end(),
                                           [](const Place* a, const Place* b) { return a->depth() < b->depth(); });
        Place& place = **next;
        // Erased before the refresh, so that a place outdated again meanwhile can enter anew. The
        // reference is taken first because erasing ends the iterator.
        outdated.erase(next);
        // The nearest place with an animation of its own, beginning with this one, decides how the
        // refresh is shown.
        const Place* surrounding = &place;
        while (surrounding && !surrounding->ownAnimation())
            surrounding = surrounding->parent();
        if (surrounding) {
            UIView::animate(*surrounding->ownAnimation(), [&] { place.refreshNow(); });
        } else {
            place.refreshNow();
        }
    }
}

void ViewTree::layOut() {
    if (!bounds || !std::exchange(isLayoutOutdated, false)) return;
    const CGRect area = room().safe;
    // The same proposal is used for measuring and placing. In a safe area of 400 by 800 at the
    // origin, contents of 300 by 200 land at 50, 300.
    const CGSize size = top->size(area.size);
    // What does not take all the room stands in its middle.
    top->place({area.midX() - size.width / 2, area.midY() - size.height / 2}, area.size);
}

void ViewTree::mount() {
    if (!std::exchange(isStructureOutdated, false)) return;
    std::vector<Ref<UIView>> views;
    top->collectViews(views);
    setSubviews(host, views);
}

bool ViewTree::tell() {
    // Taken out before anything runs, so farewells added by a handler wait for the next round.
    std::vector<Action> handlers = std::exchange(farewells, {});
    // Handlers are only gathered here and called at the end, since they may change the tree. Those
    // that leave come before those that arrive, and value changes come last.
    for (Visit* visit : visits)
        visit->leaveIfGone(isShown, handlers);
    for (Visit* visit : visits)
        visit->arriveIfThere(isShown, handlers);
    for (Action& change : std::exchange(changes, {}))
        handlers.push_back(std::move(change));
    for (const Action& handler : handlers)
        handler();
    // Any handler called asks for another round, as it may have changed what is shown.
    return !handlers.empty();
}

// Makes the host's subviews follow the list while touching as few as possible. Departing views are
// not in the list but stay until something else removes them.
void setSubviews(UIView& host, const std::vector<Ref<UIView>>& views) {
    const std::vector<Ref<UIView>> before = host.subviews();
    if (before == views) return;
    const auto isDeparting = [](const Ref<UIView>& view) {
        return dynamic_cast<DepartingView*>(view.get()) != nullptr;
    };
    for (const Ref<UIView>& view : before) {
        if (!isDeparting(view) && std::find(views.begin(), views.end(), view) == views.end())
            view->removeFromSuperview();
    }
    // Departing views are stepped over and keep their place. If A, D, B are there, D is departing
    // and B, C are wanted, A goes, D is skipped, B stays at 1 and C is inserted at 2.
    std::size_t place = 0;
    for (const Ref<UIView>& view : views) {
        while (place < host.subviews().size() && isDeparting(host.subviews()[place]))
            ++place;
        if (place >= host.subviews().size() || host.subviews()[place] != view) host.insertSubview(view, place);
        ++place;
    }
}
