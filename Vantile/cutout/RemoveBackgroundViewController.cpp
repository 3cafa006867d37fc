/*
 * Cuts the subject out of a photo: a search proposes a mask, the brush corrects it, and the
 * finished cut-out goes to saveHandler. A mask that is found, brought along or filled by hand
 * enters through apply(), which opens the brush tools and gives it to maskableView. That view
 * holds the current mask, and history keeps the states that restore() puts back into it. Searching
 * and saving are coroutines kept in work, so one cancel() reaches either. Layout has two layers:
 * arrange() sets pins for the narrow or the wide form, then viewDidLayoutSubviews() computes
 * frames from what the pins gave.
 */
#include "Vantile/cutout/RemoveBackgroundViewController.h"

#include "MaskableView/checkerboard.h"
#include "OrvaneKit/askToDiscardChanges.h"
#include "OrvaneKit/presentSystemColorPicker.h"
#include "PellamComponents/ToastView.h"
#include "PellamFoundation/Rects.h"
#include "PhotoEditorKit/ButtonPill.h"
#include "PhotoEditorKit/PanelLayout.h"
#include "PhotoEditorKit/capsuleButton.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "PhotoEditorKit/scrim.h"
#include "RemoveBG/BackgroundRemover.h"
#include "Vantile/cutout/CutoutBrushSettingsViewController.h"
#include "Vantile/cutout/CutoutModeBar.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIActivityIndicatorView.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIDevice.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIPinchGestureRecognizer.h"
#include "platform/ui/UIPopoverPresentationController.h"
#include "platform/ui/UIRotationGestureRecognizer.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UIWindow.h"
#include "platform/ui/WheelTarget.h"
#include "platform/vision/SubjectMask.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// The text buttons stand within the upper 44 in the narrow form, and the pills below them, at 44 +
// 4 = 48.
constexpr UIEdgeInsets safeArea{44, 0, 18, 0};
constexpr double margin = 16, pillMargin = 4, textButtonTop = 4, pillGap = 4, photoGap = 12;
constexpr double barHeight = 62, barBelowSafeArea = 10;
constexpr double floatingHeight = 52, buttonGap = 12;
// A pinch enlarges up to 9 times. Scales up to 1.001 count as whole, since a scale worked out from
// a turned matrix need not be exactly 1.
constexpr double closest = 9, nearlyWhole = 1.001, scrimReach = 24;
constexpr CGSize settingsSize{360, 320};
// Steps, not states: to go back 12 times, history must hold 13 states.
constexpr std::size_t mostSteps = 12;
constexpr double usualSize = 50, usualStrength = 0.5;

const QString colorKey = u"cutoutBrushColor"_s;

// Takes only a stored list of exactly three numbers, as saveBrushColor() writes it; a missing
// value or a list of another length gives systemBlue.
UIColor loadBrushColor() {
    const auto parts = UserDefaults::standard().value<std::vector<double>>(colorKey);
    return parts && parts->size() == 3 ? UIColor((*parts)[0], (*parts)[1], (*parts)[2])
                                       : UIColor::named(u"systemBlue"_s);
}

void saveBrushColor(const UIColor& color) {
    UserDefaults::standard().set(std::vector{color.red(), color.green(), color.blue()}, colorKey);
}

Ref<UIButton> pillButton(ButtonPill& pill, const char* symbol, const char* name) {
    const auto button = pill.add(symbol, photoEditorText(QString::fromLatin1(name)));
    button->setImage(UIImage::system(QString::fromLatin1(symbol), {17, UIImageSymbolWeight::semibold}));
    return button;
}

Ref<UIButton> floatingButton(const char* symbol, const QString& title, UIButtonConfiguration look) {
    // Half the height as radius makes round ends, and the minimum size turns a button without a
    // title into a circle of 52.
    look.cornerRadius = floatingHeight / 2;
    look.minimumSize = {floatingHeight, floatingHeight};
    const auto button = make<UIButton>(look, title);
    button->setImage(UIImage::system(QString::fromLatin1(symbol), {15}));
    return button;
}

// What the photo lies on.
class Table final : public UIView, public WheelMovable {
public:
    explicit Table(std::function<void(CGPoint way)> onWheel)
        : onWheel(std::move(onWheel)) {}

    // Called without a check, so the constructor must be given a function that is set.
    void moveByWheel(CGPoint way) override { onWheel(way); }

private:
    const std::function<void(CGPoint way)> onWheel;
};

// What waits for its result on the pool.
std::function<Task<Ref<UIImage>>(Ref<UIImage>)> inBackground(void (*find)(const Ref<UIImage>&,
                                                                          const BackgroundRemover::Completion&)) {
    // find has to call its completion before it returns, because found is a local variable that
    // the completion writes by reference. The image is captured by value, so it stays alive until
    // the pool has done its work.
    return [find](Ref<UIImage> image) {
        return onPool([find, image] {
            Ref<UIImage> found;
            find(image, [&](const Ref<UIImage>& mask, const Ref<MLMultiArray>&) { found = mask; });
            return found;
        });
    };
}

struct Answer {
    Ref<UIImage> mask;
    // There is nothing, while after a failure another way may find something.
    bool isNothing = false;
};

// Turns the exceptions of a search into values, so that attempt() can go through its ways in a
// plain loop. There are three outcomes: a mask; no mask with isNothing set, after objectNotFound,
// which ends the search; and no mask without it, after another error, which lets the next way try.
Task<Answer> answerOf(Task<Ref<UIImage>> search) {
    using enum BackgroundRemover::RemoverError::Kind;
    try {
        co_return Answer{co_await std::move(search)};
    } catch (const BackgroundRemover::RemoverError& error) {
        co_return Answer{nullptr, error.code() == objectNotFound};
    } catch (const std::exception&) {
        co_return Answer();
    }
}

