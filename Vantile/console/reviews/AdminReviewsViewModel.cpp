/*
 * Turns the filters into requests for pages of reviews, and runs orders on many reviews: having
 * replies written and sending them. Orders pass through order(), which lets one run at a time,
 * reports its result and then reloads the list. The selection is a set of keys kept apart from the
 * rows, so after a reload it is cut down to what is still listed.
 */
#include "Vantile/console/reviews/AdminReviewsViewModel.h"

#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/console/reviews/AdminReviewCalls.h"

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 pageLength = 40, mostMissing = 20;

} // namespace

// The part of the filters that searching and enrichMissing share. Blank texts become no value at
// all, and so does the rating "all"; other ratings are sent as the number behind the enumerator.
AdminReviewsAPI::EnrichFilterRequest AdminReviewsViewModel::filter() const {
    const bool isAnyRating = ratingFilter == AdminReviewRatingFilter::all;
    return {.appKey = trimmedNonEmpty(appKeyFilter.get()),
            .store = rawValue(storeFilter.get()),
            .rating = isAnyRating ? std::nullopt : std::optional(qint64(ratingFilter.get())),
            .answered = rawValue(answeredFilter.get()),
            .hasAi = rawValue(hasAiFilter.get()),
            .query = trimmedNonEmpty(query.get())};
}

// The two filters on the state of a response are added here and not in filter(), so they narrow
// the list but not enrichMissing. With a page length of 40, offset 40 asks for the second page.
auto AdminReviewsViewModel::fetch(qint64 offset) const -> Task<Page> {
    const bool isAnyGroup = responseStateGroupFilter == AdminReviewResponseStateGroupFilter::all;
    return adminReviews().search(
        {.filter = filter(),
         .responseOutdated = rawValue(outdatedFilter.get()),
         .responseStateGroup = isAnyGroup ? std::nullopt : std::optional(rawValue(responseStateGroupFilter.get())),
         .limit = pageLength,
         .offset = offset});
}

void AdminReviewsViewModel::toggleSelection(const AdminReviewListItem& review) {
    selectedReviewKeys.modify([&](std::set<AdminReviewKey>& keys) {
        // erase returns how many keys it removed, so 0 means the review was not chosen and has to
        // be added.
        if (!keys.erase(review.key())) keys.insert(review.key());
    });
}

template <class Result>
Task<> AdminReviewsViewModel::order(Task<Result> work) {
    const Ref alive(this);
    if (isOrdering) co_return;
    isOrdering = true;
    std::optional<Result> result;
    try {
        result = co_await std::move(work);
    } catch (const Error& error) {
        if (!isCancellation(error)) errorMessage = adminErrorMessage(error);
    }
    // Reached after success and failure alike, or the buttons would stay disabled. It comes before
    // the reload, which is no longer part of the order.
    isOrdering = false;
    if (!result) co_return;
    // Told before the reload, because the text on unsent replies quotes reviews from the items as
    // they are now.
    tell(*result);
    co_await reload();
}

void AdminReviewsViewModel::didReload() {
    // A key without a row could be neither seen nor unchosen, yet would still go into the next
    // order.
    selectedReviewKeys.modify([&](std::set<AdminReviewKey>& keys) {
        std::erase_if(keys, [&](const AdminReviewKey& key) {
            return std::ranges::none_of(items.get(), [&](const auto& item) { return item.key() == key; });
        });
    });
}

// The keys come by value, so they outlive the wait and stay the ones that were sent. If three are
// sent and one fails, that one remains chosen and can be tried again.
Task<AdminReviewSendBatchResultDTO> AdminReviewsViewModel::unselecting(Task<AdminReviewSendBatchResultDTO> sending,
                                                                       std::vector<AdminReviewKey> keys) {
    const AdminReviewSendBatchResultDTO result = co_await std::move(sending);
    selectedReviewKeys.modify([&](std::set<AdminReviewKey>& chosen) {
        for (const AdminReviewKey& key : sentAmong(keys, result))
            chosen.erase(key);
    });
    co_return result;
}

void AdminReviewsViewModel::tell(const AdminReviewEnrichResultDTO& result) {
    statusMessage = resultText(result);
}

void AdminReviewsViewModel::tell(const AdminReviewSendBatchResultDTO& result) {
    if (result.sent > 0) statusMessage = resultText(result);
    warningMessage = unsentText(result, [&](const QString& reviewId) {
        const auto found = std::ranges::find(items.get(), reviewId, &AdminReviewListItem::externalReviewId);
        // Names a review by its body, else its title, else its id. One that is not among the
        // loaded items is named by the bare id.
        return found == items->end() ? reviewId : excerpt(found->body.value_or(found->title.value_or(reviewId)));
    });
}

Task<> AdminReviewsViewModel::enrichMissing() {
    // Starts from the filters on screen but overrides two of them: even with the list set to
    // answered reviews, the order asks for unanswered ones without replies, 20 at most.
    AdminReviewsAPI::EnrichFilterRequest missing = filter();
    missing.answered = u"unanswered"_s;
    missing.hasAi = u"no"_s;
    return order(adminReviews().enrich({.reviewKeys = {},
                                        .filter = missing,
                                        .limit = mostMissing,
                                        .mode = u"missing"_s,
                                        .variantCount = adminReviewVariantCount}));
}

Task<> AdminReviewsViewModel::enrichSelected(bool includeAnswered, bool forceRegenerate) {
    const std::vector<AdminReviewKey> keys = selection();
    if (keys.empty()) co_return;
    AdminReviewsAPI::EnrichRequest request{.reviewKeys = keys,
                                           .limit = qint64(keys.size()),
                                           .includeAnswered = includeAnswered,
                                           .force = forceRegenerate,
                                           .mode = forceRegenerate ? u"regenerate"_s : u"enrich"_s,
                                           .variantCount = adminReviewVariantCount};
    if (forceRegenerate) request.regenerate = {.scope = u"all"_s};
    co_await order(adminReviews().enrich(request));
}

Task<> AdminReviewsViewModel::sendSelected(QString source, std::optional<qint64> variantIndex) {
    const std::vector<AdminReviewKey> keys = selection();
    if (keys.empty()) co_return;
    co_await order(unselecting(
        adminReviews().sendResponseBatch({.reviewKeys = keys, .source = source, .variantIndex = variantIndex}), keys));
}
