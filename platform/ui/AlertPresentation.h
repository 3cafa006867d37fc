#pragma once

#include "platform/ui/UIPresentationController.h"

class UIAlertController;

// Puts the card of an alert over the darkened screen.
class AlertPresentation final : public UIPresentationController {
public:
    explicit AlertPresentation(UIAlertController& alert);

protected:
    void layOut(const CGRect& room, bool isArrived) override;
    void tappedOutside() override;
    bool keyPressed(const UIKey& key) override;

private:
    const Weak<UIAlertController> alert;
    // Where the click was that led to the question.
    CGPoint pressed;
};
