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

    // The last request counts: it never waits for one before, nor is it overtaken. What failed leaves the payload.
    Task<> load(AdminStatsAPI::ProjectDetailRequest request);
    // The last request once more.
    Task<> reload();

private:
    std::optional<AdminStatsAPI::ProjectDetailRequest> lastRequest;
    unsigned loads = 0;
};
