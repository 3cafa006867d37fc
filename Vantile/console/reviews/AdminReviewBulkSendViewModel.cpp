/*
 * Loads several reviews, keeps what a person decides for each and sends the replies in batches.
 * load() makes an Item of each review and carries earlier choices over; the setters change single
 * items through change(). sendSelected() first has prepare() store each choice on the server, then
 * sends one batch for each source of replies, unticks what went out and loads again. Messages
 * gather in the published fields, and load() adds to a warning that is already there, so
 * sendSelected() has to set its own before it calls load().
 */
#include "Vantile/console/reviews/AdminReviewBulkSendViewModel.h"

#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/console/reviews/AdminReviewCalls.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

#include <algorithm>

namespace {

using Item = AdminReviewBulkSendViewModel::Item;

// An index outside the list becomes 0: with three variants 2 stays, while 3 and -1 give 0. An
// empty list gives 0 as well, which selectedVariant() answers with null.
qint64 within(const std::vector<AdminReviewAIVariantDTO>& variants, qint64 index) {
    return index >= 0 && std::cmp_less(index, variants.size()) ? index : 0;
}

// A saved draft goes before the text of the chosen variant as the text to edit. The review is
// ticked if there is a variant or a draft to send, and starts in edit mode only if the draft is
// all there is. With variants and a draft, the chosen variant is what goes out until the person
// turns editing on.
Item itemOf(const AdminReviewKey& key, const AdminReviewDetailsDTO& details) {
    const AdminReviewDocumentDTO& review = details.review;
    const AdminReviewEnrichmentDTO enrichment = details.enrichment.value_or(AdminReviewEnrichmentDTO());
    const AdminReviewAIDTO ai = enrichment.ai.value_or(AdminReviewAIDTO());
    // A blank draft counts as none.
    const auto draft = enrichment.draft ? trimmedNonEmpty(enrichment.draft->text) : std::nullopt;
    const auto body = trimmedNonEmpty(review.body);
    Item item{.id = idOf(key),
              .reviewKey = key,
              .appDisplayName = review.appDisplayName,
              .store = review.store,
              .rating = review.rating,
              .reviewTextOriginal = body ? *body : review.title.value_or(QString()).trimmed(),
              .reviewTextRu = ai.reviewTextRu,
              .variants = ai.replyVariants,
              .initialSelectedVariantIndex = within(ai.replyVariants, ai.selectedVariantIndex.value_or(0)),
              .hasResponse = review.response.has_value(),
              .includeInBatch = !ai.replyVariants.empty() || draft,
              .editBeforeSend = ai.replyVariants.empty() && draft,
              .draftText = draft.value_or(QString())};
    item.selectedVariantIndex = item.initialSelectedVariantIndex;
    if (const auto* const variant = item.selectedVariant(); variant && !draft) item.draftText = variant->textOriginal;
    // Taken after the variant's text has been filled in, so an untouched item does not count as
    // changed.
    item.initialDraftText = item.draftText;
    return item;
}

// Only what the person decides is carried over; the initial values stay those just loaded. The
// index is checked again, as there may be fewer variants now.
void keepChoices(Item& item, const Item& before) {
    item.includeInBatch = before.includeInBatch;
    item.selectedVariantIndex = within(item.variants, before.selectedVariantIndex);
    item.editBeforeSend = before.editBeforeSend;
    item.draftText = before.draftText;
}

} // namespace

// Relies on the index being within the list, which within() sees to wherever it is set from
// outside.
const AdminReviewAIVariantDTO* Item::selectedVariant() const {
    return variants.empty() ? nullptr : &variants[std::size_t(selectedVariantIndex)];
}

qint64 AdminReviewBulkSendViewModel::selectedCount() const {
    return std::ranges::count(items.get(), true, &Item::includeInBatch);
}

Task<> AdminReviewBulkSendViewModel::load() {
    // Keeps the model alive while the calls are under way, even if the screen lets go of it.
    const Ref alive(this);
    isLoading = true;
    std::map<QString, Item> loaded;
    for (const AdminReviewKey& key : reviewKeys) {
        try {
            const Item item = itemOf(key, co_await adminReviews().get(key));
            loaded.emplace(item.id, item);
        } catch (const Error&) {
            // How many there are is told at the end.
        }
    }
    // Meanwhile the person may have gone on writing.
    std::vector<Item> next;
    // Goes by reviewKeys, so the order stays the same whatever has loaded. The current items are
    // read only now, after the last call.
    for (const AdminReviewKey& key : reviewKeys) {
        const auto now = loaded.find(idOf(key));
        const auto before = std::ranges::find(items.get(), idOf(key), &Item::id);
        const bool wasThere = before != items->end();
        // A review that failed to load keeps its earlier item, if there is one, and is otherwise
        // left out.
        if (now == loaded.end()) {
            if (wasThere) next.push_back(*before);
            continue;
        }
        if (wasThere) keepChoices(now->second, *before);
        next.push_back(now->second);
    }
    items = next;
    // With five keys and three loaded, two are reported.
    if (const std::size_t failures = reviewKeys.size() - loaded.size(); failures > 0) {
        const QString text = format(localized("admin.reviews.bulk.loadPartial"), {QString::number(failures)});
        // What has just not been sent is told, too.
        warningMessage = warningMessage.get() ? *warningMessage.get() + u'\n' + text : text;
    }
    isLoading = false;
}

