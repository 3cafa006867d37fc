#pragma once

#include "Vantile/admin/AdminReviewsAPI.h"

// For one call.
AdminReviewsAPI adminReviews();

// What the console asks for with every order to write replies.
constexpr qint64 adminReviewVariantCount = 3;

// Among all apps and stores.
QString idOf(const AdminReviewKey& key);

// What came of work on many reviews, as an alert tells it.
QString resultText(const AdminReviewEnrichResultDTO& result);
QString resultText(const AdminReviewSendBatchResultDTO& result);
// The reviews that have been answered by it.
std::vector<AdminReviewKey> sentAmong(std::vector<AdminReviewKey> keys, const AdminReviewSendBatchResultDTO& result);
// Which replies did not go out, and why; none if all did. `titleOf` tells what a review is about by its id.
std::optional<QString> unsentText(const AdminReviewSendBatchResultDTO& result,
                                  const std::function<QString(const QString& reviewId)>& titleOf);
// The beginning of what a person wrote.
QString excerpt(const QString& text);
