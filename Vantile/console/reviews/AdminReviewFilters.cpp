/*
 * Turns filter choices and the states of a reply into titles, symbol names and colours for the
 * review screens. The title() and symbol() overloads are plain lookups by enumerator. Words from
 * the backend are first trimmed and lowered by normalized(), so case and outer blanks make no
 * difference. A reply's state then goes through responseStateGroup() to a chip, while its send
 * status is looked up in one table that serves both label and colour. Words that are not
 * recognised still get a result, and blank ones count as missing.
 */
#include "Vantile/console/reviews/AdminReviewFilters.h"

#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminParts.h"
#include "platform/foundation/Localized.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// None stands for both a missing and a blank word, so callers need a single check.
std::optional<QString> normalized(const std::optional<QString>& word) {
    const auto trimmed = trimmedNonEmpty(word);
    return trimmed ? std::optional(trimmed->toLower()) : std::nullopt;
}

// What the stores call their states, by a part of the word. The first that fits counts.
QString groupOfState(const QString& state) {
    // The search is case-sensitive and the parts are in lower case, so the word has to be lowered
    // beforehand. For example, "in_review" fits nothing in the first group but contains "review",
    // which gives "moderation"; "denied" reaches "rejected" through "den".
    struct Group {
        const char* name;
        std::vector<const char*> parts;
    };
    const std::array groups{Group{"published", {"publish", "approved", "active", "live"}},
                            Group{"moderation", {"pending", "moderat", "review", "process", "queue"}},
                            Group{"rejected", {"reject", "declin", "den", "block", "fail", "error"}}};
    // The order of the groups decides for a word with parts from two of them, so moving a group
    // can change results.
    for (const Group& group : groups) {
        if (std::ranges::any_of(group.parts, [&](const char* part) { return state.contains(QLatin1String(part)); }))
            return QString::fromLatin1(group.name);
    }
    return u"unknown"_s;
}

// The colour is held as a function, so the table can be a compile-time constant and the colour is
// made when it is asked for.
struct SendStatus {
    const char* word;
    const char* label;
    UIColor (*color)();
};
const SendStatus* sendStatus(const std::optional<QString>& status) {
    // Being static, the table outlives the call, which the returned pointer relies on. Two words,
    // "processing" and "sending", share a label and a colour.
    static constexpr std::array all{
        SendStatus{"queued", "admin.reviews.sendStatus.queued", AdminColor::orange},
        SendStatus{"processing", "admin.reviews.sendStatus.processing", AdminColor::blue},
        SendStatus{"sending", "admin.reviews.sendStatus.processing", AdminColor::blue},
        SendStatus{"sent", "admin.reviews.sendStatus.sent", AdminColor::green},
        SendStatus{"failed", "admin.reviews.sendStatus.failed", AdminColor::red},
        SendStatus{"idle", "admin.reviews.sendStatus.idle", AdminColor::gray},
    };
    const auto word = normalized(status);
    // An empty optional equals no word, so a missing status ends in a null pointer just as an
    // unknown one does.
    const auto* const found = std::ranges::find_if(all, [&](const SendStatus& each) { return word == each.word; });
    return found == all.end() ? nullptr : found;
}

} // namespace

// A new enumerator of a filter needs its own pair here as well as in the matching symbol().
QString title(AdminReviewAnsweredFilter filter) {
    using enum AdminReviewAnsweredFilter;
    return localized(textOf(filter, {{all, "admin.reviews.filter.answeredAll"},
                                     {answered, "admin.reviews.filter.answeredOnly"},
                                     {unanswered, "admin.reviews.filter.unansweredOnly"}}));
}

QString title(AdminReviewHasAiFilter filter) {
    using enum AdminReviewHasAiFilter;
    return localized(textOf(filter, {{all, "admin.reviews.filter.hasAiAll"},
                                     {yes, "admin.reviews.filter.hasAiYes"},
                                     {no, "admin.reviews.filter.hasAiNo"}}));
}

QString title(AdminReviewOutdatedFilter filter) {
    using enum AdminReviewOutdatedFilter;
    return localized(textOf(filter, {{all, "admin.reviews.filter.responseOutdatedAll"},
                                     {yes, "admin.reviews.filter.responseOutdatedYes"},
                                     {no, "admin.reviews.filter.responseOutdatedNo"}}));
}

