#pragma once

#include "platform/ui/UIView.h"

#include <any>
#include <functional>
#include <memory>
#include <vector>

class FocusRing;

// What happens to a control. The bits add up.
namespace UIControlEvents {
constexpr unsigned touchDown = 1, touchDownRepeat = 2;
constexpr unsigned touchDragInside = 4, touchDragOutside = 8, touchDragEnter = 16, touchDragExit = 32;
constexpr unsigned touchUpInside = 64, touchUpOutside = 128, touchCancel = 256;
constexpr unsigned valueChanged = 0x1000, primaryActionTriggered = 0x2000;
constexpr unsigned editingDidBegin = 0x10000, editingChanged = 0x20000;
constexpr unsigned editingDidEnd = 0x40000, editingDidEndOnExit = 0x80000;
constexpr unsigned allTouchEvents = 0xFFF, allEditingEvents = 0xF0000;
constexpr unsigned applicationReserved = 0xF000000, systemReserved = 0xF0000000, allEvents = 0xFFFFFFFF;
} // namespace UIControlEvents

// How a control looks at the moment. The bits add up.
namespace UIControlState {
constexpr unsigned normal = 0, highlighted = 1, disabled = 2, selected = 4;
}

// Where the contents of a control stand that is larger than they are. Filled: they take all of it.
enum class UIControlContentHorizontalAlignment { center, left, right, fill };
enum class UIControlContentVerticalAlignment { center, top, bottom, fill };

// A view that a finger or a key operates, and that tells others about it. What a program changes is not told.
class UIControl : public UIView {
public:
    explicit UIControl(const CGRect& frame = {});
    ~UIControl() override;

    bool isEnabled() const { return !(states & UIControlState::disabled); }
    virtual void setEnabled(bool isEnabled);
    bool isSelected() const { return states & UIControlState::selected; }
    virtual void setSelected(bool isSelected);
    // A finger is on the control.
    bool isHighlighted() const { return states & UIControlState::highlighted; }
    virtual void setHighlighted(bool isHighlighted);
    unsigned state() const { return states; }

    using HorizontalAlignment = UIControlContentHorizontalAlignment;
    using VerticalAlignment = UIControlContentVerticalAlignment;
    HorizontalAlignment contentHorizontalAlignment() const { return across; }
    void setContentHorizontalAlignment(HorizontalAlignment alignment);
    VerticalAlignment contentVerticalAlignment() const { return down; }
    void setContentVerticalAlignment(VerticalAlignment alignment);

    // Calls a function of the target at any of the events, for as long as the target lives.
    template <class Target, class Class>
    void addTarget(Target* target, void (Class::*action)(), unsigned events) {
        const auto run = [weak = Weak<Target>(target), action](UIControl&, const UIEvent*) {
            if (const auto living = weak.lock()) (living.get()->*action)();
        };
        actions.push_back({events, run, false, target, action});
    }
    // The function no longer hears of these events.
    template <class Target, class Class>
    void removeTarget(const Target* target, void (Class::*action)(), unsigned events) {
        for (Action& each : actions) {
            const auto* known = std::any_cast<void (Class::*)()>(&each.method);
            if (each.target == target && known && *known == action) each.events &= ~events;
        }
        std::erase_if(actions, [](const Action& each) { return each.events == 0; });
    }
    // One closure for a single event or for one of the sets that have a name; a later one takes its place. Nothing
    // hears of other sums of events.
    UIControl& on(unsigned events, std::function<void()> action);
    UIControl& on(std::function<void()> action) { return on(UIControlEvents::touchUpInside, std::move(action)); }
    UIControl& onEvent(unsigned events, std::function<void(UIControl&, const UIEvent*)> action);
    // A new value, or a text that is done, is also the primary action.
    virtual void sendActions(unsigned events, const UIEvent* event = nullptr);

    // Also within a target of 44 × 44 points, where no other control lies.
    bool pointInside(CGPoint point) const override;
    bool keepsTaps() const override { return isEnabled(); }
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void touchesCancelled(const UITouches& touches, const UIEvent& event) override;

    // The Tab key leads here. Space and Return do what a tap does.
    bool canBecomeFirstResponder() const override { return isEnabled(); }
    bool becomeFirstResponder() override;
    bool resignFirstResponder() override;
    bool keyPressed(const UIKey& key) override;

protected:
    virtual void stateDidChange() {}
    // The way of the finger. The first call may refuse it.
    virtual bool beginTracking(const UITouch&) { return true; }
    virtual void continueTracking(const UITouch&) {}
    // Without a touch it was taken away.
    virtual void endTracking(const UITouch*) {}
    virtual void activate();
    // What tells that the keyboard operates the control.
    virtual std::unique_ptr<FocusRing> makeFocusRing() const;

private:
    using Handler = std::function<void(UIControl&, const UIEvent*)>;
    struct Action {
        unsigned events;
        Handler run;
        bool isClosure;
        const void* target = nullptr;
        std::any method = {};
    };

    void set(unsigned state, bool isOn);

    std::vector<Action> actions;
    unsigned states = UIControlState::normal;
    Ref<UITouch> finger;
    bool isFingerInside = false;
    // When and where a finger came down last.
    std::optional<std::pair<double, CGPoint>> latestTouch;
    HorizontalAlignment across = HorizontalAlignment::center;
    VerticalAlignment down = VerticalAlignment::center;
    std::unique_ptr<FocusRing> focusRing;
};
