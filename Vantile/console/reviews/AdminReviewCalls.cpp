#include "Vantile/console/reviews/AdminReviewCalls.h"

#include "Vantile/backend/AdminAPIProvider.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

AdminReviewsAPI adminReviews() {
    return {AdminAPIProvider::shared().makeClient()};
}

QString idOf(const AdminReviewKey& key) {
    return QStringList{key.appKey, rawValue(key.store), key.externalReviewId}.join(u'|');
}

QString resultText(const AdminReviewEnrichResultDTO& result) {
    return format(localized(u"admin.reviews.action.enrichResult"_s),
                  {QString::number(result.queued), QString::number(result.requested), QString::number(result.chunks)});
}

QString resultText(const AdminReviewSendBatchResultDTO& result) {
    return format(
        localized(u"admin.reviews.action.sendBatchResult"_s),
        {QString::number(result.sent), QString::number(result.skipped.size()), QString::number(result.failed.size())});
}
