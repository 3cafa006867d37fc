#pragma once

#include <array>
#include <optional>

class Coder;
class Project;
struct ProjectOutline;

// In which order a person sees the projects of a folder.
struct ProjectsSortOrder {
    enum Key { addedDate, modifiedDate, favorites, aspect };

    Key key = modifiedDate;
    // Only for dates. Without it the newest comes first, too.
    std::optional<bool> oldestFirst = false;

    // What it becomes when its entry in the menu, or that of another key, is chosen: the same date turns round.
    ProjectsSortOrder afterChoosing(Key chosen) const;
    // What the arrow beside a date shows. Nothing for other keys.
    std::optional<bool> direction(Key of) const;

    bool isBefore(const Project& first, const ProjectOutline& firstOutline, const Project& second,
                  const ProjectOutline& secondOutline) const;

    // {"modifiedDate":{"_0":false}}
    void fields(Coder& c);
    bool operator==(const ProjectsSortOrder&) const = default;
};

constexpr auto rawTexts(ProjectsSortOrder::Key) {
    return std::array{"addedDate", "modifiedDate", "favorites", "aspect"};
}

ProjectsSortOrder loadProjectsSortOrder();
void saveProjectsSortOrder(const ProjectsSortOrder& order);
