#pragma once

#include "Vantile/canvas/EditorFocusPreviewInfo.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/ui/UIGestureRecognizer.h"

#include <optional>
#include <unordered_map>

class BaseEditorViewDelegate;
class EditorGroupModel;
class EditorModel;
class EditorViewStatusDelegate;
class PassThroughView;
class PreviewGroupView;
class PreviewRenderView;
struct PageRecord;
class PreviewTextContainerView;
class Project;
class SpotlightView;
class UILabel;
class UIPanGestureRecognizer;
class UIPinchGestureRecognizer;
class UIRotationGestureRecognizer;
class UITapGestureRecognizer;

// Whether a tool lies over the canvas, which takes no touches then. A tap beside the tool closes it, unless it stays
// `forever`.
enum class OverviewMode { off, on, forever };
// What fingers on the canvas change.
enum class GesturesMode { common, rotate3D, mask, shadow };

// Shows the current page of a project. It keeps a view for each element and each group, in step with the page, knows
// the one with which the person is busy, and has the project saved soon after each change. Subclasses bring the views
// into their places.
class BaseEditorView : public UIView, public UIGestureRecognizerDelegate {
public:
    explicit BaseEditorView(const CGRect& frame = {});
    ~BaseEditorView() override;

    Ref<Project> project;
    // To be called for each page that is to be shown.
    virtual void reloadModel();
    // Another page has its views.
    const Subject<bool> isLoaded;
    void saveProject();
    // When nothing has changed for a moment, or after a few seconds.
    void saveSoon();
    // Of all pages.
    Ref<UndoManager> undoManager() const override { return ownUndoManager; }

    Weak<BaseEditorViewDelegate> delegate;
    Weak<EditorViewStatusDelegate> updateDelegate;

    // Views

    Published<Ref<PreviewRenderView>> backdropView;
    Published<Ref<PreviewRenderView>> backgroundAssetView;
    // The elements from back to front, whatever their group.
    Published<std::vector<Ref<PreviewRenderView>>> previews;
    Published<std::vector<Ref<PreviewGroupView>>> groups;
    // The ids of elements, groups and layers from front to back; each group is followed by its elements. Set after the
    // views.
    Published<std::vector<QString>> tree;
    // The background, and the elements from back to front.
    std::vector<Ref<PreviewRenderView>> allPreviews() const;

    // Focus

    Published<EditorFocusPreviewInfo> focusedPreview;
    Published<std::optional<QString>> focusedModelID;
    // Adds to how the item is focused, or focuses another one like that.
    void focus(const Ref<PreviewView>& preview, unsigned how, const Ref<PreviewContentView>& template_ = nullptr);
    void clearFocus() { focusedPreview = EditorFocusPreviewInfo(); }
    // Other items can be reached again.
    void unpin();

    // Items that are typed: a template takes the place of the view meanwhile.

    virtual void showTemplate(const Ref<PreviewView>& preview, const Ref<PreviewContentView>& template_);
    // Letters of the text that is typed now may be larger or smaller than usual, and stay so.
    void keepLetterSize();
    virtual void removeTemplate();
    // The item is only selected from now on. Its views stay as they are.
    void clearTemplate();
    // Typing begins, or has ended: then the item looks and is as large as the template by now.
    void endTemplateEditing(bool ended);
    // The element gets the picture and the size of what is typed in its place.
    void completeTyped(EditorPreviewModel& model, PreviewTextContainerView& text);

    // Place

    // Nothing is laid out before, because the screen has no size yet.
    bool tempIsReady = false;
    // The next layout is a movement.
    bool boundsAnimated = false;
    // How much a panel covers of the lower end.
    double obscuredBottomSpace = 0;
    double canvasRatio() const { return ratio; }
    // Moves the selected element onto the page if it lies where it can't be seen.
    virtual void bringIntoSight() {}
    virtual void updateCanvasLayout() {}
    void setFrame(const CGRect& frame) override;
    void setBounds(const CGRect& bounds) override;

