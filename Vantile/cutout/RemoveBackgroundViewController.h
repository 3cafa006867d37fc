#pragma once

#include "MaskableView/MaskableView.h"
#include "OrvaneKit/UnsavedChanges.h"
#include "platform/foundation/Task.h"
#include "platform/ui/UIColorPickerViewController.h"
#include "platform/ui/UIGestureRecognizer.h"

class ButtonPill;
class CutoutBrushSettingsViewController;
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
    // With a mask, the photo was cut out before, and one goes on from there.
    explicit RemoveBackgroundViewController(const Ref<UIImage>& image, const Ref<CGImage>& formerMask = nullptr);
    ~RemoveBackgroundViewController() override;

    // Gets the photo at its full size, clear where the ground was. If that cannot be kept it says so and answers false:
    // then the screen stays, and nothing is lost.
    std::function<Task<bool>(Ref<UIImage> cutout)> saveHandler;

    // The photo before its light and colours were changed: there a subject is told more surely than in black and white.
    std::function<Task<Ref<UIImage>>()> photoBefore;

    bool programMayEnd() override;
    bool keyPressed(const UIKey& key) override;
    std::optional<CGRect> panelFrame() override;
    void viewDidAppear(bool animated) override;
    void viewWillLayoutSubviews() override;
    void viewDidLayoutSubviews() override;

    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override { return true; }
    void colorPickerViewControllerDidSelectColor(UIColorPickerViewController& picker, const UIColor& color,
                                                 bool continuously) override;
    void colorPickerViewControllerDidFinish(UIColorPickerViewController&) override;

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

    // What happens when none of the ways finds anything.
    using Otherwise = void (RemoveBackgroundViewController::*)();

    void addViews();
    void arrange();
    void arrangeInBars();
    void arrangeBesidePanel();
    void placeStartButtons();
    void connectButtons();
    void followGestures();
    bool isTouched() const;
    CGRect stage() const;
    CGRect ground() const;
    void layoutCanvas();
    void report(const char* key) const;

    void removeBackground();
    void showSegmentationChoices();
    void refineByHand();
    void offerOtherWays();
    void openBrushInstead();
    void attempt(std::vector<Attempt> ways, Otherwise otherwise);
    void setWorking(bool isWorking);
    void apply(const Ref<CGImage>& mask);
    void enterRefineMode();

    void recordHistoryState();
    void restore(int index);
    void updateHistoryButtons();
    void invert();
    Ref<CutoutBrushSettingsViewController> makeBrushSettings();
    void showBrushSettings();
    void chooseBrushColor();
    void refreshPanel();

    void pinched(UIPinchGestureRecognizer& pinch);
    void turned(UIRotationGestureRecognizer& rotation);
    void moved(UIPanGestureRecognizer& pan);
    void wheeled(CGPoint way);
    void canvasMoved(double scale);
    void settleCanvas();

    void cancel();
    void finish();

    const Ref<UIImage> image;
    const Ref<CGImage> formerMask;
    const Ref<UIView> placeholderView, canvasView, floor;
    const Ref<MaskableView> maskableView;
    const Ref<UILabel> hintLabel;
    const Ref<UIButton> removeBackgroundButton, moreRemoveButton, cancelButton, exportButton;
    const Ref<UIActivityIndicatorView> activityIndication;
    const Ref<CutoutModeBar> cutoutModeBar;
    const Ref<ButtonPill> undoRedoPill, brushPill;
    const Ref<UIView> topScrim, bottomScrim, toolsPanel;
    const Ref<UIButton> undoButton, redoButton, invertButton, brushSettingsButton;

    // In the panel, which a wide window has.
    Ref<CutoutBrushSettingsViewController> panelSettings;
    bool isWide = false;
    // Of the photo as a whole.
    CGRect place;

    TaskHandle work;
    // What leaving costs nothing.
    Ref<CGImage> untouched;
    bool inRefine = false;
    UnsavedChanges changes;
    std::vector<CutoutState> history;
    int historyIndex = -1;
};
