#pragma once

#include "Vantile/store/ProjectOutline.h"
#include "justified-layout/DataSourceItem.h"

class Project;
class ProjectFolder;

// A project or a folder in the grid: one of the two.
class ProjectsDataSourceItem final : public DataSourceItem {
public:
    ProjectsDataSourceItem(const Ref<Project>& project, const ProjectOutline& outline);
    explicit ProjectsDataSourceItem(const Ref<ProjectFolder>& folder);
    ~ProjectsDataSourceItem() override;

    const Ref<Project> project;
    const Ref<ProjectFolder> folder;
    const ProjectOutline outline;

    CGSize size() const override;
};