QString title(AdminReviewResponseStateGroupFilter filter) {
    using enum AdminReviewResponseStateGroupFilter;
    return localized(textOf(filter, {{all, "admin.reviews.filter.responseStateAll"},
                                     {published, "admin.reviews.filter.responseStatePublished"},
                                     {moderation, "admin.reviews.filter.responseStateModeration"},
                                     {rejected, "admin.reviews.filter.responseStateRejected"},
                                     {unknown, "admin.reviews.filter.responseStateUnknown"}}));
}

QString title(AdminReviewRatingFilter filter) {
    // Relies on the enumerators being numbered from all = 0, so that four is 4 and gives "4★".
    // Reordering them would show wrong numbers.
    return filter == AdminReviewRatingFilter::all ? localized("admin.reviews.filter.ratingAll")
                                                  : QString::number(int(filter)) + u'★';
}

QString symbol(AdminReviewStore store) {
    using enum AdminReviewStore;
    return textOf(store, {{appstore, "apple.logo"}, {rustore, "shippingbox.fill"}});
}

QString symbol(AdminReviewStoreFilter filter) {
    // Filter and store are matched by raw value, so a filter that names a store takes over that
    // store's symbol. One that names none, such as a choice of all stores, gets the tray.
    const auto store = fromRawValue<AdminReviewStore>(rawValue(filter));
    return store ? symbol(*store) : u"tray.full"_s;
}

QString symbol(AdminReviewAnsweredFilter filter) {
    using enum AdminReviewAnsweredFilter;
    return textOf(filter, {{all, "line.3.horizontal.decrease.circle"},
                           {answered, "checkmark.bubble"},
                           {unanswered, "bubble.left.and.exclamationmark.bubble.right"}});
}

QString symbol(AdminReviewHasAiFilter filter) {
    using enum AdminReviewHasAiFilter;
    return textOf(filter, {{all, "sparkles"}, {yes, "brain"}, {no, "xmark.circle"}});
}

QString symbol(AdminReviewOutdatedFilter filter) {
    using enum AdminReviewOutdatedFilter;
    return textOf(filter, {{all, "clock"}, {yes, "clock.badge.exclamationmark"}, {no, "clock.badge.checkmark"}});
}

QString symbol(AdminReviewResponseStateGroupFilter filter) {
    using enum AdminReviewResponseStateGroupFilter;
    return textOf(filter, {{all, "ellipsis.bubble"},
                           {published, "checkmark.seal"},
                           {moderation, "hourglass"},
                           {rejected, "xmark.seal"},
                           {unknown, "questionmark.circle"}});
}

QString symbol(AdminReviewRatingFilter filter) {
    using enum AdminReviewRatingFilter;
    return textOf(filter, {{all, "star"},
                           {one, "1.circle"},
                           {two, "2.circle"},
                           {three, "3.circle"},
                           {four, "4.circle"},
                           {five, "5.circle"}});
}

// The backend's own group wins and is passed on even if it is none of the four known words. The
// state is consulted only when the group is missing or blank: a blank group with state "IN_REVIEW"
// gives "moderation".
std::optional<QString> responseStateGroup(const AdminReviewListItem& review) {
    if (const auto group = normalized(review.responseStateGroup)) return group;
    const auto state = normalized(review.responseState);
    return state ? std::optional(groupOfState(*state)) : std::nullopt;
}

// No group means no chip, whereas a group with an unfamiliar word still gets the grey "unknown"
// one.
std::optional<AdminReviewStatus> responseStateChip(const AdminReviewListItem& review) {
    const auto group = responseStateGroup(review);
    if (!group) return std::nullopt;
    if (group == u"published") return {{localized("admin.reviews.row.responseStatePublished"), AdminColor::green()}};
    if (group == u"moderation") return {{localized("admin.reviews.row.responseStateModeration"), AdminColor::orange()}};
    if (group == u"rejected") return {{localized("admin.reviews.row.responseStateRejected"), AdminColor::red()}};
    return {{localized("admin.reviews.row.responseStateUnknown"), AdminColor::gray()}};
}

// " Sent " finds the entry "sent" and its localized label; "retrying" is not in the table and
// becomes "RETRYING". A blank status gives none.
std::optional<QString> sendStatusLabel(const std::optional<QString>& status) {
    if (const SendStatus* const known = sendStatus(status)) return localized(QString::fromLatin1(known->label));
    const auto word = trimmedNonEmpty(status);
    return word ? std::optional(word->toUpper()) : std::nullopt;
}

// Purple covers missing as well as unknown words, so whether to show anything has to be decided by
// sendStatusLabel().
UIColor sendStatusColor(const std::optional<QString>& status) {
    const SendStatus* const known = sendStatus(status);
    return known ? known->color() : AdminColor::purple();
}