// Items are found by id and not by position, since load() may have replaced the list in the
// meantime. An unknown id changes nothing.
void AdminReviewBulkSendViewModel::change(const QString& itemId, const std::function<void(Item&)>& change) {
    items.modify([&](std::vector<Item>& all) {
        const auto found = std::ranges::find(all, itemId, &Item::id);
        if (found != all.end()) change(*found);
    });
}

void AdminReviewBulkSendViewModel::setIncluded(bool isIncluded, const QString& itemId) {
    change(itemId, [&](Item& item) { item.includeInBatch = isIncluded; });
}

// While the person edits, the text stays as written; otherwise it follows the variant.
void AdminReviewBulkSendViewModel::selectVariant(qint64 index, const QString& itemId) {
    change(itemId, [&](Item& item) {
        item.selectedVariantIndex = within(item.variants, index);
        if (const auto* const variant = item.selectedVariant(); variant && !item.editBeforeSend)
            item.draftText = variant->textOriginal;
    });
}

// Editing starts from the chosen variant if there is no text yet. Turning it off keeps the text
// for later.
void AdminReviewBulkSendViewModel::setEditBeforeSend(bool edits, const QString& itemId) {
    change(itemId, [&](Item& item) {
        item.editBeforeSend = edits;
        const auto* const variant = item.selectedVariant();
        if (edits && variant && !trimmedNonEmpty(item.draftText)) item.draftText = variant->textOriginal;
    });
}

void AdminReviewBulkSendViewModel::setDraftText(const QString& text, const QString& itemId) {
    change(itemId, [&](Item& item) { item.draftText = text; });
}

// Takes the item by value, so that it stays the same across the calls even if the list changes.
// What a call throws is caught by sendSelected(), which counts this review as skipped.
auto AdminReviewBulkSendViewModel::prepare(Item item) -> Task<std::optional<Source>> {
    if (item.selectedVariantIndex != item.initialSelectedVariantIndex) {
        co_await adminReviews().setSelectedVariant({item.reviewKey, item.selectedVariantIndex});
        // Whoever goes back to the first one after a failure has to tell the server again.
        change(item.id, [&](Item& now) { now.initialSelectedVariantIndex = item.selectedVariantIndex; });
    }
    // Without editing, the server needs no text: it has been told which variant is chosen.
    if (!item.editBeforeSend) co_return item.variants.empty() ? std::nullopt : std::optional(Source::chosenVariant);
    const auto text = trimmedNonEmpty(item.draftText);
    if (!text) co_return std::nullopt;
    co_await adminReviews().updateDraft({item.reviewKey, *text});
    co_return Source::draft;
}

Task<bool> AdminReviewBulkSendViewModel::sendSelected() {
    const Ref alive(this);
    // A copy, so ticks and texts changed during sending do not affect this round.
    std::vector<Item> chosen = items.get();
    std::erase_if(chosen, [](const Item& item) { return !item.includeInBatch; });
    if (chosen.empty()) {
        errorMessage = localized("admin.reviews.bulk.noSelection");
        co_return false;
    }
    isSubmitting = true;
    // A batch names one source for all its reviews, so they are grouped by it. The map goes
    // through chosenVariant before draft.
    std::map<Source, std::vector<AdminReviewKey>> batches;
    AdminReviewSendBatchResultDTO result;
    for (const Item& item : chosen) {
        std::optional<Source> source;
        QString reason = localized("admin.reviews.bulk.nothingToSend");
        try {
            source = co_await prepare(item);
        } catch (const Error& error) {
            reason = adminErrorMessage(error);
        }
        if (source) {
            batches[*source].push_back(item.reviewKey);
        } else {
            // The reason is the error if prepare() threw one, and otherwise that there is nothing
            // to send.
            result.skipped.push_back({.reviewId = item.reviewKey.externalReviewId, .reason = reason});
        }
    }
    // With no batch at all, the skipped reviews are the whole result and are told at once.
    // Otherwise there is something to tell only after a batch has been answered: if the first one
    // fails, only the error is shown and nothing is loaded again.
    bool isKnown = batches.empty(), isComplete = true;
    for (const auto& [source, keys] : batches) {
        try {
            const AdminReviewSendBatchResultDTO part =
                co_await adminReviews().sendResponseBatch({.reviewKeys = keys, .source = rawValue(source)});
            // load() keeps the tick as it is, so it has to go here or the review would be sent
            // again next time.
            for (const AdminReviewKey& key : sentAmong(keys, part))
                setIncluded(false, idOf(key));
            result.sent += part.sent;
            sentCount += part.sent;
            result.skipped.insert(result.skipped.end(), part.skipped.begin(), part.skipped.end());
            result.failed.insert(result.failed.end(), part.failed.begin(), part.failed.end());
            isKnown = true;
        } catch (const Error& error) {
            // The remaining batches are not tried; their reviews stay ticked.
            errorMessage = adminErrorMessage(error);
            isComplete = false;
            break;
        }
    }
    // What has gone out is told, even if the rest has not.
    if (isKnown) {
        if (result.sent > 0) statusMessage = resultText(result);
        // Shows the beginning of the review in place of its id, which is used only if the review
        // is not among those chosen.
        warningMessage = unsentText(result, [&](const QString& reviewId) {
            const auto found = std::ranges::find_if(
                chosen, [&](const Item& item) { return item.reviewKey.externalReviewId == reviewId; });
            return found == chosen.end() ? reviewId : excerpt(found->reviewTextOriginal);
        });
        co_await load();
    }
    isSubmitting = false;
    co_return isComplete&& result.skipped.empty() && result.failed.empty();
}
