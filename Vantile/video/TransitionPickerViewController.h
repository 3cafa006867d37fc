#pragma once

#include "Vantile/document/OverlayTimesSnapshot.h"
#include "composition/ClipTransitionType.h"
#include "platform/foundation/CMTime.h"
#include "platform/ui/UIPresentationController.h"
#include "platform/ui/UIViewController.h"

#include <functional>

class EditorModel;
class UIButton;
class UILabel;
class UIScrollView;
class UISlider;
class VideoItem;

// How a clip gives way to the next one, and how long that takes. The page shows each choice at once. It stays when the
// person confirms it, as one step of undo; otherwise all is as it was.
class TransitionPickerViewController final : public UIViewController, public UIAdaptivePresentationControllerDelegate {
public:
    // The joint is that after the clip with this index.
    TransitionPickerViewController(const Ref<EditorModel>& model, int jointIndex);
    ~TransitionPickerViewController() override;

    // A tap beside it is not clear enough.
    bool presentationControllerShouldDismiss(UIPresentationController&) override { return false; }
    bool keyPressed(const UIKey& key) override;

    // In a panel that stays, each choice counts at once. All that are tried there, one after the other, are one step of
    // undo.
    bool staysOpen = false;
    // The same kind is often wanted at the next joint, too: the list goes on where that one stood.
    void goOnFrom(const TransitionPickerViewController& former);
    const Ref<VideoItem> clipBefore;
    // Not once that clip has gone or become the last one.
    bool hasJoint() const;

    // What is chosen stays, as one step of undo.
    void keepChoice();
    std::function<void()> closed;

    void viewWillDisappear(bool animated) override;

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;

private:
    Ref<UIButton> addRoundButton(const char* symbol, const char* name,
                                 void (TransitionPickerViewController::*action)());
    void addSlider();
    void addCards();
    void placeCard(std::size_t number, CGPoint place, double width);
    Ref<UIButton> makeCard(ClipTransitionType type, const Ref<UILabel>& label);
    void updateCardSelection();
    void cancelPressed();
    void confirmPressed();
    void sliderMoved();
    void cardPressed(ClipTransitionType type);
    void preview();
    void choose();
    // The clip may have another place by now.
    int joint() const;
    void showDuration();
    double firstPlace = 0;

    const Ref<EditorModel> model;
    const CMTime originalTime;
    ClipTransitionType originalType = ClipTransitionType::none, selectedType;
    double originalDuration = 0.5, selectedDuration;
    OverlayTimesSnapshot timesBefore;
    // In which the last choice was made.
    std::optional<int> stepOfChoice;

    const Ref<UIScrollView> scrollView;
    const Ref<UISlider> slider;
    const Ref<UILabel> valueLabel;
    // In the order of the types.
    std::vector<Ref<UIButton>> cards;
    std::vector<Ref<UILabel>> cardLabels;
};