void showFailure(const QString& title, const QString& message) {
    const auto toast = make<ToastView>();
    toast->setTitle(title);
    toast->setMessage(message);
    toast->setImage(UIImage::system(u"exclamationmark.triangle.fill"_s));
    toast->setDismisTimer();
    toast->showNotification();
}

// Screens for older systems look for the subject in another way.
bool liftsSubjects() {
    // Looks only at what stands before the first dot: "17.4" gives 17 and true, "16.7" gives 16
    // and false. Text that is no number gives 0, so it counts as an older system.
    return UIDevice::current().systemVersion().section(u'.', 0, 0).toInt() >= 17;
}

} // namespace

// The four pill buttons are made from undoRedoPill and brushPill, so the class must declare the
// two pills before these buttons: members are initialised in the order of their declaration,
// whatever the order here. The wheel handler holds this object weakly, since the table it belongs
// to is a member.
RemoveBackgroundViewController::RemoveBackgroundViewController(const Ref<UIImage>& image,
                                                               const Ref<CGImage>& formerMask)
    : image(image)
    , formerMask(formerMask)
    , placeholderView(
          make<Table>(weakly(this, [](RemoveBackgroundViewController& self, CGPoint way) { self.wheeled(way); })))
    , canvasView(make<UIView>())
    , floor(make<UIView>())
    , maskableView(make<MaskableView>())
    , hintLabel(make<UILabel>())
    , removeBackgroundButton(
          floatingButton("wand.and.stars", localized("mainview.remove_background"), UIButtonConfiguration::nextStep()))
    , moreRemoveButton(floatingButton("ellipsis", {}, UIButtonConfiguration::quiet()))
    , cancelButton(capsuleButton(localized("common.cancel_button"), UIFont::Weight::regular))
    , exportButton(capsuleButton(localized("common.done_button"), UIFont::Weight::semibold))
    , activityIndication(make<UIActivityIndicatorView>())
    , cutoutModeBar(make<CutoutModeBar>())
    , undoRedoPill(make<ButtonPill>(pillMargin))
    , brushPill(make<ButtonPill>(pillMargin))
    , topScrim(scrim(0.6, 0))
    , bottomScrim(scrim(0, 0.7))
    , toolsPanel(make<UIView>())
    , undoButton(pillButton(*undoRedoPill, "arrow.uturn.backward", "Undo"))
    , redoButton(pillButton(*undoRedoPill, "arrow.uturn.forward", "Redo"))
    , invertButton(pillButton(*brushPill, "circle.righthalf.filled", "Invert"))
    , brushSettingsButton(pillButton(*brushPill, "slider.horizontal.3", "Brush")) {
    setAdditionalSafeAreaInsets(safeArea);
}

RemoveBackgroundViewController::~RemoveBackgroundViewController() {
    // A search holds this object only weakly and may still be running now, so it is told to stop.
    // A save holds it strongly, so this destructor does not run in the midst of one.
    work.cancel();
}

// Views

void RemoveBackgroundViewController::viewDidLoad() {
    view()->setAccessibilityLabel(localized("smallToolbarRemoveBG"));
    view()->setBackgroundColor(UIColor::named(u"systemBackground"_s));
    maskableView->setShowBlurImage(false);
    maskableView->setHighResOriginalImage(image);
    maskableView->setBrushSize(usualSize);
    maskableView->setBrushStrength(usualStrength);
    maskableView->setBrushColor(loadBrushColor());
    maskableView->willBeginStroke = [this] {
        // The state before the first stroke is recorded only when that stroke begins, so that undo
        // can lead back to it. Later strokes find it in the history and add just their result.
        if (history.empty()) recordHistoryState();
    };
    maskableView->didCommitStroke = [this] { recordHistoryState(); };
    addViews();
    connectButtons();
    followGestures();
    updateHistoryButtons();
    // Without a mask from before, the start buttons stay and wait for a choice. With one, the
    // brush tools open at once, and untouched notes that mask as the state in which leaving needs
    // no question.
    if (!formerMask) return;
    untouched = formerMask;
    apply(formerMask);
}

void RemoveBackgroundViewController::addViews() {
    placeholderView->pinToEdges();
    placeholderView->setClipsToBounds(true);
    // Strokes and gestures have nothing to work on until there is a mask; enterRefineMode() turns
    // this on.
    placeholderView->setUserInteractionEnabled(false);
    placeholderView->addSubview(canvasView);
    // The floor cuts the squares off at its edges. It lies below maskableView in the same
    // canvasView, so a single transform moves, turns and enlarges photo and squares together.
    floor->setClipsToBounds(true);
    floor->setHidden(true);
    const auto squares = make<UIView>();
    squares->setBackgroundColor(checkerboard());
    floor->addSubview(squares);
    canvasView->addSubview(floor);
    canvasView->addSubview(maskableView);

    hintLabel->setText(localized("hintLabel.clear_photo_background"));
    hintLabel->setFont(UIFont::system(15));
    hintLabel->setTextColor(UIColor::named(u"secondaryLabel"_s));
    hintLabel->setTextAlignment(NSTextAlignment::center);
    hintLabel->setNumberOfLines(0);
    moreRemoveButton->setAccessibilityLabel(localized("editor.rifine_choose_segmentation"));
    setColors(*exportButton, UIColor::named(u"premium_subtitles"_s), UIColor::black());

    toolsPanel->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    toolsPanel->layer()->setCornerRadius(20);
    // Made after viewDidLoad() has given maskableView its size, strength and color, because the
    // settings start from these, and before arrange(), which pins their view.
    panelSettings = makeBrushSettings();
    addChild(panelSettings);
    toolsPanel->addSubview(panelSettings->view());
    panelSettings->didMoveToParent(this);
    // Later views lie over earlier ones. In the wide form the hint, the start buttons and the mode
    // bar stand on toolsPanel without being its children, so they must come after it; the photo
    // comes first, below the scrims and the rest.
    for (const Ref<UIView>& each : std::initializer_list<Ref<UIView>>{
             placeholderView, topScrim, bottomScrim, toolsPanel, hintLabel, removeBackgroundButton, moreRemoveButton,
             activityIndication, cutoutModeBar, undoRedoPill, brushPill, cancelButton, exportButton})
        view()->addSubview(each);
    for (const Ref<UIView>& each : std::initializer_list<Ref<UIView>>{cutoutModeBar, undoRedoPill, brushPill,
                                                                      exportButton, panelSettings->view()})
        each->setHidden(true);
    arrange();
}

