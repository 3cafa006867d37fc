#pragma once

#include "Vantile/canvas/EditMode.h"
#include "platform/foundation/Token.h"

class BaseEditorViewController;
class SmallToolbarAction;
class SmallToolbarView;
enum class ToolbarItems;

// Fills the strip below the page with what can be done to the thing that the person is busy with, and does it.
class EditorStrip final : public Object {
public:
    // Of which it is a part.
    explicit EditorStrip(BaseEditorViewController& editor);

    const EditMode& mode() const { return current; }
    void show(const EditMode& mode);
    // After anything that decides which actions there are.
    void update();

    // For a tool that has a strip of its own.
    void setIsReplaced(bool isReplaced);
    bool isReplaced() const { return hasReplacement; }
    void updateVisibility();

private:
    // On a wide screen the actions stay as they are while the selected thing is typed.
    EditMode shownMode() const;
    void followElement();
    void perform(SmallToolbarAction& action);
    bool performInPanel(const SmallToolbarAction& action, const EditMode& mode);
    void openPanel(ToolbarItems control);
    void showOpacity();
    void showSpacing(const SmallToolbarAction& action);

    BaseEditorViewController& editor;
    const Ref<SmallToolbarView> view;
    EditMode current;
    bool hasReplacement = false;
    // What decides which actions there are.
    Tokens subscriptions;
};
