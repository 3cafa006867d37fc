#pragma once

#include "Vantile/toolbars/base/ToolbarController.h"

class TransitionPickerViewController;
class VideoEditorView;

// The timeline of a page with a film, at the foot of the editor: as small as the film alone, or with more and more rows
// of elements. What is set for a clip or between two of them opens in a bubble that stays with it.
class VideoEditorToolbarController final : public BasePullUpSheetController {
public:
    // With some of the elements.
    static constexpr double initialHeight = 189;

    VideoEditorToolbarController();
    ~VideoEditorToolbarController() override;

    const Ref<VideoEditorView> videoEditorView;

    void showTransitionPicker(int joint);
    // The speed of a film, or how long a photo is seen.
    void showPacePicker(int clip);
    // Keeps what has been chosen there. `completion` is called in any case.
    void closePicker(std::function<void()> completion);
    // Whether the bubble has a next step of its own.
    std::function<void(bool isOpen)> transitionPickerChanged;
    // Shows what is set for a clip or between two of them in a place that stays, if there is one. It is made anew after
    // an undo, and is nothing when its clip has gone.
    using PickerMaker = std::function<Ref<UIViewController>()>;
    std::function<bool(const PickerMaker& make)> showsInPanel;

    CGSize preferredSize() const override;
    std::vector<double> middleStickyPoints() const override;
    void removeFromParent() override;

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;

private:
    // What the bubble is about, in the points of the timeline.
    using Anchor = std::function<std::optional<CGRect>()>;
    Anchor clipAnchor(int clip) const;
    void present(const Ref<UIViewController>& picker, CGSize size, unsigned arrow, Anchor anchor);
    void updatePickerAnchor();

    const Ref<UIView> grabber;
    Weak<UIViewController> picker;
    Anchor pickerAnchor;
    Weak<TransitionPickerViewController> transitionsBefore; // in the panel
};