// The window may become wide or narrow at any time; only places change.
void RemoveBackgroundViewController::arrange() {
    isWide = UIScreen::main().isWide();
    // The two forms pin different sides, so the old pins have to go first. hintLabel, for one, has
    // left and right in the narrow form but left and width in the wide one; a pin left over would
    // contradict the new ones.
    for (const Ref<UIView>& each :
         std::initializer_list<Ref<UIView>>{cancelButton, exportButton, undoRedoPill, brushPill, cutoutModeBar,
                                            topScrim, bottomScrim, hintLabel, toolsPanel, panelSettings->view()})
        each->removePins();
    for (const Ref<UIView>& shade : {topScrim, bottomScrim}) {
        shade->pin(Anchor::left);
        shade->pin(Anchor::right);
    }
    topScrim->pin(Anchor::top);
    topScrim->pin(Anchor::bottom, *undoRedoPill, Anchor::bottom, scrimReach);
    // Its height depends on the form: up to 24 above the mode bar in the narrow one, a strip of 24
    // in the wide one.
    bottomScrim->pin(Anchor::bottom);
    cutoutModeBar->pin(Anchor::height, barHeight);
    toolsPanel->setHidden(!isWide);
    // The panel has what this button opens.
    brushSettingsButton->setHidden(isWide);
    // The pill has just gained or lost a visible button, so its size must be worked out again.
    brushPill->invalidateIntrinsicContentSize();
    moreRemoveButton->setTitle(isWide ? localized("editor.rifine_choose_segmentation") : QString());
    isWide ? arrangeBesidePanel() : arrangeInBars();
}

void RemoveBackgroundViewController::arrangeInBars() {
    cancelButton->pin(Anchor::top, textButtonTop);
    cancelButton->pin(Anchor::left, margin);
    exportButton->pin(Anchor::top, textButtonTop);
    exportButton->pin(Anchor::right, -margin);
    undoRedoPill->pin(Anchor::top, safeArea.top + pillGap);
    undoRedoPill->pin(Anchor::left, margin);
    brushPill->pin(Anchor::top, safeArea.top + pillGap);
    brushPill->pin(Anchor::right, -margin);
    cutoutModeBar->pin(Anchor::left);
    cutoutModeBar->pin(Anchor::right);
    cutoutModeBar->pin(Anchor::bottom, -barBelowSafeArea);
    bottomScrim->pin(Anchor::top, *cutoutModeBar, Anchor::top, -scrimReach);

    hintLabel->pin(Anchor::left, margin);
    hintLabel->pin(Anchor::right, -margin);
    // The hint takes the row of the two pills. They don't meet, because enterRefineMode() hides
    // the one and shows the others.
    hintLabel->pin(Anchor::top, safeArea.top + pillGap);
    hintLabel->pin(Anchor::height, ButtonPill::height);
}

void RemoveBackgroundViewController::arrangeBesidePanel() {
    using namespace panelLayout;
    // Pills and text buttons have different heights and are centered in the header each by its
    // own, so they share one middle line.
    constexpr double pillTop = (headerHeight - ButtonPill::height) / 2, hintHeight = 64;
    for (const Ref<UIButton>& button : {cancelButton, exportButton})
        button->pin(Anchor::top, (headerHeight - textButtonHeight) / 2);
    cancelButton->pin(Anchor::left, headerMargin);
    exportButton->pin(Anchor::right, -headerMargin);
    undoRedoPill->pin(Anchor::top, pillTop);
    undoRedoPill->pin(Anchor::left, *cancelButton, Anchor::right, headerGap);
    brushPill->pin(Anchor::top, pillTop);
    brushPill->pin(Anchor::right, *exportButton, Anchor::left, -headerGap);
    bottomScrim->pin(Anchor::height, scrimReach);

    toolsPanel->pin(Anchor::left, gap);
    toolsPanel->pin(Anchor::top, headerHeight);
    toolsPanel->pin(Anchor::bottom, -gap);
    toolsPanel->pin(Anchor::width, width);
    cutoutModeBar->pin(Anchor::left, gap);
    cutoutModeBar->pin(Anchor::width, width);
    cutoutModeBar->pin(Anchor::top, headerHeight + margin);
    panelSettings->view()->pin(Anchor::left);
    panelSettings->view()->pin(Anchor::right);
    // This pin counts from the top of toolsPanel, while the mode bar is pinned in the whole view.
    // The bar ends at headerHeight + 16 + 62, and the panel starts at headerHeight, so 16 + 62 =
    // 78 puts the settings right below the bar.
    panelSettings->view()->pin(Anchor::top, margin + barHeight);
    panelSettings->view()->pin(Anchor::height, settingsSize.height);

    // Stands where the mode bar comes later; until then that bar is hidden. placeStartButtons()
    // reads this frame to put the buttons below it.
    hintLabel->pin(Anchor::left, gap + margin);
    hintLabel->pin(Anchor::width, width - 2 * margin);
    hintLabel->pin(Anchor::top, headerHeight + margin);
    hintLabel->pin(Anchor::height, hintHeight);
}

