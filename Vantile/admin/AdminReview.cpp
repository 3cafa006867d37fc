/*
 * Maps app reviews, and the answers prepared for them, between JSON and the admin's types, and
 * gives titles for the stores. `AdminReview` holds the members that a list row and a full document
 * have in common; both code it first, into the same JSON object. `AdminReviewDetailsDTO` joins a
 * review with its enrichment, which in turn may hold an AI part, a draft and a sending state. The
 * remaining types carry keys, settings and the results of batch work.
 */
#include "Vantile/admin/AdminReview.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/Localized.h"

QString localizedTitle(AdminReviewStore store) {
    // Any store other than `rustore` gets the App Store title, so a new store needs a case here.
    return store == AdminReviewStore::rustore ? localized("admin.reviews.filter.storeRuStore")
                                              : localized("admin.reviews.filter.storeAppStore");
}

QString title(AdminReviewStoreFilter filter) {
    // The filter is matched to a store by its raw text, so the two enums must spell the stores
    // alike; a text that is no store's gets the title for all.
    const auto store = fromRawValue<AdminReviewStore>(rawValue(filter));
    return store ? localizedTitle(*store) : localized("admin.reviews.filter.storeAll");
}

// These three members are among those of `AdminReview` too, under the same names, so a key can be
// formed from a review.
void AdminReviewKey::fields(Coder& c) {
    c.required("appKey", appKey);
    c.required("store", store);
    c.required("externalReviewId", externalReviewId);
}

void AdminReview::fields(Coder& c) {
    c.required("appKey", appKey);
    c.required("appDisplayName", appDisplayName);
    c.required("store", store);
    c.required("externalReviewId", externalReviewId);
    c.optional("storeAppId", storeAppId);
    c.optional("rating", rating);
    c.optional("title", title);
    c.optional("body", body);
    c.optional("reviewerNickname", reviewerNickname);
    c.optional("territory", territory);
    c.optional("createdDate", createdDate);
    c.optional("reviewUpdatedDate", reviewUpdatedDate);
    c.optional("reviewStatus", reviewStatus);
    c.optional("appVersion", appVersion);
    c.optional("isEdited", isEdited);
    c.optional("likeCount", likeCount);
    c.optional("dislikeCount", dislikeCount);
    c.optional("reviewLastChangedAt", reviewLastChangedAt);
    c.optional("responseLastChangedAt", responseLastChangedAt);
    c.optional("lastChangedAt", lastChangedAt);
}

void AdminReviewListItem::fields(Coder& c) {
    // Calls the base by its full name; a plain `fields(c)` would call this method again without
    // end.
    AdminReview::fields(c);
    c.required("id", id);
    c.required("hasResponse", hasResponse);
    c.optional("needsResponse", needsResponse);
    c.optional("isResponseOutdated", isResponseOutdated);
    c.required("hasAi", hasAi);
    c.required("hasDraft", hasDraft);
    c.optional("responseState", responseState);
    c.optional("responseStateGroup", responseStateGroup);
    c.optional("responseLastModifiedDate", responseLastModifiedDate);
    c.optional("sendStatus", sendStatus);
    c.optional("selectedVariantIndex", selectedVariantIndex);
    c.optional("reviewTextRu", reviewTextRu);
    c.optional("selectedVariantText", selectedVariantText);
}

void AdminReviewResponseSnapshot::fields(Coder& c) {
    c.required("responseId", responseId);
    c.optional("responseBody", responseBody);
    c.optional("state", state);
    c.optional("lastModifiedDate", lastModifiedDate);
    c.optional("raw", raw);
}

void AdminReviewDocumentDTO::fields(Coder& c) {
    // The base members lie flat beside these. `createdAt` here and the base's `createdDate` are
    // separate members and must not be mixed up.
    AdminReview::fields(c);
    c.optional("attributes", attributes);
    c.optional("rawReview", rawReview);
    c.optional("rawResponse", rawResponse);
    c.optional("reviewHash", reviewHash);
    c.optional("responseHash", responseHash);
    c.optional("responseFirstSeenAt", responseFirstSeenAt);
    c.optional("responseLastSeenAt", responseLastSeenAt);
    c.optional("firstSeenAt", firstSeenAt);
    c.optional("lastSeenAt", lastSeenAt);
    c.optional("syncedAt", syncedAt);
    c.optional("updatedAt", updatedAt);
    c.optional("createdAt", createdAt);
    c.optional("response", response);
}

void AdminReviewAIVariantDTO::fields(Coder& c) {
    c.required("textOriginal", textOriginal);
    c.required("textRu", textRu);
    c.optional("tone", tone);
}

void AdminReviewAIDTO::fields(Coder& c) {
    c.required("sourceHash", sourceHash);
    c.required("promptHash", promptHash);
    c.required("model", model);
    c.optional("generatedAt", generatedAt);
    c.optional("reviewLang", reviewLang);
    c.optional("reviewTextRu", reviewTextRu);
    c.optional("reviewType", reviewType);
    // May be missing while the variants are there: they can exist with none chosen.
    c.optional("selectedVariantIndex", selectedVariantIndex);
    c.required("replyVariants", replyVariants);
}

void AdminReviewDraftDTO::fields(Coder& c) {
    c.required("text", text);
    c.optional("updatedAt", updatedAt);
    c.optional("updatedBy", updatedBy);
}

void AdminReviewSendDTO::fields(Coder& c) {
    // The status alone is required: an entry may have no attempt, error or sent text yet.
    c.required("status", status);
    c.optional("lastAttemptAt", lastAttemptAt);
    c.optional("lastError", lastError);
    c.optional("sentText", sentText);
    c.optional("sentAt", sentAt);
}

// The three parts are independent: a draft may be there without an AI part or a sending.
void AdminReviewEnrichmentDTO::fields(Coder& c) {
    c.optional("ai", ai);
    c.optional("draft", draft);
    c.optional("send", send);
}

void AdminReviewDetailsDTO::fields(Coder& c) {
    c.required("review", review);
    c.optional("enrichment", enrichment);
}

void AdminReviewConfigDTO::fields(Coder& c) {
    c.required("appKey", appKey);
    c.required("store", store);
    c.required("promptExtra", promptExtra);
    c.optional("updatedAt", updatedAt);
    c.optional("updatedBy", updatedBy);
}

// All members are required, so a reply lacking one of the counts is an error, not a zero.
void AdminReviewEnrichResultDTO::fields(Coder& c) {
    c.required("runId", runId);
    c.required("source", source);
    c.required("requested", requested);
    c.required("queued", queued);
    c.required("replaced", replaced);
    c.required("skipped", skipped);
    c.required("chunkSize", chunkSize);
    c.required("chunks", chunks);
}

void AdminReviewSendBatchResultDTO::fields(Coder& c) {
    c.required("requested", requested);
    c.required("sent", sent);
    c.required("skipped", skipped);
    c.required("failed", failed);
}

void AdminReviewSendBatchResultDTO::SkippedItem::fields(Coder& c) {
    c.required("reviewId", reviewId);
    c.required("reason", reason);
}

void AdminReviewSendBatchResultDTO::FailedItem::fields(Coder& c) {
    // Named "error" where a skipped item has "reason", so the two cannot share one `fields`
    // method.
    c.required("reviewId", reviewId);
    c.required("error", error);
}
