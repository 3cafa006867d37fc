#pragma once

#include "Vantile/backend/V2Project.h"
#include "Vantile/toolbars/BaseEditToolbarController.h"
#include "platform/foundation/Task.h"

class Project;
class ProjectComponentsView;
class ToastView;
struct ProjectModel;

class ComponentsToolbarControllerDelegate {
public:
    // The first page has a folder with what was chosen.
    virtual void componentsToolbarDidSelect(const Ref<Project>& project) = 0;

protected:
    ~ComponentsToolbarControllerDelegate() = default;
};

// Ready-made texts for the page: those that come with the program, and then those of the catalogue. Each is a small
// project.
class ComponentsToolbarController final : public BaseEditToolbarController {
public:
    // "fonts_pairs" or "fonts_styles".
    explicit ComponentsToolbarController(const QString& tag);
    ~ComponentsToolbarController() override;

    Weak<ComponentsToolbarControllerDelegate> selectionDelegate;

protected:
    void setupControls() override;
    void showControl(ToolbarItems item) override;
    double topViewHeight() const override { return 24; }

private:
    void loadProjects();
    Task<> loadPage();
    void selectProject(const ProjectModel& project);
    void download(const QUrl& address, const QUrl& file);
    Task<> insertTemplate(QUrl file, bool isDownloaded);

    const V2ProjectType type;
    Ref<ProjectComponentsView> itemsView;
    Weak<ToastView> toastView;
    // Of the catalogue, usable or not.
    int received = 0;
    bool isAllDataDisplayed = false, isUpdating = false, isInserting = false;
};
