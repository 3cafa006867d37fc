#pragma once

#include "platform/ui/UINavigationItem.h"
#include "platform/ui/UIViewAnimation.h"
#include "platform/ui/UIViewController.h"

class UINavigationBar;
class UIPanGestureRecognizer;
class UIScreenEdgePanGestureRecognizer;

// A stack of screens, of which the last one shows, under a bar that names it and leads back. So does a drag from the
// left edge.
class UINavigationController : public UIViewController {
public:
    explicit UINavigationController(const Ref<UIViewController>& rootViewController = nullptr);

    // The stack changes at once, the screen follows.
    const std::vector<Ref<UIViewController>>& viewControllers() const { return stack; }
    void setViewControllers(const std::vector<Ref<UIViewController>>& controllers, bool animated);
    void pushViewController(const Ref<UIViewController>& controller, bool animated);
    // The first screen always stays.
    void popViewController(bool animated);
    void popToViewController(const Ref<UIViewController>& controller, bool animated);
    void popToRootViewController(bool animated);
    Ref<UIViewController> topViewController() const { return stack.empty() ? nullptr : stack.back(); }
    // The top one, or what is presented above all.
    Ref<UIViewController> visibleViewController() const;

    std::optional<CGRect> panelFrame() override { return stack.empty() ? std::nullopt : stack.back()->panelFrame(); }
    // Each screen of the stack may have something to lose.
    bool programMayEnd() override;

    const Ref<UINavigationBar>& navigationBar() const { return bar; }
    bool isNavigationBarHidden() const { return isBarHidden; }
    void setNavigationBarHidden(bool isHidden, bool animated);
    // See `UINavigationBar::setRoomForTabs`.
    void setRoomForTabs(double width);
    // For the grabber of a sheet.
    void setRoomAboveBar(double height);
    const Ref<UIScreenEdgePanGestureRecognizer>& interactivePopGestureRecognizer() const { return edgeDrag; }

protected:
    void loadView() override;
    void viewDidLoad() override;

    // The way in which screens change places.
    struct Movement {
        UIViewAnimation animation;
        // How far the lower screen moves, in parts of its width.
        double depth;
    };
    virtual Movement movement(bool followsDrag) const;
    // Before the screen comes into sight.
    virtual void willShow(UIViewController&) {}
    // Moves the top screen along with a finger, and goes back or not when it is lifted.
    bool mayDragBack() const { return stack.size() > 1 && shown == stack.back(); }
    void dragged(UIPanGestureRecognizer& recognizer);
    // `part` of the width is uncovered, and the finger moves by points a second.
    virtual bool goesBack(double part, double velocity) const;

private:
    class Screen;
    void follow(bool animated);
    void change(bool animated);
    void place(UIView& view, double part) const;
    void begin(const Ref<UIViewController>& from, const Ref<UIViewController>& to, bool isBack, bool animated);
    void finish(const Ref<UIViewController>& from, const Ref<UIViewController>& to);
    void updateBar(bool animated);
    void endDrag(bool isDone);

    std::vector<Ref<UIViewController>> stack;
    // The one on the screen.
    Ref<UIViewController> shown;
    Ref<UIView> room;
    const Ref<UINavigationBar> bar;
    bool isBarHidden = false;
    double roomAboveBar = 0;
    Ref<UIScreenEdgePanGestureRecognizer> edgeDrag;
    // By screen, for whoever comes back.
    std::map<const UIViewController*, Weak<UIView>> placesOfKeys;
    // What an edge drag uncovers.
    Ref<UIViewController> uncovered;
};