void RemoveBackgroundViewController::connectButtons() {
    const auto on = [this](const Ref<UIButton>& button, void (RemoveBackgroundViewController::*action)()) {
        button->addTarget(this, action, UIControlEvents::touchUpInside);
    };
    on(removeBackgroundButton, &RemoveBackgroundViewController::removeBackground);
    on(moreRemoveButton, &RemoveBackgroundViewController::showSegmentationChoices);
    on(cancelButton, &RemoveBackgroundViewController::cancel);
    on(exportButton, &RemoveBackgroundViewController::finish);
    on(invertButton, &RemoveBackgroundViewController::invert);
    on(brushSettingsButton, &RemoveBackgroundViewController::showBrushSettings);
    // No check is needed here, as restore() ignores an index before the first or after the last
    // state.
    undoButton->on(UIControlEvents::touchUpInside, [this] { restore(historyIndex - 1); });
    redoButton->on(UIControlEvents::touchUpInside, [this] { restore(historyIndex + 1); });
    cutoutModeBar->onMode = [this](CutoutModeBar::Mode mode) {
        // What was removed is shown only while restoring, so that one can see what there is to
        // bring back.
        const bool restores = mode == CutoutModeBar::Mode::restore;
        maskableView->drawingAction = restores ? DrawingAction::draw : DrawingAction::erase;
        maskableView->setShowsRemoved(restores);
    };
}

// The room for the photo: between what stands above and below, or beside the panel.
CGRect RemoveBackgroundViewController::stage() const {
    const CGRect room = placeholderView->bounds();
    if (isWide) {
        using namespace panelLayout;
        return photoRoom(room.size, headerHeight + gap, room.height() - 2 * gap,
                         image->size().width / image->size().height, true);
    }
    // The photo keeps clear of the pills above and the mode bar below. In a room 800 high the
    // lower edge is 800 - 10 - 62 - 12 = 716. In a very low window that edge could rise above the
    // upper one; std::max() then makes the height 0 instead of negative.
    const double top = safeArea.top + pillGap + ButtonPill::height + photoGap;
    return CGRect::fromEdges(0, top, room.width(),
                             std::max(top, room.height() - barBelowSafeArea - barHeight - photoGap));
}

// As far as the squares go on around the photo.
CGRect RemoveBackgroundViewController::ground() const {
    // In the wide form this is larger than stage(), reaching from the panel to the right edge.
    // wheeled() also takes it as the room in which an enlarged photo can move.
    if (!isWide) return stage();
    const CGRect room = placeholderView->bounds();
    return CGRect::fromEdges(panelLayout::besidePanel, panelLayout::headerHeight, room.width(),
                             room.height() - panelLayout::gap);
}

// Colours lie over the tools, and all of the photo can be clicked for one.
std::optional<CGRect> RemoveBackgroundViewController::panelFrame() {
    return isWide ? std::optional(toolsPanel->frame()) : std::nullopt;
}

// A mask shows as much as is in sight, which was nothing before.
void RemoveBackgroundViewController::viewDidAppear(bool animated) {
    UIViewController::viewDidAppear(animated);
    maskableView->updatePreviewMask();
}

void RemoveBackgroundViewController::viewWillLayoutSubviews() {
    // Runs before each layout, so it leaves at once unless the form has changed. arrange() brings
    // isWide up to date, which keeps the new pins from starting this over again.
    if (UIScreen::main().isWide() == isWide) return;
    arrange();
    // What was in a bubble stands in the panel now.
    refreshPanel();
    // The bubble points at brushSettingsButton, which arrange() hides in the wide form. Its
    // changes went straight to maskableView, so closing it loses none of them.
    if (const auto open = as<CutoutBrushSettingsViewController>(presentedViewController())) open->dismiss(false);
}

void RemoveBackgroundViewController::viewDidLayoutSubviews() {
    // Both steps read frames that come from the pins, those of placeholderView, toolsPanel and
    // hintLabel, and so belong after the layout and not into arrange().
    layoutCanvas();
    placeStartButtons();
}

void RemoveBackgroundViewController::placeStartButtons() {
    activityIndication->sizeToFit();
    if (isWide) {
        const CGRect room = toolsPanel->frame().insetBy(margin, 0);
        const double top = hintLabel->frame().maxY() + margin;
        removeBackgroundButton->setFrame({room.minX(), top, room.width(), floatingHeight});
        moreRemoveButton->setFrame({room.minX(), top + floatingHeight + buttonGap, room.width(), floatingHeight});
        return activityIndication->setCenter({room.midX(), top + floatingHeight / 2});
    }
    const CGRect room = view()->bounds();
    // The middle line of the mode bar, which takes over this place once there is a mask.
    const double middle = room.height() - barBelowSafeArea - barHeight / 2;
    const double wide = removeBackgroundButton->intrinsicContentSize().width;
    // Centers the two buttons as a pair. With a text button 200 wide in a window of 400, left is
    // 200 - (200 + 12 + 52) / 2 = 68, and the pair ends at 332, which leaves 68 on the right as
    // well.
    const double left = room.midX() - (wide + buttonGap + floatingHeight) / 2;
    removeBackgroundButton->setFrame({left, middle - floatingHeight / 2, wide, floatingHeight});
    moreRemoveButton->setFrame({left + wide + buttonGap, middle - floatingHeight / 2, floatingHeight, floatingHeight});
    activityIndication->setCenter({room.midX(), middle});
}

