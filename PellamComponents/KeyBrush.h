#pragma once

#include "platform/ui/HandledThings.h"
#include "platform/ui/UIView.h"

class FocusRing;

// The brush of those who have no mouse. The Tab key leads to its ring over a photo, arrows move that, and Space or
// Return touches the photo there. The view covers what is seen of the photo, of which it is a part: fingers mean that.
class KeyBrush final : public UIView, public HandledThings {
public:
    KeyBrush();
    ~KeyBrush() override;

    std::function<void(CGPoint place)> paint;
    // For Return, where a click does something else than the brush.
    std::function<void(CGPoint place)> click;

    void setSize(double diameter);

    void layoutSubviews() override;
    bool canBecomeFirstResponder() const override { return true; }
    bool keyPressed(const UIKey& key) override;
    QString accessibilityValue() const override;
    std::vector<Action> accessibilityActions(const UIView& thing) override;
    Ref<UIView> chosenThing() const override { return nullptr; }

protected:
    void didBecomeFirstResponder() override { showLine(); }
    void didResignFirstResponder() override;

private:
    void showLine();
    // In sizes of the brush.
    void move(CGPoint way);
    CGPoint spot() const;

    const Ref<UIView> ring;
    std::unique_ptr<FocusRing> line;
    double size = 50;
    // In parts of the view, which may change.
    CGPoint place{0.5, 0.5};
};
