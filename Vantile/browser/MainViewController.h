#pragma once

#include "Vantile/browser/MainViewDelegate.h"
#include "platform/ui/UIViewController.h"

class BackgroundPackModel;
class Project;
class ProjectsViewController;
struct ItemsSearch;

// The window's root: shows the main screen, and opens from there whatever a person chooses.
class MainViewController final : public UIViewController, public MainViewDelegate {
public:
    MainViewController();

    void newProject(const Ref<ProjectFolder>& folder) override;
    void newARProject() override;
    void newSubtitlesProject() override;
    void openProjects() override;
    void openTemplates() override;
    void openCollages() override;
    void openCleanUp() override;
    void openRemoveBackground(const Ref<UIImage>& image) override;
    void openSettings() override;
    void importFont() override;
    void openItem(const Ref<ItemModel>& item) override;
    void openBackgroundPack(const Ref<BackgroundPackModel>& pack) override;
    // A project that has just come from outside.
    void openProject(const Ref<Project>& project);
    // The one that the open list of projects shows, also below an editor.
    Ref<ProjectFolder> openFolder() const;

    bool keyPressed(const UIKey& key) override;

protected:
    void viewDidLoad() override;

private:
    void openStickerPack(const Ref<ItemModel>& pack);

    const Ref<ItemsSearch> search;
    Weak<ProjectsViewController> shelf;
    Weak<UIViewController> templates;
};