// What a person has moved and enlarged stays so in a window of another size.
void RemoveBackgroundViewController::layoutCanvas() {
    if (!image) return;
    // place is where the whole photo lies when nobody has moved it. The former value is kept for
    // the branch below, which carries a changed view over from the old place to the new one.
    const CGRect former = std::exchange(place, fittedInto(stage(), image->size().width / image->size().height));
    if (canvasView->transform() == CGAffineTransform()) {
        canvasView->setFrame(place);
    } else if (place != former) {
        // The frame of a turned or enlarged view is only the box around it, so center and bounds
        // are set instead and the transform stays. The distance from the middle grows with the
        // place: 40 to the right in a place 400 wide becomes 60 in one 600 wide.
        canvasView->setCenter(center(place) +
                              (canvasView->center() - center(former)) * (place.width() / former.width()));
        canvasView->setBounds({{}, place.size});
    }
    maskableView->setFrame(canvasView->bounds());
    // The squares go on around the photo.
    const CGRect around = ground().offsetBy(-place.minX(), -place.minY());
    // around is the ground as seen from the canvas: with the ground starting at 0 and the photo at
    // 20, the floor starts at -20. The squares are children of the floor, so they are shifted back
    // by the same amount to keep their position relative to the photo.
    floor->setFrame(around);
    floor->subviews().front()->setFrame(
        checkerboardAround(canvasView->bounds(), around).offsetBy(-around.minX(), -around.minY()));
}

void RemoveBackgroundViewController::report(const char* key) const {
    reportEvent(u"Segmentation"_s, {{key, ""}});
}

// Finding the subject

void RemoveBackgroundViewController::removeBackground() {
    constexpr auto openBrush = &RemoveBackgroundViewController::openBrushInstead;
    const Attempt model{"Segment Object", inBackground(&BackgroundRemover::removeBackgroundWithModel)};
    // Older systems have just the model. Newer ones try three ways, with the model last, and where
    // no mask comes of it the brush opens on the full photo.
    if (!liftsSubjects()) return attempt({model}, openBrush);
    attempt({{"Segment Subject", &BackgroundRemover::liftSubjectMask},
             {"Segment Apple", inBackground(&BackgroundRemover::removeBackground)},
             model},
            openBrush);
}

// Everything stays at first.
void RemoveBackgroundViewController::refineByHand() {
    report("Segment Manual");
    // The mask takes its size in pixels from the upright photo, the same form that finish() cuts,
    // so that the two fit each other.
    const Ref<CGImage> photo = upright(image)->cgImage();
    QImage mask(photo->width(), photo->height(), QImage::Format_Grayscale8);
    mask.fill(255);
    untouched = make<CGImage>(mask);
    // apply() also sets the mask as smart reference, so the reference can be cleared only after
    // it.
    apply(untouched);
    // As long as nobody knows the subject, the smart brush spares nothing.
    maskableView->setSmartReferenceMask(nullptr);
}

void RemoveBackgroundViewController::showSegmentationChoices() {
    const auto sheet = make<UIAlertController>(localized("editor.rifine_choose_segmentation"), QString(),
                                               UIAlertController::Style::actionSheet);
    // add itself is used only while the sheet is being built, but an action runs much later;
    // therefore choice is copied into it and this object is held weakly.
    const auto add = [&](const char* title, auto choice) {
        sheet->addAction(make<UIAlertAction>(localized(QString::fromLatin1(title)), UIAlertAction::Style::default_,
                                             weakly(this, [choice](auto& self, UIAlertAction&) { choice(self); })));
    };
    add("editor.refine_body", [](RemoveBackgroundViewController& self) {
        self.attempt({{"Segment Body", inBackground(&BackgroundRemover::segmentPerson)}},
                     &RemoveBackgroundViewController::offerOtherWays);
    });
    // Where subjects can be lifted, the model is no choice of its own; removeBackground() still
    // reaches it as its last way.
    if (!liftsSubjects())
        add("editor.refine_object", [](RemoveBackgroundViewController& self) {
            self.attempt({{"Segment Object", inBackground(&BackgroundRemover::removeBackgroundWithModel)}},
                         &RemoveBackgroundViewController::offerOtherWays);
        });
    add("editor.refine_manual", [](RemoveBackgroundViewController& self) { self.refineByHand(); });
    sheet->addAction(make<UIAlertAction>(localized("common.cancel_button"), UIAlertAction::Style::cancel));
    present(sheet, true);
}

// attempt() has already brought the start buttons back, so another way can be chosen right after
// the message.
void RemoveBackgroundViewController::offerOtherWays() {
    showFailure(localized("removebg.failed_title"), localized("removebg.failed_subtitle"));
}

void RemoveBackgroundViewController::openBrushInstead() {
    refineByHand();
    showFailure(localized("removebg.unclear_title"), localized("removebg.unclear_subtitle"));
}

// One way after the other, until one finds something.
void RemoveBackgroundViewController::attempt(std::vector<Attempt> ways, Otherwise otherwise) {
    setWorking(true);
    // The coroutine owns copies of what it needs and holds the screen only weakly, so that the
    // screen can go away during a long search. Each lock ends before the next wait; a strong
    // reference kept across co_await would undo this.
    work = Task<>::start([weak = Weak<RemoveBackgroundViewController>(this), image = image, before = photoBefore, ways,
                          otherwise]() -> Task<> {
        const Ref<UIImage> plain = before ? (co_await answerOf(before())).mask : nullptr;
        // The picture from photoBefore is searched only if it has the size of the image, since the
        // mask found in it is laid over the image. If it is missing, fails or differs in size, the
        // image itself is searched.
        const Ref<UIImage> searched = plain && plain->size() == image->size() ? plain : image;
        for (const Attempt& way : ways) {
            if (const auto self = weak.lock()) self->report(way.key);
            const auto [mask, isNothing] = co_await answerOf(way.find(searched));
            const auto self = weak.lock();
            // The wait may have been long: the screen can be gone or cancel() called, and then a
            // late mask must not open the brush tools.
            if (!self || Task<>::isCancelled()) co_return;
            // The others would look for it in a smaller picture, and take a piece of something for it.
            if (isNothing) break;
            if (!mask) continue;
            // Must come before apply(): it shows the start buttons again, and enterRefineMode()
            // then hides them. The other way round they would stay in sight among the brush tools.
            self->setWorking(false);
            self->apply(mask->cgImage());
            self->maskableView->playDustEffect();
            co_return;
        }
        // Reached when the ways are used up or one of them reported that there is nothing. The
        // caller decides through otherwise what happens then: a message alone, or the brush with a
        // full mask.
        const auto self = weak.lock();
        if (!self) co_return;
        self->setWorking(false);
        (self.get()->*otherwise)();
    });
}

