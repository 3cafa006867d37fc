#pragma once

#include "platform/foundation/Published.h"
#include "platform/foundation/TolerantList.h"

#include <QString>

#include <map>
#include <vector>

class Project;

// People sort their projects into folders. The tree is kept in the settings: on the disk all projects lie side by side.
class ProjectFolder final : public ObservableObject {
public:
    explicit ProjectFolder(const QString& name = {});
    ~ProjectFolder() override;

    Published<QString> name;
    Published<std::vector<Ref<ProjectFolder>>> folders;
    // The ids, also of those that are not there.
    Published<std::vector<QString>> projectNames;
    // The projects that are there, in the same order.
    Published<std::vector<Ref<Project>>> projects;

    // Throws a ProjectManagerError when there is one of that name. Whoever changes the tree has it saved by the
    // project manager.
    void addFolder(const QString& name);
    void removeProject(const QString& id);
    // This folder or the one below it that lists the project.
    Ref<ProjectFolder> folderContaining(const QString& id);
    // At any depth.
    bool contains(const Ref<ProjectFolder>& folder) const;
    // With those of all folders below.
    std::vector<QString> allProjectNames() const;

    void fields(Coder& c);

protected:
    void didInit() override;

private:
    // As they are stored, by their place.
    std::map<std::size_t, Value> unreadableFolders;
    Tokens subscriptions;
};
