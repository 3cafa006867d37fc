#pragma once

#include "Vantile/backend/TemplateProject.h"
#include "platform/declarative/Environment.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Task.h"

class Project;

// What becomes of a project that was made from a template: whoever shows the catalogue opens it.
using OpenTemplateProject = std::function<void(const Ref<Project>&)>;
inline const EnvironmentKey<OpenTemplateProject> openTemplateProjectFile;

// Makes a project of a template: fetches its file and what that uses, and hands it on.
class TemplateUse final : public ObservableObject {
public:
    struct Outcome {
        bool isSuccess = false;
        QString message = {};
        bool operator==(const Outcome&) const = default;
    };

    Published<bool> isDownloading = false;
    // For a few seconds.
    Published<std::optional<Outcome>> outcome;

    Task<> start(TemplateProject project, OpenTemplateProject open);

private:
    static Task<Ref<Project>> fetch(TemplateProject project, std::function<void(double)> progress);
    Task<> fail(QString reason);
    Task<> show(Outcome next, double seconds);

    int outcomes = 0;
};
