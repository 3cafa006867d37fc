#pragma once

#include "Vantile/store/ProjectOutline.h"
#include "platform/foundation/Date.h"
#include "platform/foundation/Task.h"

#include <map>

// What lists show of many projects. Each file is read once for each of its versions, in the background.
class ProjectOutlines final : public Object {
public:
    Task<> read(std::vector<Ref<Project>> projects);
    // The usual shape for a project that has not been read.
    ProjectOutline of(Project& project) const;

private:
    struct Known {
        Date modificationDate;
        ProjectOutline outline;
    };
    std::map<QString, Known> known;
};
