/*
 * Holds what the review screens share: the way to the API, an id for a review, and the texts that
 * tell how work on many reviews went. A batch result names only the reviews that were skipped or
 * failed, so sentAmong() finds the others by leaving these out, and unsentText() lists them with
 * their reasons.
 */
#include "Vantile/console/reviews/AdminReviewCalls.h"

#include "Vantile/backend/AdminAPIProvider.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

#include <algorithm>

using namespace Qt::StringLiterals;

AdminReviewsAPI adminReviews() {
    return {AdminAPIProvider::shared().makeClient()};
}

// The external id alone is not enough to tell reviews of different apps or stores apart, so all
// three parts are joined.
QString idOf(const AdminReviewKey& key) {
    return QStringList{key.appKey, rawValue(key.store), key.externalReviewId}.join(u'|');
}

// Of 5 requested and 3 queued it tells 3 and 2. The second number never goes below 0.
QString resultText(const AdminReviewEnrichResultDTO& result) {
    return format(
        localized("admin.reviews.action.enrichResult"),
        {QString::number(result.queued), QString::number(std::max<qint64>(result.requested - result.queued, 0))});
}

QString resultText(const AdminReviewSendBatchResultDTO& result) {
    return format(localized("admin.reviews.action.sendBatchResult"), {QString::number(result.sent)});
}

// Works on its own copy of the keys, which keep their order.
std::vector<AdminReviewKey> sentAmong(std::vector<AdminReviewKey> keys, const AdminReviewSendBatchResultDTO& result) {
    using Result = AdminReviewSendBatchResultDTO;
    std::erase_if(keys, [&](const AdminReviewKey& key) {
        return std::ranges::count(result.skipped, key.externalReviewId, &Result::SkippedItem::reviewId) > 0 ||
               std::ranges::count(result.failed, key.externalReviewId, &Result::FailedItem::reviewId) > 0;
    });
    return keys;
}

// One heading with the count, then a line for each review, skipped ones first. The colon is left
// out if there is no reason.
std::optional<QString> unsentText(const AdminReviewSendBatchResultDTO& result,
                                  const std::function<QString(const QString& reviewId)>& titleOf) {
    const std::size_t count = result.skipped.size() + result.failed.size();
    if (count == 0) return std::nullopt;
    QStringList lines{format(localized("admin.reviews.action.notSent"), {QString::number(count)})};
    const auto add = [&](const QString& reviewId, const QString& reason) {
        lines << u"“%1”"_s.arg(titleOf(reviewId)) + (reason.isEmpty() ? QString() : u": "_s + reason);
    };
    for (const auto& each : result.skipped)
        add(each.reviewId, each.reason);
    for (const auto& each : result.failed)
        add(each.reviewId, each.error);
    return lines.join(u'\n');
}

// Line breaks and runs of spaces become single spaces first, so the result is one line. 40
// characters stay whole; of 41, the first 40 are kept and an ellipsis is added.
QString excerpt(const QString& text) {
    constexpr int longest = 40;
    const QString line = text.simplified();
    return line.size() > longest ? line.left(longest).trimmed() + u'…' : line;
}
