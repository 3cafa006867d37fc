#pragma once

#include "Vantile/browser/MainView.h"
#include "Vantile/browser/ProjectsViewDelegate.h"
#include "platform/ui/UIView.h"

class UIStackView;

// Ways to projects, old and new, in a row.
class ProjectsView final : public UIView {
public:
    // Takes only entries whose screen exists in this build.
    explicit ProjectsView(const std::vector<CreateNewEntry>& entries);

    Weak<ProjectsViewDelegate> delegate;

private:
    void add(const char* title, const char* symbol, std::function<void(ProjectsViewDelegate&)> open);

    const Ref<UIStackView> stackView;
};