void RemoveBackgroundViewController::setWorking(bool isWorking) {
    removeBackgroundButton->setHidden(isWorking);
    moreRemoveButton->setHidden(isWorking);
    isWorking ? activityIndication->startAnimating() : activityIndication->stopAnimating();
}

// The mask becomes both the current one and the reference for the smart brush. It isn't recorded
// here; the first stroke or inversion does that.
void RemoveBackgroundViewController::apply(const Ref<CGImage>& mask) {
    enterRefineMode();
    maskableView->setMask(mask);
    maskableView->setSmartReferenceMask(mask);
}

void RemoveBackgroundViewController::enterRefineMode() {
    report("Refine");
    maskableView->maskingAvailable = true;
    // A second mask only replaces the first; showing the tools again would make them flash, so the
    // rest runs once.
    if (std::exchange(inRefine, true)) return;
    placeholderView->setUserInteractionEnabled(true);
    for (const Ref<UIView>& each :
         std::initializer_list<Ref<UIView>>{hintLabel, removeBackgroundButton, moreRemoveButton})
        each->setHidden(true);
    const std::initializer_list<Ref<UIView>> chrome{cutoutModeBar, undoRedoPill, brushPill,
                                                    exportButton,  floor,        panelSettings->view()};
    for (const Ref<UIView>& each : chrome) {
        each->setHidden(false);
        // Being hidden is not something that can fade. So the views are first made visible at
        // alpha 0, outside the animation, and the block below then leads them to 1.
        each->setAlpha(0);
    }
    UIView::animate(0.25, [&] {
        for (const Ref<UIView>& each : chrome)
            each->setAlpha(1);
    });
}

// History

void RemoveBackgroundViewController::recordHistoryState() {
    if (!maskableView->currentMask()) return;
    // Drops the states that were undone, as a new edit makes them unreachable. With five states
    // and historyIndex 2, three stay and the new one becomes the fourth. While history is empty,
    // historyIndex has to be -1, so that this gives a size of 0.
    history.resize(std::size_t(historyIndex + 1));
    history.push_back({maskableView->currentMask(), maskableView->brushColor(), maskableView->brushKind});
    // A fourteenth state pushes out the oldest, and the index below becomes 12. From then on, undo
    // no longer leads to the very beginning.
    if (history.size() > mostSteps + 1) history.erase(history.begin());
    historyIndex = int(history.size()) - 1;
    updateHistoryButtons();
}

void RemoveBackgroundViewController::restore(int index) {
    if (index < 0 || index >= int(history.size())) return;
    historyIndex = index;
    // This refers into history itself, so nothing called below may record a state: that could move
    // or remove the element being read. Brush size and strength are not part of a state and stay
    // as they are.
    const CutoutState& state = history[std::size_t(index)];
    maskableView->setMask(state.mask);
    maskableView->setBrushColor(state.color);
    maskableView->brushKind = state.kind;
    refreshPanel();
    updateHistoryButtons();
}

void RemoveBackgroundViewController::updateHistoryButtons() {
    // Undo needs a state before the current one, redo one after it. With three states and
    // historyIndex 2, undo is on and redo is off, as 3 < 3 is false.
    undoButton->setEnabled(historyIndex > 0);
    redoButton->setEnabled(historyIndex + 1 < int(history.size()));
}

void RemoveBackgroundViewController::invert() {
    // An inversion doesn't pass through willBeginStroke, so it has to record the state before
    // itself, or there would be nothing to go back to.
    if (history.empty()) recordHistoryState();
    maskableView->invertMask();
    recordHistoryState();
}

// Brush

Ref<CutoutBrushSettingsViewController> RemoveBackgroundViewController::makeBrushSettings() {
    const auto settings = make<CutoutBrushSettingsViewController>(
        maskableView->brushKind, maskableView->brushColor(), maskableView->brushSize(), maskableView->brushStrength());
    // The lambdas below copy this Ref, so they keep maskableView alive themselves and do not
    // depend on this controller.
    const Ref<MaskableView>& view = maskableView;
    settings->onBrushKind = [view](MaskableView::BrushKind kind) { view->brushKind = kind; };
    // The brush area appears as soon as the size changes and goes when the slider is let go,
    // through onSizeChosen.
    settings->onSize = [view](double size) {
        view->setBrushSize(size);
        view->setShowBrushArea(true);
    };
    settings->onSizeChosen = [view] { view->setShowBrushArea(false); };
    settings->onFlow = [view](double flow) { view->setBrushStrength(flow); };
    // Weak, because the panel's settings belong to this controller and a strong reference would
    // close a circle. A controller presents one other at a time, so an open bubble is dismissed
    // first and the picker follows once it is gone. From the panel, where nothing is presented, it
    // opens at once.
    settings->onRequestColorPicker = weakly(this, [](RemoveBackgroundViewController& self) {
        const auto pick = [](RemoveBackgroundViewController& self) { self.chooseBrushColor(); };
        if (!self.presentedViewController()) return pick(self);
        self.dismiss(true, weakly(&self, pick));
    });
    return settings;
}

void RemoveBackgroundViewController::refreshPanel() {
    panelSettings->show(maskableView->brushKind, maskableView->brushColor(), maskableView->brushSize(),
                        maskableView->brushStrength());
}

