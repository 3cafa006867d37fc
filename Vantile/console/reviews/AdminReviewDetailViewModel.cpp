/*
 * Loads one review, works out which reply belongs in the editor, and passes a person's actions on
 * to the backend. Backend changes go through submit(), which awaits the call, sets the status
 * message and then runs load() for a new answer. Setting draftText runs keepTyped(), which stores
 * words found nowhere else in UserDefaults, and the constructor reads them back. That test depends
 * on details and offeredText, so load() sets both before it touches the draft.
 */
#include "Vantile/console/reviews/AdminReviewDetailViewModel.h"

#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/console/reviews/AdminReviewCalls.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UserDefaults.h"

using namespace Qt::StringLiterals;

namespace {

using Variants = std::vector<AdminReviewAIVariantDTO>;

const Variants none;

// Returns a reference, either into the details or to the shared empty list, so it must not be used
// once those details are replaced.
const Variants& variantsOf(const AdminReviewDetailsDTO& details) {
    return details.enrichment && details.enrichment->ai ? details.enrichment->ai->replyVariants : none;
}

// The one that was saved, else the one in the store, else the first that was written for the review. What was saved
// before the last reply has been overtaken by it.
QString draftOf(const AdminReviewDetailsDTO& details) {
    const auto& response = details.review.response;
    const auto& enrichment = details.enrichment;
    // A draft saved at 10:00 and sent at 10:05 is overtaken, while one saved at 10:10 is still
    // offered. Equal times count as overtaken. Without a response in the store the draft remains
    // the offer, even if it was sent.
    const bool isOvertaken = response && enrichment && enrichment->draft && enrichment->send &&
                             enrichment->send->sentAt && enrichment->send->sentAt >= enrichment->draft->updatedAt;
    if (enrichment && enrichment->draft && !isOvertaken) return enrichment->draft->text;
    if (response && response->responseBody) return *response->responseBody;
    const Variants& variants = variantsOf(details);
    return variants.empty() ? QString() : variants.front().textOriginal;
}

// What has gone out, though the store may not show it yet.
std::optional<QString> sentText(const std::optional<AdminReviewDetailsDTO>& details) {
    const auto send = details && details->enrichment ? details->enrichment->send : std::nullopt;
    return send && send->sentAt ? send->sentText : std::nullopt;
}

// Replies that somebody was writing when they left.
using Replies = std::map<QString, QString>;
const QString repliesKey = u"templates.adminUnsentReplies"_s;

Replies unsentReplies() {
    return UserDefaults::standard().value<Replies>(repliesKey).value_or(Replies());
}

// Gives a call without a result a message, so that submit() can take it. The text comes back only
// if the call did not throw. Parameters are taken by value because they have to outlast the
// suspension.
Task<QString> saying(QString text, Task<> change) {
    co_await std::move(change);
    co_return text;
}

Task<QString> sayingResult(Task<AdminReviewEnrichResultDTO> order) {
    co_return resultText(co_await std::move(order));
}

} // namespace

AdminReviewDetailViewModel::AdminReviewDetailViewModel(const AdminReviewKey& reviewKey)
    : reviewKey(reviewKey) {
    // A restored draft differs from the still empty offeredText, so the first load() takes it as
    // written and leaves it alone. The observer is added afterwards, so restoring stores nothing.
    const Replies replies = unsentReplies();
    if (const auto kept = replies.find(idOf(reviewKey)); kept != replies.end()) draftText = kept->second;
    draftText.didSet([this] { keepTyped(); });
}

// A match with the offer, the answer or a variant means that the words can be had again and need
// no keeping. Before the first load there is nothing to match, so any text that is not blank
// counts.
bool AdminReviewDetailViewModel::isTyped() const {
    const QString text = draftText->trimmed();
    return !text.isEmpty() && text != offeredText.trimmed() && !isAnsweredByDraft() &&
           std::ranges::none_of(variants(), [&](const auto& each) { return each.textOriginal.trimmed() == text; });
}

bool AdminReviewDetailViewModel::isAnswered() const {
    return (details.get() && details.get()->review.response) || sentText(details);
}

bool AdminReviewDetailViewModel::isAnsweredByDraft() const {
    const auto response = details.get() ? details.get()->review.response : std::nullopt;
    const auto isIt = [&](const std::optional<QString>& text) {
        return text && text->trimmed() == draftText->trimmed();
    };
    return isIt(response ? response->responseBody : std::nullopt) || isIt(sentText(details));
}

// Reads the whole map afresh before changing it, because one value holds the entries of all
// reviews. If there was no entry to remove, nothing is written.
void AdminReviewDetailViewModel::keepTyped() const {
    Replies replies = unsentReplies();
    const QString id = idOf(reviewKey);
    if (isTyped()) {
        replies[id] = draftText;
    } else if (replies.erase(id) == 0) {
        return;
    }
    UserDefaults::standard().set(replies, repliesKey);
}

