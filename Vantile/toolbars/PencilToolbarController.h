#pragma once

#include "Vantile/toolbars/base/ToolbarController.h"
#include "platform/screens/PKCanvasView.h"

class PKToolPicker;
class UIButton;

class PencilToolbarControllerDelegate {
public:
    virtual void pencilToolbarDidDraw() = 0;
    virtual void pencilToolbarDidClose() = 0;

protected:
    ~PencilToolbarControllerDelegate() = default;
};

// Stands below the page while a person draws on it.
class PencilToolbarController final : public BasePullUpSheetController, public PKCanvasViewDelegate {
public:
    Weak<PencilToolbarControllerDelegate> delegate;
    Ref<PKCanvasView> canvasView;

    // Once the canvas is there.
    void setupToolPicker();
    CGSize preferredSize() const override;
    void close();

    void canvasViewDrawingDidChange(PKCanvasView&) override;
    // The canvas has a history of its own.
    bool keyPressed(const UIKey& key) override;

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;

private:
    Ref<UIButton> addButton(const char* symbol, const char* name, double x, std::function<void()> action);
    void updateUndoRedoButtons();

    Ref<PKToolPicker> toolPicker;
    Ref<UIButton> undoButton, redoButton, doneButton;
};
