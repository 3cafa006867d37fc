#pragma once

#include "MaskableView/MaskableView.h"
#include "OrvaneKit/UnsavedChanges.h"
#include "platform/foundation/Task.h"
#include "platform/ui/UIColorPickerViewController.h"
#include "platform/ui/UIGestureRecognizer.h"

class ButtonPill;
class CutoutModeBar;
class UIActivityIndicatorView;
class UIButton;
class UILabel;
class UIPanGestureRecognizer;
class UIPinchGestureRecognizer;
class UIRotationGestureRecognizer;

// Cuts the subject out of a photo: by itself first, and then as a person mends it with a brush.
class RemoveBackgroundViewController final : public UIViewController,
                                             public UIGestureRecognizerDelegate,
                                             public UIColorPickerViewControllerDelegate {
public:
    explicit RemoveBackgroundViewController(const Ref<UIImage>& image);
    ~RemoveBackgroundViewController() override;

    // Gets the photo at its full size, clear where the ground was. If that cannot be kept it says so and answers false:
    // then the screen stays, and nothing is lost.
    std::function<Task<bool>(Ref<UIImage> cutout)> saveHandler;

    bool programMayEnd() override;
    bool keyPressed(const UIKey& key) override;
    void viewDidLayoutSubviews() override;

    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override { return true; }
    void colorPickerViewControllerDidSelectColor(UIColorPickerViewController& picker, const UIColor& color,
                                                 bool continuously) override;

protected:
    void viewDidLoad() override;

private:
    // One step back or forward.
    struct CutoutState {
        Ref<CGImage> mask;
        UIColor color;
        MaskableView::BrushKind kind;
    };
    // A way to find the subject, and the name under which it is counted.
    struct Attempt {
        const char* key;
        std::function<Task<Ref<UIImage>>(Ref<UIImage>)> find;
    };

    void addViews();
    void pinBars();
    void connectButtons();
    void followGestures();
    CGRect stage() const;
    void layoutCanvas();
    void report(const char* key) const;

    void removeBackground();
    void showSegmentationChoices();
    void attempt(std::vector<Attempt> ways);
    void setWorking(bool isWorking);
    void apply(const Ref<CGImage>& mask);
    void enterRefineMode();

    void recordHistoryState();
    void restore(int index);
    void updateHistoryButtons();
    void invert();
    void showBrushSettings();

    void pinched(UIPinchGestureRecognizer& pinch);
    void turned(UIRotationGestureRecognizer& rotation);
    void moved(UIPanGestureRecognizer& pan);
    void canvasMoved(double scale);
    void settleCanvas();

    void cancel();
    void finish();

    const Ref<UIImage> image;
    const Ref<UIView> placeholderView, canvasView, floor;
    const Ref<MaskableView> maskableView;
    const Ref<UILabel> hintLabel;
    const Ref<UIButton> removeBackgroundButton, moreRemoveButton, cancelButton, exportButton;
    const Ref<UIActivityIndicatorView> activityIndication;
    const Ref<CutoutModeBar> cutoutModeBar;
    const Ref<ButtonPill> undoRedoPill, brushPill;
    const Ref<UIView> topScrim, bottomScrim;
    const Ref<UIButton> undoButton, redoButton, invertButton, brushSettingsButton;

    TaskHandle work;
    bool inRefine = false;
    UnsavedChanges changes;
    std::vector<CutoutState> history;
    int historyIndex = -1;
};
