#pragma once

#include "platform/foundation/Published.h"
#include "platform/foundation/Task.h"

#include <QUrl>

#include <map>

class Project;
class ProjectFolder;

// Owns the person's projects and the tree of folders that lists them.
class ProjectManager final : public ObservableObject {
public:
    using Projects = std::map<QString, Ref<Project>>;

    // Two projects that no folder lists.
    static constexpr auto tempProjectID = "tempProject";
    static constexpr auto arProjectID = "arProject";

    static const Ref<ProjectManager>& shared();
    // For tests: reads everything anew, from where the folders and settings now are.
    static void replaceShared(Ref<ProjectManager> manager);
    static QUrl projectsDirectory();

    ProjectManager();
    ~ProjectManager() override;

    // By id. Those on the disk come a little after the manager.
    Published<Projects> allProjects;
    // Whether the projects on the disk are among them.
    Published<bool> isLoaded = false;
    Published<Ref<Project>> tempProject;
    Ref<Project> arProject;

    // The new project's folder is there, its file comes with the first save. Without `folder` the root lists it.
    Ref<Project> createProject(const Ref<ProjectFolder>& folder = nullptr);
    // For what is begun from a font or backdrop. The former one is listed by the root from then on.
    Ref<Project> createTempProject();
    Ref<Project> createARProject();
    // The copy is listed beside it.
    Task<> duplicateProject(Ref<Project> project);
    // Unpacks a project file. After an error nothing is left of it. Without `folder` the root lists the project.
    Task<Ref<Project>> importProject(QUrl file, Ref<ProjectFolder> folder = nullptr);
    // Installs the fonts that an unpacked project has brought along, and opens it. Throws when its pages cannot be
    // read.
    Ref<Project> openUnpackedProject(const QUrl& folder);
    // Why the project is still there, if it is.
    std::optional<Error> deleteProject(const QUrl& folder);

    // The tree
    const Ref<ProjectFolder>& rootFolder();
    void saveRootFolder();
    // The root takes over all projects in it.
    void deleteFolder(const Ref<ProjectFolder>& folder);

protected:
    void didInit() override;

private:
    Task<> loadProjects();
    void finishSaving();
    void keepTempProject();
    Ref<Project> replaceProject(const QString& id);
    void list(const Ref<Project>& project, const Ref<ProjectFolder>& folder);

    Ref<ProjectFolder> root;
};
