/*
 * Holds a project or a folder for the grid; each constructor leaves the other reference null, and
 * `size` goes by that.
 */
#include "Vantile/browser/ProjectsDataSourceItem.h"

#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectFolder.h"

ProjectsDataSourceItem::ProjectsDataSourceItem(const Ref<Project>& project, const ProjectOutline& outline)
    : project(project)
    , outline(outline) {}

ProjectsDataSourceItem::ProjectsDataSourceItem(const Ref<ProjectFolder>& folder)
    : folder(folder) {}

ProjectsDataSourceItem::~ProjectsDataSourceItem() = default;

// Folders are square, projects follow their outline: a ratio of 1.5 gives 300 by 200.
CGSize ProjectsDataSourceItem::size() const {
    constexpr double height = 200;
    return {folder ? height : height * outline.aspectRatio, height};
}
