/*
 * Makes a project folder and a page of the given shape, and has the caller's function draw on it
 * before the page is finished; saving is left to the caller.
 */
#include "tools/resources/templates/drawnProject.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/store/Project.h"
#include "platform/foundation/FileManager.h"
#include "tools/resources/templates/TemplatePage.h"

Ref<Project> drawnProject(const QString& id, const QString& folder, CanvasType shape, const QDir& photos,
                          const std::function<void(TemplatePage&)>& draw) {
    const auto project = make<Project>(id, Date(), QUrl::fromLocalFile(folder));
    FileManager::createDirectory(project->url());
    project->currentModel->canvasType = shape;
    TemplatePage page(project->currentModel, photos);
    // Returns before finish() runs, so draw may capture locals of the caller by reference.
    draw(page);
    page.finish();
    return project;
}
