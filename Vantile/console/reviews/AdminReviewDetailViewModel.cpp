#include "Vantile/console/reviews/AdminReviewDetailViewModel.h"

#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/console/reviews/AdminReviewCalls.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using Variants = std::vector<AdminReviewAIVariantDTO>;

const Variants none;

const Variants& variantsOf(const AdminReviewDetailsDTO& details) {
    return details.enrichment && details.enrichment->ai ? details.enrichment->ai->replyVariants : none;
}

// The one that was saved, else the first that was written for the review.
QString draftOf(const AdminReviewDetailsDTO& details) {
    if (details.enrichment && details.enrichment->draft) return details.enrichment->draft->text;
    const Variants& variants = variantsOf(details);
    return variants.empty() ? QString() : variants.front().textOriginal;
}

Task<QString> saying(QString text, Task<> change) {
    co_await std::move(change);
    co_return text;
}

Task<QString> sayingResult(Task<AdminReviewEnrichResultDTO> order) {
    co_return resultText(co_await std::move(order));
}

} // namespace

const Variants& AdminReviewDetailViewModel::variants() const {
    return details.get() ? variantsOf(*details.get()) : none;
}

Task<> AdminReviewDetailViewModel::load() {
    const Ref alive(this);
    const unsigned number = ++loads;
    isLoading = true;
    const QString before = draftText;
    try {
        const AdminReviewDetailsDTO answer = co_await adminReviews().get(reviewKey);
        if (number != loads) co_return;
        details = answer;
        // Meanwhile somebody may have gone on writing.
        if (draftText == before) draftText = draftOf(answer);
        selectedVariantIndexesForRegenerate.modify([&](std::set<qint64>& marks) {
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
        co_await load();
    } catch (const Error& error) {
        if (!isCancellation(error)) errorMessage = adminErrorMessage(error);
    }
    // A reply may be chosen while another one is still on its way to the store.
    isSubmitting = --submissions > 0;
}

Task<> AdminReviewDetailViewModel::selectVariant(qint64 index) {
    if (!std::cmp_less(index, variants().size())) co_return;
    const QString done = format(localized(u"admin.reviews.action.variantSelected"_s), {QString::number(index + 1)});
    co_await submit(saying(done, adminReviews().setSelectedVariant({reviewKey, index})));
}

void AdminReviewDetailViewModel::useVariantAsDraft(qint64 index) {
    if (std::cmp_less(index, variants().size())) draftText = variants()[std::size_t(index)].textOriginal;
}

std::optional<QString> AdminReviewDetailViewModel::draftToSubmit() {
    auto text = trimmedNonEmpty(draftText.get());
    if (!text) errorMessage = localized(u"admin.reviews.validation.draftRequired"_s);
    return text;
}

Task<> AdminReviewDetailViewModel::saveDraft() {
    const auto text = draftToSubmit();
    if (!text) co_return;
    co_await submit(
        saying(localized(u"admin.reviews.action.draftSaved"_s), adminReviews().updateDraft({reviewKey, *text})));
}

Task<> AdminReviewDetailViewModel::sendSingle() {
    const auto text = draftToSubmit();
    if (!text) co_return;
    co_await submit(
        saying(localized(u"admin.reviews.action.sentSingle"_s), adminReviews().sendResponse({reviewKey, *text})));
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
    const std::set<qint64>& marks = selectedVariantIndexesForRegenerate.get();
    if (marks.empty()) co_return;
    co_await regenerate(u"selected_variants"_s, std::vector(marks.begin(), marks.end()));
}
