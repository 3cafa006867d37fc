#pragma once

#include "OrvaneKit/UnsavedChanges.h"
#include "PhotoEditorKit/ModeToolbar.h"
#include "PhotoEditorKit/StoredEdit.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/screens/PHPickerViewController.h"

#include <QByteArray>

#include <map>

class AdjustmentTilesView;
class BasePicture;
class ButtonPill;
class CIImage;
class CaptionLabel;
class EditSession;
class MetalImageView;
class PhotoEditorMode;
class PhotoEditorViewController;
class PhotoZoom;
class RulerSlider;
class TutorialCardView;
class UIButton;

class PhotoEditorViewControllerDelegate {
public:
    // The picture as it looks now, and what is needed to go on later. Either may be missing. Whoever is told closes the
    // editor.
    virtual void photoEditorDidFinish(PhotoEditorViewController& editor, const Ref<UIImage>& image,
                                      const std::optional<QByteArray>& state) = 0;
    virtual void photoEditorDidCancel(PhotoEditorViewController& editor) = 0;

protected:
    ~PhotoEditorViewControllerDelegate() = default;
};

// The photo editor: the photo, what all modes share around it, and the mode that a person has chosen.
class PhotoEditorViewController final : public UIViewController, public PHPickerViewControllerDelegate {
public:
    enum class LaunchMode { adjust, crop, cleanUp };

    // `state` is what the editor has told about the photo before.
    PhotoEditorViewController(const Ref<UIImage>& image, std::optional<StoredEdit> state, LaunchMode launchMode);
    ~PhotoEditorViewController() override;

    Weak<PhotoEditorViewControllerDelegate> delegate;
    // The photo as it came, for one that has lost more than the editor can bring back. Set before the view is shown.
    std::function<Ref<UIImage>()> firstPhoto;
    // Puts the state into another form before it is handed over, in the background.
    std::function<QByteArray(const QByteArray&)> keepState;
    // What came is work already that is kept nowhere else: nobody may lose it by looking at it.
    bool isPhotoUnsaved = false;
    void setDoneButtonColors(const UIColor& background, const UIColor& text);

    // What the modes work with.
    EditSession& session() { return *edits; }
    MetalImageView& photo() { return *photoView; }
    PhotoZoom& zoom() { return *photoZoom; }
    RulerSlider& ruler() { return *rulerView; }
    AdjustmentTilesView& tiles() { return *tilesView; }
    CaptionLabel& caption() { return *captionView; }
    // Holds the views of the mode, over the photo and under what all modes share.
    UIView& stage() { return *modeStage; }
    // For what lies on the photo or takes its place, below panels and bars.
    UIView& ground() { return *photoGround; }
    // The tools stand in a panel, beside the photo. It may change at any time, see `PhotoEditorMode::arrange`.
    bool hasPanel() const { return isWide; }
    // For a view of the mode that takes the place of the tiles, for one that needs the ruler's as well, and for one
    // beside the history.
    void placeAboveRuler(UIView& view);
    void placeAcrossTools(UIView& view);
    void placeAtTopRight(UIView& view);
    // In the middle, or in place of the history where a header is full.
    void placeForReset(UIView& view);
    // What the screen covers of a photo of that size. Beside a panel, photos lie in the middle of the window as long as
    // they don't touch it, in all modes alike.
    UIEdgeInsets chromeInsets(CGSize photo);

    void setToolsHidden(bool areHidden);
    void setHistoryHidden(bool isHidden);
    // "Done", "Apply" and the like, by their English words.
    void setFinishButton(const QString& title, bool isEnabled = true);
    void setCancelEnabled(bool isEnabled);
    void updateHistoryButtons();
    // Says once how something is done, until the mode ends.
    void showTutorial(const QString& onceKey, const QString& text);

    void redraw();
    bool isScrubbing() const { return scrubbing; }
    void toggleOriginal();
    void endShowingOriginal();

    ModeToolbar::Mode mode() const;
    void choose(ModeToolbar::Mode mode);
    // Ends the mode and hands the photo over.
    void deliver();
    // Whether there is one, and it isn't what is seen.
    bool hasFirstPhoto() const;
    void goBackToFirstPhoto();
    // Closes the editor. Who has changed something is asked first.
    void leave();
    bool programMayEnd() override;

    void viewDidAppear(bool animated) override;
    void viewWillLayoutSubviews() override;
    void viewDidLayoutSubviews() override;
    bool keyPressed(const UIKey& key) override;
    void pickerDidFinishPicking(PHPickerViewController& picker, const std::vector<PHPickerResult>& results) override;

protected:
    void viewDidLoad() override;

private:
    void addViews();
    void arrange();
    void arrangeInBars();
    void arrangeBesidePanel();
    void placeCaption();
    void placeTutorial();
    void followGestures();
    void fitPreview();
    void coverPhoto();
    void load(const Ref<UIImage>& image);
    void pickPhoto();
    const Ref<PhotoEditorMode>& modeOf(ModeToolbar::Mode mode);
    void begin(ModeToolbar::Mode mode);
    void change(ModeToolbar::Mode mode);
    void endMode(bool keepsChanges, std::optional<ModeToolbar::Mode> next);
    // Ends the mode after that: nothing else can be done meanwhile.
    void afterLastWork(std::function<void(PhotoEditorViewController&)> go);
    void handOver();
    void sessionChanged();
    bool isTouched() const;
    void showChrome(bool isShown);
    Ref<CIImage> displayImage() const;
    void frameTook(double seconds);

    Ref<UIImage> pendingImage;
    std::optional<StoredEdit> pendingState;
    const LaunchMode launchMode;
    bool didLaunch = false, didOfferPhotos = false;

    const Ref<EditSession> edits;
    const Ref<MetalImageView> photoView;
    const Ref<PhotoZoom> photoZoom;
    const Ref<RulerSlider> rulerView;
    const Ref<AdjustmentTilesView> tilesView;
    const Ref<CaptionLabel> captionView;
    const Ref<UIView> toolsPanel;
    const Ref<UIView> photoGround, modeStage;
    const Ref<ModeToolbar> toolbar;
    const Ref<ButtonPill> history;
    const Ref<UIButton> undoButton, redoButton, cancelButton, doneButton;
    const Ref<UIView> topScrim, bottomScrim;
    Ref<TutorialCardView> tutorial;
    CGSize tutorialRoom;

    std::map<ModeToolbar::Mode, Ref<PhotoEditorMode>> modes;
    Ref<PhotoEditorMode> current;

    // The photo that was brought back.
    Ref<BasePicture> firstBase;
    bool scrubbing = false;
    bool showsOriginal = false;
    bool isWide = false;
    // Of the photo before it is enlarged, in points.
    double wholeWidth = 0;
    Ref<Pin> toolbarLeft;
    bool isDelivering = false;
    // A mode does its last work.
    bool isWaiting = false;
    UnsavedChanges changes;
    DispatchWorkItem endOfOriginal;
    // Of the last pictures of a movement, in seconds.
    double usualFrameTime = 0;
};
