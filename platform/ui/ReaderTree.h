#pragma once

#include "platform/graphics/Geometry.h"
#include "platform/ui/ReaderElement.h"

#include <QRect>

#include <functional>
#include <memory>
#include <unordered_map>

class QWindow;
class UIViewController;
class UIWindow;

// What is on the screen for those who cannot see it: things with names, line by line, without what lies behind a menu,
// an alert or a sheet. Made from the views whenever somebody asks and the screen has changed.
class ReaderTree {
public:
    // Where a part of the window lies on the desktop.
    using OnDesktop = std::function<QRect(const CGRect& inWindow)>;

    // Without a surface nobody outside of the program finds it.
    ReaderTree(QWindow* surface, UIWindow& window, OnDesktop onDesktop);
    ~ReaderTree();
    ReaderTree(const ReaderTree&) = delete;
    ReaderTree& operator=(const ReaderTree&) = delete;

    QWindow* const surface;
    UIWindow& window;
    const OnDesktop onDesktop;

    // The window, with everything below it.
    ReaderElement* root();
    // For readers: what they get is up to date from then on.
    void answer();
    bool hasAnswered() const { return isAsked; }
    void screenChanged() { isOutdated = true; }
    void update();
    // Of the view, or else of the nearest one around it.
    ReaderElement* of(const UIView& view) const;
    // Where the keys go, or else the screen in front.
    ReaderElement* focused() const;
    // Those that are on the screen.
    std::vector<ReaderElement*> elements() const;
    // Takes the element's place, so that a reader looks at it as at something new.
    void renew(ReaderElement& old);
    // Hands over those that have left the screen, and deletes them then.
    void forgetOthers(const std::function<void(ReaderElement&)>& tell);

    // As a finger does, so whatever takes a tap takes this one.
    void press(UIView& view);
    // The view on which a hand moves that thing.
    HandledThings* holderOf(const UIView& thing) const;

    // Null once the tree has gone.
    std::shared_ptr<ReaderTree*> weak() const { return self; }

private:
    // What of a view can be seen, and whether a person can scroll to the rest.
    struct Sight {
        CGRect visible;
        bool isBelowScroll = false;
        bool isInMenu = false;
    };

    ReaderElement& make(const Ref<UIView>& view, QAccessible::Role role, ReaderElement& parent);
    void collect(const Ref<UIView>& view, ReaderElement& parent, const Sight& sight);
    void collectChoices(ReaderElement& row);
    ReaderElement& screenPart(const Ref<UIView>& part, const Ref<UIViewController>& dialog);
    void nameScreen(ReaderElement& screen, const Ref<UIViewController>& controller) const;
    std::optional<QAccessible::Role> roleOf(const UIView& view, bool isInMenu) const;
    ReaderElement* openMenu() const;
    Ref<UIView> reachedView() const;

    std::unordered_map<const UIView*, ReaderElement*> known;
    // Their view has become something else meanwhile.
    std::vector<ReaderElement*> replaced;
    std::vector<Weak<UIView>> holders;
    ReaderElement* top = nullptr;
    unsigned pass = 0;
    bool isOutdated = true;
    bool isAsked = false;
    std::shared_ptr<ReaderTree*> self = std::make_shared<ReaderTree*>(this);
};
