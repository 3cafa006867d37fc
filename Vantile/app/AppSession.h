#pragma once

#include "platform/foundation/Task.h"
#include "platform/ui/UIDocumentPickerViewController.h"

class Project;
class ProjectFolder;

// Fetches what the project uses of the catalogue and can be had, and tells the person how far that is.
Task<> downloadAssets(Ref<Project> project);

// Takes in what a person brings along: project files, fonts, photos and films.
class AppSession final : public Object, public UIDocumentPickerDelegate {
public:
    static const Ref<AppSession>& shared();

    // Opens a project that was handed in alone, and says whether it did.
    std::function<bool(const Ref<Project>&)> openProject;

    // The one that a person has open: what comes from outside is looked for there. Nothing for the root.
    std::function<Ref<ProjectFolder>()> openFolder;

    // Photos and films, which become part of a project.
    std::function<void(const std::vector<QUrl>&)> openMedia;

    // Files that were dropped on the window, pasted or handed in at the start. Each kind goes where it belongs, and the
    // person hears of those that cannot be read.
    void openDocuments(const std::vector<QUrl>& files);

    // Asks for a font file.
    void importFont();

    // Nothing for a file that is no project; why not, the log tells. With `download` the project comes when everything
    // is here that it uses of the catalogue and can be had.
    Task<Ref<Project>> importProject(QUrl file, bool download);
    // Shows how many of them could be read.
    Task<> importProjects(std::vector<QUrl> files, Ref<ProjectFolder> folder);

    void documentPickerDidPickDocuments(UIDocumentPickerViewController&, const std::vector<QUrl>& files) override;

private:
    void addFonts(const std::vector<QUrl>& files);
};
