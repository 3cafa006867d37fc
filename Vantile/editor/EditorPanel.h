#pragma once

#include "platform/foundation/Token.h"

#include <map>
#include <set>

class BaseEditorViewController;
class BaseEditToolbarController;
class EditToolbarController;
class PreviewView;
class UIButton;
class UILabel;
class UIView;
class UIViewController;
enum class ToolbarItems;
struct CGRect;

// The panel at the left of a wide screen, which stays. It is no tool that ends: it shows what can be changed about the
// selected thing, or else what can be added. Only its cross closes it.
class EditorPanel final : public Object {
public:
    // The editor owns the panel.
    explicit EditorPanel(BaseEditorViewController& editor);
    ~EditorPanel() override;

    const Ref<UIView> view;
    void setFrame(const CGRect& frame);

    bool isOpen() const;
    void setIsOpen(bool isOpen);
    // Called when the panel has opened or closed: the page has another room from then on.
    std::function<void()> openingChanged;
    // While something else stands in the panel's place.
    void setIsCovered(bool isCovered);
    bool isCovered() const { return hasCover; }
    // Called when the person has asked for what the panel shows.
    std::function<void()> wanted;

    // The element that the panel is about while nothing is selected. Without one it shows what can be added.
    std::function<Ref<PreviewView>()> restingItem;
    // Call after another choice, or another size of the window.
    void fillSoon();
    void showAdd();
    // A list of things to add. It stays while what was added from it is moved: whoever adds one thing may want another.
    void showList(const Ref<BaseEditToolbarController>& list);
    void showTool(const Ref<PreviewView>& item, ToolbarItems tool);
    // The open tool, if the person has asked for it.
    Ref<EditToolbarController> chosenTool() const;
    // Shows a screen that is about no element. `make` makes it anew after an undo, until nothing comes. False if
    // nothing comes at once.
    using Maker = std::function<Ref<UIViewController>()>;
    bool showMade(const Maker& make);
    void renew();
    const Ref<UIViewController>& shown() const { return content; }
    std::function<void()> contentChanged;
    // Call when what comes to the page next is from the list.
    void expectAddition() { isAdding = true; }

    // Call when somebody else has changed the page.
    void reload();
    // From the mask or the shadow, which take the hand off the page, to the first tool.
    bool leaveLook();
    // From a list to all that can be added.
    bool goBack();

private:
    void fill();
    void fillWithOffers();
    void fillWithTool(const Ref<PreviewView>& item, ToolbarItems tool);
    bool fillWithMade(const Maker& make);
    void comeForward();
    void show(const Ref<UIViewController>& next, const Ref<PreviewView>& item);
    void closeWhatItOpened();
    ToolbarItems toolFor(const Ref<PreviewView>& item, const std::vector<ToolbarItems>& offered) const;
    void takeHand(ToolbarItems tool);
    void markTool();
    bool isList() const;
    bool fitsStrip() const;

    BaseEditorViewController& editor;
    const Ref<UIButton> cross;
    // Beside it: that the tool is about more than one sees.
    const Ref<UILabel> note;
    Ref<UIViewController> content;
    // What the content is about. None for things to add.
    Ref<PreviewView> item;
    Maker maker;
    // For each kind of thing.
    std::map<QString, ToolbarItems> lastTools;
    // From the list that is shown.
    std::set<QString> added;
    // To what has opened the list, or what is about no element.
    std::function<void()> returnKeys;
    bool isAdding = false;
    bool isToolChosen = false;
    bool isDue = false;
    bool hasCover = false;
    Token toolSubscription;
};
