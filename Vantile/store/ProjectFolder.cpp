#include "Vantile/store/ProjectFolder.h"

#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/store/ProjectManagerError.h"

ProjectFolder::ProjectFolder(const QString& name)
    : name(name) {}

ProjectFolder::~ProjectFolder() = default;

void ProjectFolder::didInit() {
    const auto find = [](const std::vector<QString>& names, const ProjectManager::Projects& all) {
        std::vector<Ref<Project>> found;
        for (const QString& id : names) {
            if (const auto project = all.find(id); project != all.end()) found.push_back(project->second);
        }
        return found;
    };
    const auto& all = ProjectManager::shared()->allProjects;
    subscriptions.add(projectNames.sink(weakly(this, [find](ProjectFolder& self, const std::vector<QString>& names) {
        self.projects = find(names, ProjectManager::shared()->allProjects);
    })));
    subscriptions.add(all.sink(weakly(this, [find](ProjectFolder& self, const ProjectManager::Projects& projects) {
        self.projects = find(self.projectNames, projects);
    })));
}

void ProjectFolder::addFolder(const QString& name) {
    const QString trimmed = name.trimmed();
    const auto isTaken = [&](const auto& folder) { return folder->name == trimmed; };
    if (std::ranges::any_of(folders.get(), isTaken)) throw ProjectManagerError(ProjectManagerError::cantCreateFolder);
    folders.modify([&](auto& all) { all.push_back(make<ProjectFolder>(trimmed)); });
}

void ProjectFolder::removeProject(const QString& id) {
    auto names = projectNames.get();
    const auto found = std::ranges::find(names, id);
    if (found == names.end()) return;
    names.erase(found);
    projectNames = std::move(names);
}

Ref<ProjectFolder> ProjectFolder::folderContaining(const QString& id) {
    if (std::ranges::find(projectNames.get(), id) != projectNames->end()) return Ref<ProjectFolder>(this);
    for (const auto& folder : folders.get()) {
        if (const auto found = folder->folderContaining(id)) return found;
    }
    return nullptr;
}

bool ProjectFolder::contains(const Ref<ProjectFolder>& folder) const {
    return std::ranges::any_of(folders.get(),
                               [&](const auto& each) { return each == folder || each->contains(folder); });
}

std::vector<QString> ProjectFolder::allProjectNames() const {
    auto names = projectNames.get();
    for (const auto& folder : folders.get())
        std::ranges::copy(folder->allProjectNames(), std::back_inserter(names));
    return names;
}

void ProjectFolder::fields(Coder& c) {
    c.required("name", name);
    TolerantList<Ref<ProjectFolder>> all{folders, unreadableFolders};
    c.required("folders", all);
    if (c.isReading()) {
        folders = all.entries;
        unreadableFolders = all.unreadable;
    }
    c.required("projectNames", projectNames);
}