void RemoveBackgroundViewController::showBrushSettings() {
    // Made anew for each opening, so that its strip and sliders start from the present values of
    // maskableView.
    const auto settings = makeBrushSettings();
    settings->setModalPresentationStyle(UIModalPresentationStyle::popover);
    settings->setPreferredContentSize(settingsSize);
    const auto popover = settings->popoverPresentationController();
    popover->setSource(brushSettingsButton, brushSettingsButton->bounds());
    popover->setPermittedArrowDirections(UIPopoverArrowDirection::up);
    present(settings, true);
}

// Any color, or one that is seen in the photo.
void RemoveBackgroundViewController::chooseBrushColor() {
    presentSystemColorPicker(maskableView->brushColor(), this);
    // If something other than the picker is presented, there is no one to receive a color from the
    // photo, and colorTaken stays as it was.
    const auto picker = as<UIColorPickerViewController>(presentedViewController());
    if (!picker) return;
    // Hands a color taken from the photo to the open picker, without keeping a closed one alive.
    // colorPickerViewControllerDidFinish() clears it, so that clicks belong to the brush again.
    maskableView->colorTaken =
        weakly(picker.get(), [](UIColorPickerViewController& open, const UIColor& color) { open.choose(color); });
    const auto toast = make<ToastView>();
    toast->setTitle(localized("removebg.color_from_photo"));
    toast->setDismisTimer();
    toast->showNotification();
}

void RemoveBackgroundViewController::colorPickerViewControllerDidFinish(UIColorPickerViewController&) {
    maskableView->colorTaken = nullptr;
}

void RemoveBackgroundViewController::colorPickerViewControllerDidSelectColor(UIColorPickerViewController& picker,
                                                                             const UIColor& color, bool continuously) {
    // Must come before refreshPanel(), which reads the color back from maskableView.
    maskableView->setBrushColor(color);
    saveBrushColor(color);
    refreshPanel();
    // While the color is still being dragged, the picker stays open. A final choice closes it, and
    // in the narrow form the bubble returns, but only after the picker has gone. In the wide form
    // the panel already shows the color.
    if (continuously) return;
    picker.dismiss(true, weakly(this, [](RemoveBackgroundViewController& self) {
                       if (!self.isWide) self.showBrushSettings();
                   }));
}

// Two fingers

void RemoveBackgroundViewController::followGestures() {
    const auto pan = make<UIPanGestureRecognizer>(this, &RemoveBackgroundViewController::moved);
    // Exactly two fingers, since a single one paints.
    pan->minimumNumberOfTouches = pan->maximumNumberOfTouches = 2;
    for (const Ref<UIGestureRecognizer>& each : std::initializer_list<Ref<UIGestureRecognizer>>{
             make<UIPinchGestureRecognizer>(this, &RemoveBackgroundViewController::pinched),
             make<UIRotationGestureRecognizer>(this, &RemoveBackgroundViewController::turned), pan}) {
        each->delegate = this;
        // The gestures belong to the resting view around the canvas and not to the canvas itself,
        // whose coordinates change with each step they cause.
        placeholderView->addGestureRecognizer(each);
    }
    // The squares don't show where the photo ends.
    maskableView->takeStrokesFrom(*placeholderView);
}

void RemoveBackgroundViewController::pinched(UIPinchGestureRecognizer& pinch) {
    if (pinch.state() == UIGestureRecognizer::State::ended) return settleCanvas();
    if (pinch.state() != UIGestureRecognizer::State::changed) return;
    const CGAffineTransform now = canvasView->transform();
    // For a scale s and a turn by any angle, a and c are s times its cosine and sine apart from
    // the sign, so their hypot is s again. At scale 6 a pinch of 2 would lead to 12; the target is
    // cut to 9, and the factor for this step is 9 / 6 = 1.5.
    const double scale = std::hypot(now.a, now.c), target = std::clamp(scale * pinch.scale(), 1.0, closest);
    const double factor = target / scale;
    const CGPoint fingers = pinch.locationIn(placeholderView.get());
    canvasView->setTransform(now.concatenating(CGAffineTransform::scale(factor, factor)));
    // Keeps the point between the fingers where it is. With the fingers at 60, the center at 100
    // and a factor of 2, the center goes to 60 + 40 × 2 = 140.
    canvasView->setCenter(fingers + (canvasView->center() - fingers) * factor);
    // Set back to 1, so that the next event brings only what has changed since; otherwise the
    // whole pinch would be applied again each time.
    pinch.setScale(1);
    canvasMoved(target);
}

void RemoveBackgroundViewController::turned(UIRotationGestureRecognizer& rotation) {
    if (rotation.state() != UIGestureRecognizer::State::changed) return;
    // Turns around the middle of the canvas, not around the fingers. A turn leaves the scale
    // alone, so the known one is passed on below.
    canvasView->setTransform(canvasView->transform().concatenating(CGAffineTransform::rotation(rotation.rotation())));
    rotation.setRotation(0);
    canvasMoved(maskableView->canvasScale());
}

void RemoveBackgroundViewController::moved(UIPanGestureRecognizer& pan) {
    if (pan.state() != UIGestureRecognizer::State::changed) return;
    canvasView->setCenter(canvasView->center() + pan.translationIn(placeholderView.get()));
    // Starts counting from zero again, as the center already contains this step.
    pan.setTranslation({}, placeholderView.get());
    canvasMoved(maskableView->canvasScale());
}

