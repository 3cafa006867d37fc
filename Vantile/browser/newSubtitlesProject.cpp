/*
 * Makes a project around one picked film or photo and presents its editor full screen.
 * newSubtitlesProject hands the pick to chooseLength, whose callback runs open; there the project
 * is created first and filled second, so a failure in between has to remove it again. Errors from
 * either stage end in the same alert.
 */
#include "Vantile/browser/newSubtitlesProject.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/app/EditorScreen.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/imports/PageMedia.h"
#include "Vantile/imports/unreadableFile.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/store/explanation.h"
#include "Vantile/toolbars/chooseLength.h"
#include "platform/ui/UIViewController.h"

namespace {

void tell(const Error& error) {
    OrvaneAlert("error.title", explanation(error)).cancelAction("common.ok_button").show();
}

void open(UIViewController& screen, const PickedAsset& film) {
    AnalyticsProvider::reportEvent("Subtitles", film.isVideo ? "Show Video Editor" : "Show Photo Editor");
    const auto project = ProjectManager::shared()->createProject(nullptr);
    EditorModel& page = *project->currentModel.get();
    try {
        if (film.isVideo) page.restoreCanvas(usualCanvas(film), page.customCanvasSize);
        if (!setBackgroundMedia(page, film)) throw unreadableFile(film.isVideo);
    } catch (const Error& error) {
        // The manager already has the project by now, so without this a pick that cannot be read
        // would leave an unfinished project behind.
        ProjectManager::shared()->deleteProject(project->url());
        return tell(error);
    }
    const auto editor = makeEditor(project, {.showsSubtitles = film.isVideo});
    if (!editor) return;
    editor->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    screen.present(editor, true);
}

} // namespace

void newSubtitlesProject(const Ref<UIViewController>& screen, const PickedAsset& film) {
    try {
        // The callback keeps its own reference to the screen in case it runs after this function
        // has returned. The catch below would not cover it then, which is why open handles its own
        // errors.
        chooseLength(*screen, film, [screen](const PickedAsset& chosen) { open(*screen, chosen); });
    } catch (const Error& error) {
        tell(error);
    }
}
