#pragma once

#include "platform/ui/UIControl.h"

// A capsule at the foot of a screen about a photo, with a few ways to work on it, of which one is chosen.
class CapsuleBar : public UIView {
public:
    struct Choice {
        QString title;
        const char* symbol;
    };

    explicit CapsuleBar(const std::vector<Choice>& choices);

    // Of the capsule alone, with the room around it.
    double contentWidth() const;
    void layoutSubviews() override;
    // Beside the capsule, touches go to what lies behind.
    bool pointInside(CGPoint point) const override;

protected:
    // By its place among the choices.
    virtual void tapped(int choice) = 0;
    int chosenIndex() const { return chosen; }
    void chooseIndex(int choice);

private:
    class Segment;

    double segmentWidth() const;

    const Ref<UIView> backing;
    std::vector<Ref<Segment>> segments;
    int chosen = 0;
};
