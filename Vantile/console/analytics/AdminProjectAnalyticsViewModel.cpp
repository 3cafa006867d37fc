#include "Vantile/console/analytics/AdminProjectAnalyticsViewModel.h"

#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/TemplatesAPIError.h"

using Request = AdminStatsAPI::ProjectDetailRequest;

Task<> AdminProjectAnalyticsViewModel::load(Request request) {
    const Ref alive(this);
    if (isLoading && lastRequest == request) co_return;
    lastRequest = request;
    co_await fetch();
}

Task<> AdminProjectAnalyticsViewModel::reload() {
    const Ref alive(this);
    if (lastRequest) co_await fetch();
}

Task<> AdminProjectAnalyticsViewModel::fetch() {
    const Ref alive(this);
    const Request request = *lastRequest;
    const unsigned number = ++loads;
    isLoading = true;
    std::optional<AdminStatsAPI::ProjectDetailResponse> next;
    std::optional<QString> message;
    try {
        next = co_await AdminStatsAPI{AdminAPIProvider::shared().makeClient()}.projectDetail(request);
    } catch (const Error& error) {
        if (!isCancellation(error)) message = adminErrorMessage(error);
    }
    if (number != loads) co_return;
    if (next) payload = next;
    if (next || message) {
        errorMessage = message;
        hasFailed = !next;
    }
    isLoading = false;
}
