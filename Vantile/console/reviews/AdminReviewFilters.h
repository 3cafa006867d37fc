#pragma once

#include "Vantile/admin/AdminReview.h"
#include "platform/graphics/UIColor.h"

// What the list of reviews can be narrowed to, beside the store.
enum class AdminReviewAnsweredFilter { all, answered, unanswered };
constexpr auto rawTexts(AdminReviewAnsweredFilter) {
    return std::array{"all", "answered", "unanswered"};
}
enum class AdminReviewHasAiFilter { all, yes, no };
constexpr auto rawTexts(AdminReviewHasAiFilter) {
    return std::array{"all", "yes", "no"};
}
enum class AdminReviewOutdatedFilter { all, yes, no };
constexpr auto rawTexts(AdminReviewOutdatedFilter) {
    return std::array{"all", "yes", "no"};
}
enum class AdminReviewResponseStateGroupFilter { all, published, moderation, rejected, unknown };
constexpr auto rawTexts(AdminReviewResponseStateGroupFilter) {
    return std::array{"all", "published", "moderation", "rejected", "unknown"};
}
enum class AdminReviewRatingFilter { all, one, two, three, four, five };
constexpr auto allCases(AdminReviewRatingFilter) {
    using enum AdminReviewRatingFilter;
    return std::array{all, one, two, three, four, five};
}

QString title(AdminReviewAnsweredFilter filter);
QString title(AdminReviewHasAiFilter filter);
QString title(AdminReviewOutdatedFilter filter);
QString title(AdminReviewResponseStateGroupFilter filter);
QString title(AdminReviewRatingFilter filter);

QString symbol(AdminReviewStore store);
QString symbol(AdminReviewStoreFilter filter);
QString symbol(AdminReviewAnsweredFilter filter);
QString symbol(AdminReviewHasAiFilter filter);
QString symbol(AdminReviewOutdatedFilter filter);
QString symbol(AdminReviewResponseStateGroupFilter filter);
QString symbol(AdminReviewRatingFilter filter);

// Where the reply stands in the store: "published", "moderation", "rejected", "unknown" or another word of the backend.
// None if there is nothing to go by.
std::optional<QString> responseStateGroup(const AdminReviewListItem& review);

struct AdminReviewStatus {
    QString title;
    UIColor color;
    bool operator==(const AdminReviewStatus&) const = default;
};
std::optional<AdminReviewStatus> responseStateChip(const AdminReviewListItem& review);

// How far the backend is with sending a reply. An unknown word is shown as it is, in capitals.
std::optional<QString> sendStatusLabel(const std::optional<QString>& status);
UIColor sendStatusColor(const std::optional<QString>& status);
