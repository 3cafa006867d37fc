#pragma once

#include "Vantile/backend/V2Project.h"
#include "Vantile/toolbars/CarryingToolbarController.h"
#include "platform/foundation/Task.h"

class Project;
class ProjectComponentsView;
class ToastView;
struct ProjectModel;

class ComponentsToolbarControllerDelegate {
public:
    // The first page has a folder with what was chosen.
    virtual void componentsToolbarDidSelect(const Ref<Project>& project) = 0;
    // One is carried about, to be dropped on the page. The frame is that in the window, the angle is in degrees.
    // Whether it is over the page:
    virtual bool componentsToolbarDidMove(const CGRect& frame) = 0;
    virtual void componentsToolbarDidDrop(const Ref<Project>& project, const CGRect& frame, double angle) = 0;

protected:
    ~ComponentsToolbarControllerDelegate() = default;
};

// Ready-made texts for the page: those that come with the program, and then those of the catalogue. Each is a small
// project.
class ComponentsToolbarController final : public CarryingToolbarController {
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
    struct Place {
        CGRect frame;
        double angle;
    };
    bool showCarried(const CGRect& frame) override;
    void drop(const Ref<Object>& thing, const CGRect& frame, double angle) override;

    void loadProjects();
    Task<> loadPage();
    void selectProject(const ProjectModel& project, const std::optional<Place>& place = {});
    void download(const QUrl& address, const QUrl& file);
    Task<> insertTemplate(QUrl file, bool isDownloaded);

    const V2ProjectType type;
    Ref<ProjectComponentsView> itemsView;
    Weak<ToastView> toastView;
    // Where the one that is on its way was dropped.
    std::optional<Place> dropped;
    // Of the catalogue, usable or not.
    int received = 0;
    bool isAllDataDisplayed = false, isUpdating = false, isInserting = false;
};
