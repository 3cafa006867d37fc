#pragma once

#include "Vantile/admin/AdminReviewsAPI.h"
#include "Vantile/console/AdminPages.h"
#include "Vantile/console/reviews/AdminReviewFilters.h"

#include <set>

// What people have written about the apps in the stores, and work on many of these reviews at once.
class AdminReviewsViewModel final : public AdminPages<AdminReviewListItem> {
public:
    // What the next load asks for.
    Published<QString> appKeyFilter, query;
    Published<AdminReviewStoreFilter> storeFilter = AdminReviewStoreFilter::all;
    Published<AdminReviewAnsweredFilter> answeredFilter = AdminReviewAnsweredFilter::unanswered;
    Published<AdminReviewHasAiFilter> hasAiFilter = AdminReviewHasAiFilter::all;
    Published<AdminReviewOutdatedFilter> outdatedFilter = AdminReviewOutdatedFilter::all;
    Published<AdminReviewResponseStateGroupFilter> responseStateGroupFilter = AdminReviewResponseStateGroupFilter::all;
    Published<AdminReviewRatingFilter> ratingFilter = AdminReviewRatingFilter::all;

    Published<std::set<AdminReviewKey>> selectedReviewKeys;
    // What did not go out, and why.
    Published<std::optional<QString>> warningMessage;
    // One order at a time: a second tap would answer people twice.
    Published<bool> isOrdering = false;

    void toggleSelection(const AdminReviewListItem& review);
    std::vector<AdminReviewKey> selection() const { return {selectedReviewKeys->begin(), selectedReviewKeys->end()}; }

    // Has replies written for reviews that have none, of those that match store, rating, app and text.
    Task<> enrichMissing();
    Task<> enrichSelected(bool includeAnswered, bool forceRegenerate);
    // Source: "ai_selected", "ai_variant" with its number, or "draft".
    Task<> sendSelected(QString source, std::optional<qint64> variantIndex = {});

protected:
    Task<Page> fetch(qint64 offset) const override;
    void willReset() override { selectedReviewKeys = std::set<AdminReviewKey>(); }
    void didReload() override;

private:
    AdminReviewsAPI::EnrichFilterRequest filter() const;
    template <class Result>
    Task<> order(Task<Result> work);
    void tell(const AdminReviewEnrichResultDTO& result);
    void tell(const AdminReviewSendBatchResultDTO& result);
    // What was sent is done. Whoever had replies written wants to send them next.
    Task<AdminReviewSendBatchResultDTO> unselecting(Task<AdminReviewSendBatchResultDTO> sending,
                                                    std::vector<AdminReviewKey> keys);
};
