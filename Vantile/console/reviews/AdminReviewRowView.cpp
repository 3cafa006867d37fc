/*
 * Builds the list row of one review: a header with store, rating, version and date, then the text,
 * then chips for the state of the reply. AdminReviewRowView() puts these parts in order and keeps
 * no state, so the row depends on the review and the selection mode alone. Where the backend has
 * already judged whether a reply is needed or outdated, its word goes before what is worked out
 * here.
 */
#include "Vantile/console/reviews/AdminReviewRowView.h"

#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/reviews/AdminReviewFilters.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

// Taller than the 17 of AdminReviewBadge(), which the header places in a frame of this height.
constexpr double chipHeight = 22;

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

// If needsResponse is set it decides alone, so a review that has a response can still count as
// unanswered.
bool isUnanswered(const AdminReviewListItem& review) {
    return review.needsResponse.value_or(!review.hasResponse);
}

bool isResponseOutdated(const AdminReviewListItem& review) {
    if (review.isResponseOutdated) return *review.isResponseOutdated;
    if (isUnanswered(review)) return false;
    const auto firstOf = [](const std::optional<Date>& date, const std::optional<Date>& otherwise) {
        return date ? date : otherwise;
    };
    // Each side takes the first date that is present. A review changed at 12:00 and answered at
    // 11:00 is outdated; equal times are not, nor is a pair with one side missing.
    const auto written = firstOf(review.reviewLastChangedAt, firstOf(review.reviewUpdatedDate, review.createdDate));
    const auto answered = firstOf(review.responseLastChangedAt, review.responseLastModifiedDate);
    return written && answered && *written > *answered;
}

View header(const AdminReviewListItem& review) {
    const UIColor color = review.store == AdminReviewStore::rustore ? AdminColor::orange() : AdminColor::blue();
    Views parts{AdminReviewBadge(HStack(4, {Symbol(symbol(review.store)), Text(localizedTitle(review.store))}), color)};
    const auto add = [&](const QString& text, TextStyle style) {
        parts.push_back(Text(text).font(style).foreground(quiet()).lineLimit(1));
    };
    if (review.rating) add(format(localized("%lld★"), {*review.rating}), Caption);
    if (const auto version = review.appVersion; version && !version->isEmpty())
        add(format(localized("v%@"), {*version}), Caption2);
    if (review.createdDate) add(dateText(*review.createdDate, DateStyle::Medium), Caption);
    // The chip needs both dates, and the update has to be later than the creation, so equal dates
    // show none.
    if (review.createdDate && review.reviewUpdatedDate && *review.reviewUpdatedDate > *review.createdDate)
        parts.push_back(StatusChip(localized("admin.reviews.row.reviewUpdated"), AdminColor::yellow()));
    // All of one height stand on one line.
    for (View& part : parts)
        part = part.frame({}, chipHeight);
    return ChipRow(std::move(parts));
}

View text(const AdminReviewListItem& review) {
    // The title stands in when the body is missing or empty, and a note stands in for both.
    for (const auto& words : {review.body, review.title}) {
        if (words && !words->isEmpty()) return Text(*words).font(Subheadline).lineLimit(2);
    }
    return Text("admin.reviews.row.noText").font(Subheadline).foreground(quiet());
}

View chips(const AdminReviewListItem& review) {
    const bool isOpen = isUnanswered(review);
    Views chips;
    const auto add = [&](const char* key, const UIColor& color) {
        chips.push_back(StatusChip(localized(QString::fromLatin1(key)), color));
    };
    // The store's state is shown for answered reviews only, even if an unanswered one carries a
    // state too.
    if (isOpen) {
        add("admin.reviews.row.unanswered", AdminColor::orange());
    } else {
        add("admin.reviews.row.answered", AdminColor::green());
        if (const auto state = responseStateChip(review)) chips.push_back(StatusChip(state->title, state->color));
    }
    if (isResponseOutdated(review)) add("admin.reviews.row.responseOutdated", AdminColor::red());
    if (review.hasAi) add("admin.reviews.row.hasAi", AdminColor::blue());
    if (review.hasDraft) add("admin.reviews.row.hasDraft", AdminColor::teal());
    // The label decides whether there is a chip, because sendStatusColor() returns a colour even
    // for a missing status.
    if (const auto sending = sendStatusLabel(review.sendStatus))
        chips.push_back(StatusChip(*sending, sendStatusColor(review.sendStatus)));
    return ChipRow(std::move(chips));
}

} // namespace

View AdminReviewBadge(const View& label, const UIColor& color) {
    // The words and the capsule both derive from the one colour, the capsule at 12 percent
    // opacity.
    return label.font(Caption2)
        .lineLimit(1)
        .foreground(onOwnTint(color))
        .padding(8, 0)
        .frame({}, 17)
        .background(Capsule().fill(color.withAlphaComponent(0.12)));
}

View AdminReviewRowView(const AdminReviewListItem& review, bool selectionMode) {
    Views lines{text(review)};
    // Either of these lines is left out when empty, so a row has between two and four lines below
    // its header.
    for (const auto& words : {review.reviewTextRu, review.selectedVariantText}) {
        if (words && !words->isEmpty()) lines.push_back(Text(*words).font(Caption).foreground(quiet()).lineLimit(1));
    }
    lines.push_back(chips(review));
    return AdminRowLines(header(review), std::move(lines), !selectionMode).foreground(UIColor::named(u"label"_s));
}