    // Tools over the canvas

    OverviewMode overviewMode() const { return overview; }
    virtual void setOverviewMode(OverviewMode mode);
    GesturesMode gesturesMode() const { return gestures; }
    virtual void setGesturesMode(GesturesMode mode);
    const Ref<SpotlightView> spotlightView;
    const Ref<PassThroughView> overviewView;
    const Ref<UILabel> hintLabel;
    // A moment later, when the screen has come to rest. None hides it.
    void showHint(const std::optional<QString>& text);

    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override { return true; }

protected:
    void didInit() override { setupViews(); }
    virtual void setupViews();
    // At the upper edge of the canvas.
    void addHint();

    // Nothing when there is none.
    virtual void setBackdropView(const Ref<PreviewRenderView>& view) = 0;
    virtual void setBackgroundAssetView(const Ref<PreviewRenderView>& view) = 0;
    // What the program selects, or a person in a list.
    virtual void focusModel(const std::optional<QString>& id);
    // An element goes, and is still in its place.
    virtual void disintegrate(const Ref<PreviewRenderView>& /*view*/) {}
    // How far to the right a frame of that view would have to stand for nothing to cover it.
    virtual double shiftIntoSight(const CGRect&) const { return 0; }
    // Also when it is enlarged.
    virtual CGRect pageInOverview() const;
    // To be called when the canvas has another size.
    void placeTemplate();
    // Closes it.
    virtual void overviewTapGesture(UITapGestureRecognizer& tap);
    // One finger beside an open tool.
    virtual void overviewPanGesture(UIPanGestureRecognizer& pan);
    void overviewRotationGesture(UIRotationGestureRecognizer& rotation);
    void overviewPinchGesture(UIPinchGestureRecognizer& pinch);
    // Fingers beside an open tool that has no use for them.
    virtual void fakeGesture(UIGestureRecognizer&) {}

    Ref<EditorModel> page() const;

    // Behind everything: takes the touches while a tool is open.
    const Ref<UIView> cancelView = make<UIView>();
    // Until another page is shown.
    Tokens subscriptions;
    // Views come and go because the page is another one.
    bool isReloadingModel = false;

private:
    void pruneViewCaches();
    Ref<PreviewRenderView> itemView(const Ref<EditorPreviewModel>& model);
    void updateCanvasRatio();
    void showBackground(const Ref<EditorPreviewModel>& model);
    void followTree();
    void rebuildItemViews();
    void showTime(CMTime time);
    void focusWillChange(const EditorFocusPreviewInfo& next);
    void placeTemplate(PreviewContentView& template_, const EditorPreviewModel& model);
    // From the page or the folder in which the focused item lies to the view over the canvas.
    CGAffineTransform wayToOverview() const;
    // Of a text that is not being typed.
    bool hasLettersAt(CGPoint placeInWindow) const;
    CGRect frameOfTyped(const PreviewTextContainerView& text) const;
    // Nothing if typing has not changed it.
    std::optional<CGRect> typedFrame(const EditorPreviewModel& model, const PreviewTextContainerView& text) const;
    void takeSize(EditorPreviewModel& model, const PreviewTextContainerView& text) const;
    void saveWhileTyping(const PreviewTextContainerView& text);
    void addTyped(PageRecord& record) const;

    // The item whose mask is being moved.
    Ref<PreviewView> maskedItem() const;

    const Ref<UndoManager> ownUndoManager;
    OverviewMode overview = OverviewMode::off;
    GesturesMode gestures = GesturesMode::common;
    double ratio = 9.0 / 16;
    DispatchWorkItem pendingSave;
    // Of the first change that is not saved yet.
    std::optional<double> unsavedSince;
    Tokens typing;
    Tokens groupSubscriptions;
    // Also of pages that are not shown, for when they are again.
    std::unordered_map<Ref<EditorPreviewModel>, Ref<PreviewRenderView>> itemViews;
    std::unordered_map<Ref<EditorGroupModel>, Ref<PreviewGroupView>> groupViews;
};
