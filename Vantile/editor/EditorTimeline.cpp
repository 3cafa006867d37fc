#include "Vantile/canvas/EditorView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/rendering/PreviewVideoView.h"
#include "Vantile/store/Project.h"
#include "Vantile/toolbars/VideoEditorToolbarController.h"
#include "Vantile/video/VideoEditorView.h"
#include "platform/media/AVPlayer.h"
#include "platform/media/AVPlayerLayer.h"

void EditorViewController::updateVideoEditor() {
    const auto background = as<PreviewVideoView>(editorView->backgroundAssetView.get());
    const Ref<AVPlayer> film =
        background && page()->videoAsset.get() && !carouselController ? background->playerLayer->player() : nullptr;
    if (!film) {
        if (videoEditorController) dismissVideoEditor();
    } else if (!videoEditorController) {
        showVideoEditor(film);
    } else if (film != videoEditorController->videoEditorView->shownPlayer()) {
        videoEditorController->videoEditorView->bindModel(page(), film, Weak<ComponentsViewDataSource>(editorView));
    }
}

void EditorViewController::showVideoEditor(const Ref<AVPlayer>& film) {
    const auto timeline = make<VideoEditorToolbarController>();
    videoEditorController = timeline;
    timeline->pullUpDelegate = this;
    timeline->videoEditorView->bindModel(page(), film, Weak<ComponentsViewDataSource>(editorView));
    timeline->videoEditorView->addClipHandler =
        weakly(this, [](EditorViewController& self) { self.presentAddClipPicker(); });
    timeline->transitionPickerChanged =
        weakly(this, [](EditorViewController& self, bool isOpen) { self.setSharingIsNext(!isOpen); });
    addPullUpSheetController(*this, timeline, VideoEditorToolbarController::initialHeight, true);
    pullUpSheetControllerDidMove(VideoEditorToolbarController::initialHeight, true);
}

void EditorViewController::dismissVideoEditor() {
    const auto timeline = std::exchange(videoEditorController, nullptr);
    timeline->pullUpDelegate = nullptr;
    removePullUpSheetController(timeline, true);
    pullUpSheetControllerDidMove(0, true);
}

void EditorViewController::finishTool() {
    if (videoEditorController) videoEditorController->videoEditorView->pause();
    BaseEditorViewController::finishTool();
}
