#include "Vantile/canvas/EditorView.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/store/Project.h"
#include "Vantile/toolbars/CarouselToolbarController.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIFeedbackGenerator.h"

void EditorViewController::pageDidChange() {
    if (!page() || isClosing) return;
    finishTool();
    editorView->clearFocus();
    editorView->reloadModel();
    editorView->updateCanvasLayout();
    followHistory();
    tellOfUnreadablePages();
}

void EditorViewController::warmCarouselPages() {
    constexpr double pause = 0.3;
    if (std::exchange(carouselPagesWarmed, true)) return;
    double delay = 0;
    for (int page = 0; page < project->numberOfPages; ++page) {
        if (page == project->currentPage) continue;
        DispatchQueue::main().asyncAfter(delay += pause, weakly(this, [page](EditorViewController& self) {
                                             if (self.isClosing) return;
                                             self.project->model(page);
                                             self.tellOfUnreadablePages();
                                         }));
    }
}

void EditorViewController::toggleCarousel() {
    UISelectionFeedbackGenerator().selectionChanged();
    if (carouselController) return hideCarousel();
    const auto strip = make<CarouselToolbarController>();
    carouselController = strip;
    updateVideoEditor();
    strip->setProject(project);
    strip->pullUpDelegate = this;
    strip->snapshotProvider = [weak = Weak<EditorView>(editorView)]() -> Ref<UIImage> {
        const auto canvas = weak.lock();
        return canvas ? canvas->makeCanvasSnapshot() : nullptr;
    };
    strip->renderPageHandler = weakly(this, [](EditorViewController& self) {
        self.hideCarousel();
        self.exportProject(false);
    });
    strip->closeHandler = weakly(this, [](EditorViewController& self) { self.hideCarousel(); });
    carouselButton->setTintColor(UIColor::named(QStringLiteral("premium_subtitles")));
    editorView->updatePageThumbnail();
    addPullUpSheetController(*this, strip, strip->preferredSize().height, true);
    pullUpSheetControllerDidMove(strip->preferredSize().height, true);
    updateLayers();
    tellOfUnreadablePages();
}

// A moment after a change, when the person has come to rest.
void EditorViewController::updatePageInCarousel() {
    if (!carouselController) return;
    constexpr double rest = 0.5;
    pendingThumbnail.cancel();
    pendingThumbnail = DispatchQueue::main().asyncAfter(
        rest, weakly(this, [](EditorViewController& self) { self.editorView->updatePageThumbnail(); }));
}

void EditorViewController::hideCarousel() {
    const auto strip = std::exchange(carouselController, nullptr);
    if (!strip) return;
    strip->pullUpDelegate = nullptr;
    removePullUpSheetController(strip, true);
    carouselButton->setTintColor(UIColor::white());
    customReservedSpace = 0;
    setHeaderStyle({});
    updateVideoEditor();
}
