#pragma once

#include "PhotoEditorKit/MaskCanvas.h"
#include "platform/ui/UIGestureRecognizer.h"

class ButtonPill;
class CALayer;
class KeyBrush;
class PhotoEditorViewController;
class UIButton;
class UIPanGestureRecognizer;
class UIView;

// The brush with which a person selects a part of the photo, for the modes that need one: the selection in red over the
// photo, and the buttons that belong to it.
class MaskPainter final : public Object {
public:
    explicit MaskPainter(PhotoEditorViewController& screen);

    // How much of the ground around a thing is selected with it, as a part of the photo's longer side.
    double growth = 0;
    // Whoever has come so near that nothing is seen there as a whole clicks on a spot, such as one on a cheek: the
    // brush marks that, and not half a person.
    bool marksSpots = false;
    // Another selection, by whatever way. It is told when a stroke has ended.
    std::function<void()> onChange;

    // Also begins anew, with nothing selected.
    void begin();
    void end();
    // Only between the two.
    MaskCanvas& canvas() { return *ownCanvas; }

    // See `PhotoEditorMode::arrange`.
    void arrange();
    // Follows the photo.
    void place();
    void setSelectionVisible(bool isVisible);
    void setBrushEnabled(bool isEnabled);
    void undo();
    void redo();
    void select(const MaskCanvas::Layers& selection);
    // Adds the thing at that place of the photo's view, once it was found. Looks in what is seen of the photo only:
    // nearer, smaller things count, too.
    void selectSubject(CGPoint place);
    // At once, unless something is still looked for.
    void afterSearch(std::function<void()> act);
    bool isSearching() const { return !searches.empty(); }
    // What was clicked on last is not selected when it is found.
    void giveUpSearch();

private:
    void brushed(UIPanGestureRecognizer& recognizer);
    bool isPainting() const;
    void stroke(CGPoint to);
    // A stroke that ends where it began.
    void touch(CGPoint place);
    void setErasing(bool erases);
    void setHidden(bool isHidden);
    void show();
    void commit();
    void endSearch(int search);

    PhotoEditorViewController& screen;
    Ref<MaskCanvas> ownCanvas;
    const Ref<UIView> overlay;
    const Ref<CALayer> selection;
    const Ref<ButtonPill> tools;
    const Ref<UIButton> eyeButton, brushButton, moreButton;
    const Ref<UIPanGestureRecognizer> brush;
    const Ref<KeyBrush> keyBrush;
    std::optional<CGPoint> lastPoint;
    MaskCanvas::Layers beforeStroke;
    // What was found while a stroke was under way comes after it.
    std::vector<std::function<void()>> found;
    // Each by its number.
    std::vector<int> searches;
    int lastSearch = 0;
    std::function<void()> next;
    bool isErasing = false;
    bool isHidden = false;
};
