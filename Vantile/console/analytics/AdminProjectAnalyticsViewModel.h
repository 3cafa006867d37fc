#pragma once

#include "Vantile/admin/AdminStatsProject.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

// All numbers of one project.
class AdminProjectAnalyticsViewModel final : public ObservableObject {
public:
    Published<std::optional<AdminStatsAPI::ProjectDetailResponse>> payload;
    Published<bool> isLoading = false;
    // The last load. Until one has, there is something to wait for.
    Published<bool> hasFailed = false;
    Published<std::optional<QString>> errorMessage;

    // Nothing happens while the same request is under way; another one takes its place at once. What fails leaves the
    // payload.
    Task<> load(AdminStatsAPI::ProjectDetailRequest request);
    // The last request once more, since what is under way may not know yet what has changed.
    Task<> reload();

private:
    Task<> fetch();

    std::optional<AdminStatsAPI::ProjectDetailRequest> lastRequest;
    unsigned loads = 0;
};
