#pragma once

#include "platform/graphics/PKDrawing.h"
#include "platform/ui/UIView.h"

class PKCanvasView;
class UIImageView;

// What a finger holds while it draws.
struct PKTool {
    PKInk ink;
    double width = 6;
    // Takes away the strokes that it meets.
    bool isEraser = false;
};

class PKCanvasViewDelegate {
public:
    // By hand, by a step back or by program.
    virtual void canvasViewDrawingDidChange(PKCanvasView&) = 0;

protected:
    ~PKCanvasViewDelegate() = default;
};

// A clear sheet to draw on with a finger or the mouse. Each stroke is a step of its own history.
class PKCanvasView final : public UIView {
public:
    explicit PKCanvasView(const CGRect& frame = {});

    Weak<PKCanvasViewDelegate> delegate;
    PKTool tool;

    const PKDrawing& drawing() const { return current; }
    // Where the history begins.
    void setDrawing(const PKDrawing& drawing);

    Ref<UndoManager> undoManager() const override { return history; }
    bool canBecomeFirstResponder() const override { return true; }
    // Ctrl+Z and its like.
    bool keyPressed(const UIKey& key) override;

    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void touchesCancelled(const UITouches& touches, const UIEvent& event) override;

private:
    void change(const PKDrawing& next);
    void show(const PKDrawing& next);
    void addPoint(CGPoint place);
    void erase(CGPoint place);
    void endStroke();
    void tell();

    PKDrawing current;
    // One for each stroke.
    std::vector<Ref<UIImageView>> pictures;
    const Ref<UndoManager> history;

    Ref<UITouch> finger;
    PKStroke stroke;
    const Ref<UIImageView> strokePicture;
    PKDrawing beforeErasing;
};
