/*
 * Fetches popular templates and publishes a shuffled choice of them for the onboarding pages. A
 * preload starts a load that tries the search several times, and the state lets no second load
 * begin while one runs or after one has succeeded.
 */
#include "Vantile/onboarding/flow/PellamOnboardingTemplates.h"

#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/templates/ImageCache.h"
#include "Vantile/templates/TemplateConversion.h"
#include "Vantile/templates/TemplatesNetworkManager.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/Random.h"

#include <algorithm>

const Ref<PellamOnboardingTemplates>& PellamOnboardingTemplates::shared() {
    static const auto only = make<PellamOnboardingTemplates>(TemplatesNetworkManager::shared());
    return only;
}

PellamOnboardingTemplates::PellamOnboardingTemplates(Ref<TemplatesNetworkManager> network)
    : network(std::move(network)) {}

void PellamOnboardingTemplates::preloadIfNeeded() {
    if (state != State::idle) return;
    state = State::loading;
    Task<>::start([self = Ref(this)] { return self->load(); });
}

Task<> PellamOnboardingTemplates::load() {
    constexpr int maxAttempts = 3;
    constexpr std::size_t showCount = 56;
    for (int attempt = 1; attempt <= maxAttempts; ++attempt) {
        std::vector<TemplateProject> found;
        try {
            found = co_await fetch();
        } catch (const Error&) {
            // The pages have pictures of their own.
        }
        // An error and an empty answer are treated alike. The pauses are 0.6 and 1.2 seconds, with
        // none after the last attempt.
        if (found.empty()) {
            if (attempt < maxAttempts) co_await Task<>::sleepQuietly(attempt * 0.6);
            continue;
        }
        std::shuffle(found.begin(), found.end(), SystemRandomNumberGenerator());
        // Cutting after the shuffle makes the choice differ; cutting first would keep the same
        // leading 56 of up to 90. The minimum keeps a short list from being filled up with blank
        // projects.
        found.resize(std::min(found.size(), showCount));
        projects = found;
        state = State::done;
        // The list is already published, so these tasks only warm the image cache and nobody waits
        // for them.
        for (const TemplateProject& project : found) {
            Task<>::start([addresses = imageAddresses(project.previewUrl)]() -> Task<> {
                co_await ImageCache::shared()->load(addresses);
            });
        }
        co_return;
    }
    // Back to idle, so that a later preload can try again.
    state = State::idle;
}

Task<std::vector<TemplateProject>> PellamOnboardingTemplates::fetch() const {
    constexpr int fetchLimit = 90;
    const ProjectsAPI::SearchRequest request{.filter = ProjectsAPI::Filter{.published = true},
                                             .sort = V2SortType::popular,
                                             .projectType = network->configStore->currentProjectType.get(),
                                             .limit = fetchLimit,
                                             .offset = 0,
                                             .lang = Locale::current().languageCodeOrDefault()};
    const auto reply = co_await ProjectsAPI{network->currentClient()}.search(request);
    co_return makeTemplateProjects(reply.data);
}
