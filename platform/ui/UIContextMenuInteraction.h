#pragma once

#include "platform/graphics/CGPath.h"
#include "platform/graphics/UIColor.h"
#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UIInteraction.h"
#include "platform/ui/UIMenu.h"

#include <optional>

class UIContextMenuInteraction;
class UILongPressGestureRecognizer;
class UIView;

// The answer to whether there is a menu. The menu is made when it opens.
class UIContextMenuConfiguration final : public Object {
public:
    explicit UIContextMenuConfiguration(std::function<Ref<UIMenu>()> makeMenu)
        : makeMenu(std::move(makeMenu)) {}

    const std::function<Ref<UIMenu>()> makeMenu;
};

// A view that floats over the screen while the menu is open.
class UITargetedPreview final : public Object {
public:
    UITargetedPreview(const Ref<UIView>& view, const Ref<UIView>& container, CGPoint center)
        : view(view)
        , container(container)
        , center(center) {}

    const Ref<UIView> view;
    // The centre is in the points of the container.
    const Ref<UIView> container;
    const CGPoint center;
    std::optional<CGPath> visiblePath;
    UIColor backgroundColor;
    // The view comes forward over a darker screen, and the menu opens below it.
    bool isRaised = false;
};

// Called in this order. Without a configuration there is no menu, and nobody else is asked.
class UIContextMenuInteractionDelegate {
public:
    virtual Ref<UIContextMenuConfiguration> configurationForMenu(UIContextMenuInteraction&, CGPoint location) = 0;
    virtual Ref<UITargetedPreview> previewForHighlightingMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) {
        return nullptr;
    }
    virtual void willDisplayMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) {}
    virtual Ref<UITargetedPreview> previewForDismissingMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) {
        return nullptr;
    }
    virtual void willEndMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) {}

protected:
    ~UIContextMenuInteractionDelegate() = default;
};

// Opens a menu for a place of its view: after a hold, or at once by the right button. Whatever the fingers were doing
// ends then.
class UIContextMenuInteraction final : public UIInteraction, public UIGestureRecognizerDelegate {
public:
    explicit UIContextMenuInteraction(const Weak<UIContextMenuInteractionDelegate>& delegate);

    void willMoveToView(UIView* view) override;
    void didMoveToView(UIView* view) override;
    bool openMenu(CGPoint location) override;
    // A hold where there is no menu is left to others.
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;

private:
    void held(UILongPressGestureRecognizer& recognizer);
    Ref<UIContextMenuConfiguration> configurationAt(CGPoint location);
    bool open(const Ref<UIContextMenuConfiguration>& configuration, CGPoint location);

    const Weak<UIContextMenuInteractionDelegate> delegate;
    const Ref<UILongPressGestureRecognizer> hold;
    // For the hold that is about to begin.
    Ref<UIContextMenuConfiguration> found;
};
