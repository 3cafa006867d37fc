#pragma once

#include "platform/foundation/Object.h"

class ProjectFolder;

// Where the ways to projects lead, old and new.
class ProjectsViewDelegate {
public:
    // Without a folder the root lists it.
    virtual void newProject(const Ref<ProjectFolder>& /*folder*/) {}
    virtual void newSubtitlesProject() {}
    virtual void newARProject() {}
    virtual void openProjects() {}
    virtual void openTemplates() {}

protected:
    ~ProjectsViewDelegate() = default;
};