const Variants& AdminReviewDetailViewModel::variants() const {
    return details.get() ? variantsOf(*details.get()) : none;
}

Task<> AdminReviewDetailViewModel::load() {
    const Ref alive(this);
    const unsigned number = ++loads;
    isLoading = true;
    try {
        const AdminReviewDetailsDTO answer = co_await adminReviews().get(reviewKey);
        // The numbers differ if a newer load() has begun. With loads 1 and 2 under way, answer 1
        // or its error is dropped, and clearing isLoading is left to load 2.
        if (number != loads) co_return;
        details = answer;
        // Has to be compared with the old offer, before offeredText changes. If the offer was
        // "Thanks", an untouched "Thanks" gives way to the new offer, but "Thanks a lot" stays.
        const bool isWritten = draftText->trimmed() != offeredText.trimmed();
        offeredText = draftOf(answer);
        if (!isWritten) draftText = offeredText;
        // Needed even when the draft stays as it is: words that were just sent may now match the
        // details, and then their stored copy goes.
        keepTyped();
        selectedVariantIndexesForRegenerate.modify([&](std::set<qint64>& marks) {
            // The new list may be shorter. With 3 variants, marks of 3 and above would point past
            // its end.
            std::erase_if(marks, [&](qint64 mark) { return std::cmp_greater_equal(mark, variants().size()); });
        });
    } catch (const Error& error) {
        if (number != loads) co_return;
        if (!isCancellation(error)) errorMessage = adminErrorMessage(error);
    }
    isLoading = false;
}

Task<> AdminReviewDetailViewModel::submit(Task<QString> work) {
    const Ref alive(this);
    ++submissions;
    isSubmitting = true;
    try {
        statusMessage = co_await std::move(work);
        // Counted before load(), so the change is noted even if the reload fails. load() handles
        // its own Error, so the catch below is for the work itself.
        changes = changes + 1;
        co_await load();
    } catch (const Error& error) {
        if (!isCancellation(error)) errorMessage = adminErrorMessage(error);
    }
    // A reply may be chosen while another one is still on its way to the store.
    isSubmitting = --submissions > 0;
}

Task<> AdminReviewDetailViewModel::selectVariant(qint64 index) {
    if (!std::cmp_less(index, variants().size())) co_return;
    const QString done = format(localized("admin.reviews.action.variantSelected"), {QString::number(index + 1)});
    co_await submit(saying(done, adminReviews().setSelectedVariant({reviewKey, index})));
}

void AdminReviewDetailViewModel::useVariantAsDraft(qint64 index) {
    if (std::cmp_less(index, variants().size())) draftText = variants()[std::size_t(index)].textOriginal;
}

std::optional<QString> AdminReviewDetailViewModel::draftToSubmit() {
    auto text = trimmedNonEmpty(draftText.get());
    if (!text) errorMessage = localized("admin.reviews.validation.draftRequired");
    return text;
}

Task<> AdminReviewDetailViewModel::saveDraft() {
    const auto text = draftToSubmit();
    if (!text) co_return;
    co_await submit(
        saying(localized("admin.reviews.action.draftSaved"), adminReviews().updateDraft({reviewKey, *text})));
}

Task<> AdminReviewDetailViewModel::sendSingle() {
    const auto text = draftToSubmit();
    if (!text) co_return;
    co_await submit(
        saying(localized("admin.reviews.action.sentSingle"), adminReviews().sendResponse({reviewKey, *text})));
}

Task<> AdminReviewDetailViewModel::regenerate(QString scope, std::optional<std::vector<qint64>> variantIndexes) {
    return submit(sayingResult(
        adminReviews().enrich({.reviewKeys = {{reviewKey}},
                               .limit = 1,
                               .includeAnswered = true,
                               .force = true,
                               .mode = u"regenerate"_s,
                               .regenerate = {{.scope = scope, .variantIndexes = std::move(variantIndexes)}},
                               .variantCount = adminReviewVariantCount})));
}

void AdminReviewDetailViewModel::toggleRegenerateMark(qint64 index) {
    selectedVariantIndexesForRegenerate.modify([&](std::set<qint64>& marks) {
        if (!marks.erase(index)) marks.insert(index);
    });
}

Task<> AdminReviewDetailViewModel::regenerateSelectedVariants() {
    // The set is sorted, so marks made in the order 2, 0 go out as 0, 2.
    const std::set<qint64>& marks = selectedVariantIndexesForRegenerate.get();
    if (marks.empty()) co_return;
    co_await regenerate(u"selected_variants"_s, std::vector(marks.begin(), marks.end()));
}
