#pragma once

#include "platform/declarative/Passages.h"
#include "platform/declarative/Place.h"

#include <functional>
#include <memory>
#include <vector>

class ScrollTarget;
class UIViewController;
class Visit;

// Keeps a classic view showing what a View says. Changes are gathered: at the end of the turn the parts that read a
// changed value are built anew, laid out and put on the screen; then those hear of it who asked, and if they change
// something, it begins again.
class ViewTree {
public:
    explicit ViewTree(UIView& host);
    ~ViewTree();

    void setRoot(const View& root);
    void setEnvironment(const Environment& environment);
    // The person wishes it otherwise.
    void desktopChanged() { setEnvironment(*environment); }
    // All the room in the host, and how much of it bars cover.
    void setRoom(const CGRect& bounds, const UIEdgeInsets& covered);
    // Whether a person sees the host at all.
    void setShown(bool isShown);

    // Brings everything up to date now.
    void settle();
    // The same, but those who are to hear of it are told later.
    void show();
    static const std::vector<ViewTree*>& all();
    CGSize sizeThatFits(const Proposal& proposal);

    // For places.
    // The nearest one around the host.
    UIViewController* controller() const;
    Place::Room room() const;
    void structureChanged();
    void layoutChanged();
    void needsRefresh(Place& place) {
        outdated.push_back(&place);
        schedule();
    }
    void forget(Place& place) { std::erase(outdated, &place); }
    void add(Visit& visit) { visits.push_back(&visit); }
    void remove(Visit& visit);
    // Handlers run when the screen shows what they are about, in this order.
    void afterUpdate(const Action& handler) { changes.push_back(handler); }
    void afterDisappearing(const Action& handler) { farewells.push_back(handler); }
    // Counts the times that changes were brought to the screen.
    int pass() const { return passes; }
    Passages passages;
    // Places that can be scrolled to.
    std::vector<ScrollTarget*> scrollTargets;

private:
    void schedule();
    void build();
    void layOut();
    void mount();
    // Whether anybody had to be told.
    bool tell();

    UIView& host;
    std::unique_ptr<Place> top;
    EnvironmentRef environment;
    View root;
    // None until the host has been laid out.
    std::optional<CGRect> bounds;
    UIEdgeInsets covered;
    bool isShown = false;

    std::vector<Place*> outdated;
    std::vector<Visit*> visits;
    std::vector<Action> farewells, changes;
    bool isRootOutdated = false, isStructureOutdated = false, isLayoutOutdated = false;
    bool isScheduled = false, isSettling = false, isShowing = false;
    int passes = 0;
};

// Puts these views into the host, in this order, and takes out all others. What stays is not touched, so that it keeps
// the focus.
void setSubviews(UIView& host, const std::vector<Ref<UIView>>& views);
