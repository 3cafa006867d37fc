#pragma once

#include "Vantile/backend/TemplateSection.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Task.h"

class TemplatesNetworkManager;

// Some of the popular templates, another choice each time, for the pages that show what the catalogue has.
class PellamOnboardingTemplates final : public ObservableObject {
public:
    static const Ref<PellamOnboardingTemplates>& shared();
    explicit PellamOnboardingTemplates(Ref<TemplatesNetworkManager> network);

    // In the order in which they are shown. Empty until the catalogue has answered.
    Published<std::vector<TemplateProject>> projects;

    // Asks once in a run of the program, or again after all attempts have failed.
    void preloadIfNeeded();

private:
    enum class State { idle, loading, done };

    Task<> load();
    Task<std::vector<TemplateProject>> fetch() const;

    const Ref<TemplatesNetworkManager> network;
    State state = State::idle;
};
