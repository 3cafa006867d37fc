/*
 * Reads the outlines of many projects on the pool and keeps them by project id, so that lists can
 * ask for them without opening files. `read` fills the store, and `of` only looks into it; a
 * project whose model is loaded is left out of the first and answered directly by the second.
 */
#include "Vantile/browser/ProjectOutlines.h"

#include "Vantile/store/Project.h"

namespace {

constexpr std::size_t projectsAtATime = 32;

// Carries copies of what the reading needs, so that the pool does not touch the Project objects.
struct Unread {
    QString id;
    QUrl folder;
    Date modificationDate;
    ProjectOutline outline = {};
};

// After a failure the default outline is stored with its date like a good one, so the file is not
// tried again until that date changes.
std::vector<Unread> readAll(std::vector<Unread> projects) {
    for (Unread& project : projects) {
        try {
            project.outline = readProjectOutline(project.folder);
        } catch (const Error&) {
            // It is listed all the same, and tells what is wrong when it is opened.
        }
    }
    return projects;
}

} // namespace

Task<> ProjectOutlines::read(std::vector<Ref<Project>> projects) {
    const Ref<ProjectOutlines> self(this);
    std::vector<std::vector<Unread>> parts;
    for (const auto& project : projects) {
        const auto found = known.find(project->id);
        const bool isKnown = found != known.end() && found->second.modificationDate == project->modificationDate;
        if (isKnown || project->currentModel) continue;
        // Starts a new part when the last is full: 70 projects make parts of 32, 32 and 6.
        if (parts.empty() || parts.back().size() == projectsAtATime) parts.emplace_back();
        parts.back().push_back({project->id, project->url(), project->modificationDate});
    }
    std::vector<Task<>> reading;
    for (auto& part : parts) {
        // `self` and `part` are parameters, not captures: the lambda is gone after this statement,
        // while parameters live on in the coroutine.
        reading.push_back([](Ref<ProjectOutlines> self, std::vector<Unread> part) -> Task<> {
            const auto done = co_await onPool([part = std::move(part)]() mutable { return readAll(std::move(part)); });
            for (const Unread& each : done)
                self->known.insert_or_assign(each.id, Known{each.modificationDate, each.outline});
        }(self, std::move(part)));
    }
    co_await all(std::move(reading));
}

// Does not compare dates: after a change the former outline is returned until `read` has run
// again.
ProjectOutline ProjectOutlines::of(Project& project) const {
    if (project.currentModel) return outlineOf(project);
    const auto found = known.find(project.id);
    return found == known.end() ? ProjectOutline() : found->second.outline;
}