// Leads to each side of an enlarged photo, and not beyond.
void RemoveBackgroundViewController::wheeled(CGPoint way) {
    const double scale = maskableView->canvasScale();
    if (scale <= nearlyWhole) return;
    const CGRect room = ground(), photo = canvasView->frame();
    // The overflow is how far the photo can move before its edge comes into the room: 1000 wide in
    // 400 gives 300. At an offset of 280 a change of -50 would give 330 and is held at 300. If two
    // fingers have already moved it to 350, that is the limit instead, so the wheel doesn't make
    // it jump. A photo narrower than the room has a negative overflow, and std::abs() keeps the
    // limit from falling below 0, which std::clamp() needs.
    const auto moved = [](double offset, double change, double overflow) {
        const double farthest = std::max(std::abs(offset), overflow);
        return std::clamp(offset - change, -farthest, farthest);
    };
    canvasView->setCenter(
        {room.midX() + moved(photo.midX() - room.midX(), way.x, (photo.width() - room.width()) / 2),
         room.midY() + moved(photo.midY() - room.midY(), way.y, (photo.height() - room.height()) / 2)});
    canvasMoved(scale);
}

// Now it may lie behind the buttons.
void RemoveBackgroundViewController::canvasMoved(double scale) {
    maskableView->setCanvasScale(scale);
    // The preview covers what is in sight, and that has just changed.
    maskableView->updatePreviewMask();
    const bool isInPlace = canvasView->transform() == CGAffineTransform();
    for (const Ref<UIView>& shade : {topScrim, bottomScrim})
        shade->setAlpha(isInPlace ? 0 : 1);
}

// A photo that is seen as a whole again, and upright, goes back to its place.
void RemoveBackgroundViewController::settleCanvas() {
    constexpr double nearlyUpright = 0.05;
    const CGAffineTransform now = canvasView->transform();
    // Both must hold: a scale of at most 1.001 and a turn of at most 0.05 radians, a little under
    // 3 degrees. A photo turned by 2 degrees (0.035) goes back, one turned by 4 (0.070) stays as
    // it is.
    if (std::hypot(now.a, now.c) > nearlyWhole || std::abs(std::atan2(now.b, now.a)) > nearlyUpright) return;
    UIView::animate(0.25, [&] {
        // The transform has to be cleared first, because layoutCanvas() puts the canvas on its
        // plain frame only without one. canvasMoved(1) then passes on the new scale and takes the
        // scrims away.
        canvasView->setTransform({});
        layoutCanvas();
        canvasMoved(1);
    });
}

// The end

bool RemoveBackgroundViewController::isTouched() const {
    // untouched is the mask from before or the full one from refineByHand(). A mask found by a
    // search is not noted there, so leaving after a search asks even if no stroke was made.
    return maskableView->currentMask() != untouched;
}

// Who has changed something is asked first.
void RemoveBackgroundViewController::cancel() {
    // Takes the controller as a parameter, because it runs either at once or later, after the
    // question, when only a weak reference has been kept. Cancelling work stops a search as well
    // as a save.
    const auto leave = [](RemoveBackgroundViewController& self) {
        self.report("Cancelled");
        self.work.cancel();
        self.dismiss(true);
    };
    if (!isTouched()) return leave(*this);
    askToDiscardChanges(*this, weakly(this, leave));
}

void RemoveBackgroundViewController::finish() {
    const Ref<CGImage> mask = maskableView->currentMask();
    // The indicator on the button also marks that a save is under way. It prevents a second one
    // here, and keyPressed() and programMayEnd() go by it too.
    if (!mask || exportButton->showsActivityIndicator()) return;
    report("Done");
    exportButton->setShowsActivityIndicator(true);
    placeholderView->setUserInteractionEnabled(false);
    // Held strongly, unlike in attempt(), because the screen must last until saveHandler has
    // answered. The mask was taken before the start, so the result is what was seen when the
    // button was pressed.
    work = Task<>::start([self = Ref(this), mask]() -> Task<> {
        bool isKept = false;
        try {
            const Ref<CGImage> photo = upright(self->image)->cgImage();
            // Cutting takes place on the pool, so the window stays responsive; photo and mask are
            // copied into the call as references that keep them alive.
            const Ref<CGImage> cutout = co_await onPool([=] { return cutOut(photo, mask); });
            if (Task<>::isCancelled()) co_return;
            // Without a handler the result counts as kept and the screen closes. If the handler
            // answers false or throws, isKept remains false, and the tools come back below for
            // another try.
            isKept = !self->saveHandler || co_await self->saveHandler(make<UIImage>(cutout, self->image->scale()));
        } catch (const std::exception& error) {
            showFailure(localized("common.error"), QString::fromUtf8(error.what()));
        }
        // After cancel() the screen is already closing by itself, so it is neither dismissed again
        // nor made usable.
        if (Task<>::isCancelled()) co_return;
        if (isKept) {
            // With the question of who wanted to leave meanwhile.
            if (UIViewController* below = self->presentingViewController()) below->dismiss(true);
            co_return;
        }
        self->exportButton->setShowsActivityIndicator(false);
        self->placeholderView->setUserInteractionEnabled(true);
    });
}

bool RemoveBackgroundViewController::programMayEnd() {
    // With changes, a running save forbids the end without a question, since && stops before
    // mayBeLost() is called; otherwise the person is asked there.
    return !isTouched() || (!exportButton->showsActivityIndicator() && changes.mayBeLost(*this));
}

bool RemoveBackgroundViewController::keyPressed(const UIKey& key) {
    // What is being kept needs no questions any more.
    if (exportButton->showsActivityIndicator()) return true;
    if (key.isShortcut(u'z') || key.isShortcut(u'y')) {
        // A stroke that is still held is the last thing that was done.
        const bool isPainting = maskableView->isPainting();
        // isPainting had to be read before, because this ends a held stroke. If there was one,
        // dropping it is all the shortcut does, and the recorded states stay where they are.
        view()->window()->cancelTouches();
        // Z alone goes back a state; Z with shift, or Y, goes forward. At either end restore()
        // ignores the index, but the key still counts as used.
        if (!isPainting) restore(historyIndex + (key.isShortcut(u'z') && !key.shift ? -1 : 1));
        return true;
    }
    if (key.code == UIKey::Code::escape) {
        cancel();
        return true;
    }
    return UIViewController::keyPressed(key);
}
