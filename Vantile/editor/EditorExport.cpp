#include "Vantile/app/countShare.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/export/ExportActivityViewController.h"
#include "Vantile/export/ExportQuality.h"
#include "Vantile/export/exportElement.h"
#include "Vantile/export/exportPage.h"
#include "Vantile/export/exportType.h"
#include "Vantile/store/Project.h"
#include "platform/ui/UIFeedbackGenerator.h"

namespace {

// What was dropped just before belongs to the page, too. Of a long film a part is chosen first.
Task<> untilAllIsThere(Ref<EditorViewController> editor) {
    constexpr double moment = 0.05;
    const auto isAsked = [&] {
        const auto screen = editor->presentedViewController();
        return screen && screen->presentedViewController();
    };
    co_await editor->closing.arrivalsEnd();
    while (isAsked()) {
        co_await Task<>::sleep(moment);
        co_await editor->closing.arrivalsEnd();
    }
    editor->editorView->updatePageThumbnail();
}

Task<ExportResult> exported(Weak<EditorViewController> editor, Ref<Project> project, Ref<EditorModel> page,
                            bool areSeveral, ExportProgress progress) {
    if (const auto open = editor.lock(); open && open->closing.hasArrivals()) {
        progress(0, exportType(*page));
        co_await untilAllIsThere(open);
    }
    const ExportType type = exportType(*page);
    const bool isElement = type == ExportType::gif || type == ExportType::sticker;
    const ExportResult result = co_await (areSeveral  ? exportPages(project, std::move(progress))
                                          : isElement ? exportElement(loneElement(*page))
                                                      : exportPage(page, page->renderSize(), std::move(progress)));
    countShare();
    co_return result;
}

} // namespace

void EditorViewController::exportProject(bool allPages) {
    UISelectionFeedbackGenerator().selectionChanged();
    finishTool();
    // It is seen while the person waits.
    editorView->updatePageThumbnail();
    const auto page = this->page();
    const bool areSeveral = allPages && project->numberOfPages > 1;
    const auto screen =
        make<ExportActivityViewController>(project, [self = Weak<EditorViewController>(this), project = project, page,
                                                     areSeveral](ExportProgress progress) {
            return exported(self, project, page, areSeveral, std::move(progress));
        });
    screen->improveQualityHandler = [project = project, page, areSeveral] {
        if (!areSeveral) return improveQuality(*page);
        for (const auto& each : project->models())
            improveQuality(*each);
    };
    // File managers show it.
    screen->projectWillLeave = [self = Weak<EditorViewController>(this)]() -> Task<> {
        const auto editor = self.lock();
        if (!editor) co_return;
        co_await editor->thumbnail.write();
    };
    screen->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    present(screen, true);
}
