#include "PellamComponents/ToastView.h"
#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/app/WindowLookups.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/imports/PhotoPicker.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/store/Project.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/tool/SubtitlesToolbarController.h"
#include "Vantile/toolbars/VideoEditorToolbarController.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIWindow.h"

#include <QCoreApplication>

#include <algorithm>

using namespace Qt::StringLiterals;

// Captions.

void EditorViewController::subtitlesButtonPressed() {
    UISelectionFeedbackGenerator().selectionChanged();
    if (subtitlesController) return saveSubtitles();
    if (page()->videoAsset) return openSubtitlesEditor();
    // Where nobody speaks, somebody has to come first.
    if (project->numberOfPages > 1 || page()->backgroundPhoto)
        return showFailure({"editor", 2, localized("editor.captions_need_film")});
    finishTool();
    PhotoPicker picker{.filter = PHPickerFilter::videos};
    picker.assetsPicked = weakly(this, [](EditorViewController& self, const std::vector<PickedAsset>& assets) {
        if (assets.empty()) return;
        self.chooseLength(assets.front(), weakly(&self, [](EditorViewController& self, const PickedAsset& film) {
                              self.awaitsSubtitles = self.fillPage(film);
                          }));
    });
    present(make<UIHostingController>(picker), true);
}

void EditorViewController::openSubtitlesEditor() {
    finishTool();
    hideCarousel();
    AnalyticsProvider::reportEvent("Editor", "Edit Subtitles");
    awaitsSubtitles = false;
    const Ref<AVPlayer> film = filmPlayer();
    if (!film) return;
    editorView->clearFocus();
    const auto tool = make<SubtitlesToolbarController>(page());
    subtitlesController = tool;
    tool->delegate = this;
    tool->pullUpDelegate = this;
    updateVideoEditor();
    tool->setPlayer(film);
    subtitlesButton->setTintColor(UIColor::named(u"premium_subtitles"_s));
    strip->setIsReplaced(true);
    addPullUpSheetController(*this, tool, SubtitlesToolbarController::height, true);
    pullUpSheetControllerDidMove(SubtitlesToolbarController::height, true);
    expectEntry(*tool->view());
    updateLayers();
    panel->fillSoon();
    saveHandler = weakly(this, [](EditorViewController& self) { self.closeSubtitles(); });
}

void EditorViewController::makeSubtitlesAgain() {
    openSubtitlesEditor();
    if (subtitlesController) subtitlesController->makeAgain();
}

// The person may want to go on listening.
void EditorViewController::saveSubtitles() {
    subtitlesController->prepareForSave(weakly(this, [](EditorViewController& self) { self.finishTool(); }));
}

Ref<PreviewView> EditorViewController::writtenCaptions() const {
    const Ref<EditorPreviewModel> words = subtitlesController ? page()->subtitlesModel() : nullptr;
    const auto& shown = editorView->previews.get();
    const auto found = std::ranges::find(shown, words, &PreviewRenderView::model);
    return words && found != shown.end() ? *found : nullptr;
}

void EditorViewController::closeEditor() {
    const std::function<void()> close = weakly(this, [](EditorViewController& self) { self.closing.begin(); });
    subtitlesController ? subtitlesController->prepareForSave(close) : close();
}

bool EditorViewController::programMayEnd() {
    if (!subtitlesController || !subtitlesController->isListening()) return closing.programMayEnd();
    // One question at a time.
    if (!as<UIAlertController>(topPresentedViewController()))
        subtitlesController->prepareForSave([] { QCoreApplication::quit(); });
    return false;
}

void EditorViewController::endCaptionStep() {
    if (subtitlesController && subtitlesController->isTyping()) subtitlesController->endStep();
}

void EditorViewController::leaveCaption() {
    if (subtitlesController && !subtitlesController->leaveUnwritten()) endCaptionStep();
}

void EditorViewController::closeSubtitles() {
    const auto tool = std::exchange(subtitlesController, nullptr);
    if (!tool) return;
    if (tool->isListening() && !closing.isUnderWay()) showToast(localized("captions.listening_ended"), {});
    tool->finish();
    // While it goes it may offer the first step once more.
    tool->delegate = nullptr;
    tool->pullUpDelegate = nullptr;
    if (UIWindow* window = view()->window()) window->endEditing(*tool->view());
    removePullUpSheetController(tool, true);
    subtitlesButton->setTintColor(UIColor::white());
    setSharingIsNext(true);
    customReservedSpace = 0;
    strip->setIsReplaced(false);
    setHeaderStyle({});
    updateVideoEditor();
    panel->fillSoon();
    if (closing.isUnderWay()) return;
    if (const Ref<EditorPreviewModel> words = page()->subtitlesModel()) {
        UISelectionFeedbackGenerator().selectionChanged();
        page()->select(words->id);
    } else {
        returnKeysTo(Weak<UIView>(subtitlesButton));
    }
}

void EditorViewController::subtitlesToolbarDidSelectTrim() {
    const auto seen = page()->clipLocation(page()->currentTime);
    openTrimmer(seen ? seen->clip : 0);
    // From there, people come back to the captions.
    awaitsSubtitles = true;
}

void EditorViewController::subtitlesToolbarDidOfferStep(bool offersStep) {
    setSharingIsNext(!offersStep);
    // While a caption is typed, that can be taken back.
    updateHistoryButtons();
    if (hasPanel()) panel->fillSoon();
}
