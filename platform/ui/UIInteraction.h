#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class UIView;

// Something that a view can do beside its own touches, such as opening a context menu. `UIView::addInteraction`
// attaches it.
class UIInteraction : public Object {
public:
    UIView* view() const { return owner; }

    virtual void willMoveToView(UIView*) {}
    virtual void didMoveToView(UIView*) {}
    // For the right button.
    virtual bool openMenu(CGPoint) { return false; }

private:
    friend class UIView;
    void moveTo(UIView* view) {
        willMoveToView(view);
        owner = view;
        didMoveToView(view);
    }

    UIView* owner = nullptr;
};
