/*
 * Holds the records that the admin console exchanges with the backend about store reviews.
 * AdminReview carries what a listed and a stored review share; the list item and the document
 * derive from it and add their own part. A search yields list items, key() turns one into the name
 * that later calls take, and the details answer joins the document with what was generated,
 * drafted and sent for it. The records are plain values: fields() hands their members to a Coder,
 * and the defaulted comparisons go member by member, so a new member counts in equality at once
 * but must be added to fields() by hand.
 */
#pragma once

#include "platform/foundation/Date.h"
#include "platform/foundation/RawValue.h"
#include "platform/foundation/Value.h"

#include <vector>

// A declaration is enough, as the records take a Coder only by reference.
class Coder;

enum class AdminReviewStore { appstore, rustore };
// The texts stand in the order of the enumerators, appstore at 0 and rustore at 1. Add or move
// both together, or a store gets the text of another.
constexpr auto rawTexts(AdminReviewStore) {
    return std::array{"appstore", "rustore"};
}
QString localizedTitle(AdminReviewStore store);

// The extra first entry shifts the numbers: appstore is 0 in AdminReviewStore but 1 here. Convert
// between the two by name, not by a cast.
enum class AdminReviewStoreFilter { all, appstore, rustore };
constexpr auto rawTexts(AdminReviewStoreFilter) {
    return std::array{"all", "appstore", "rustore"};
}
// Inside AdminReview and what derives from it, the plain name title means the review's own field
// and hides this function; call it there as ::title.
QString title(AdminReviewStoreFilter filter);

// Names a review in all calls.
struct AdminReviewKey {
    QString appKey;
    AdminReviewStore store = AdminReviewStore::appstore;
    QString externalReviewId;

    void fields(Coder& c);
    // Compares in the order of declaration: app, then store, then review id. So {"a", rustore,
    // "1"} comes before {"b", appstore, "0"}. Moving the members changes how keys sort. It also
    // brings ==, so keys can serve in ordered containers.
    std::strong_ordering operator<=>(const AdminReviewKey&) const = default;
};

// What the list and the stored review both tell.
struct AdminReview {
    QString appKey;
    QString appDisplayName;
    AdminReviewStore store = AdminReviewStore::appstore;
    QString externalReviewId;
    std::optional<QString> storeAppId;
    std::optional<qint64> rating;
    std::optional<QString> title;
    std::optional<QString> body;
    std::optional<QString> reviewerNickname;
    std::optional<QString> territory;
    std::optional<Date> createdDate;
    std::optional<Date> reviewUpdatedDate;
    std::optional<QString> reviewStatus;
    std::optional<QString> appVersion;
    std::optional<bool> isEdited;
    std::optional<qint64> likeCount;
    std::optional<qint64> dislikeCount;
    std::optional<Date> reviewLastChangedAt;
    std::optional<Date> responseLastChangedAt;
    std::optional<Date> lastChangedAt;

    // Fills the key by position. Both outer members are QStrings, so swapping them in
    // AdminReviewKey would still compile here and exchange app and review id.
    AdminReviewKey key() const { return {appKey, store, externalReviewId}; }

    void fields(Coder& c);
    bool operator==(const AdminReview&) const = default;
};

// fields() is not virtual and hides the one of AdminReview. Called through an AdminReview
// reference, it codes the shared part alone. The same holds for AdminReviewDocumentDTO.
struct AdminReviewListItem : AdminReview {
    QString id;
    bool hasResponse = false;
    // Three states: unknown, no and yes. Testing the optional itself tells only whether a value
    // came, so a present false passes an if; compare with true instead.
    std::optional<bool> needsResponse;
    std::optional<bool> isResponseOutdated;
    bool hasAi = false;
    bool hasDraft = false;
    std::optional<QString> responseState;
    std::optional<QString> responseStateGroup;
    std::optional<Date> responseLastModifiedDate;
    std::optional<QString> sendStatus;
    std::optional<qint64> selectedVariantIndex;
    std::optional<QString> reviewTextRu;
    std::optional<QString> selectedVariantText;

    void fields(Coder& c);
    bool operator==(const AdminReviewListItem&) const = default;
};

struct AdminReviewResponseSnapshot {
    QString responseId;
    std::optional<QString> responseBody;
    std::optional<QString> state;
    std::optional<Date> lastModifiedDate;
    std::optional<JSONValue> raw;

    void fields(Coder& c);
    bool operator==(const AdminReviewResponseSnapshot&) const = default;
};

struct AdminReviewDocumentDTO : AdminReview {
    std::optional<JSONValue> attributes;
    std::optional<JSONValue> rawReview;
    std::optional<JSONValue> rawResponse;
    std::optional<QString> reviewHash;
    std::optional<QString> responseHash;
    std::optional<Date> responseFirstSeenAt;
    std::optional<Date> responseLastSeenAt;
    std::optional<Date> firstSeenAt;
    std::optional<Date> lastSeenAt;
    std::optional<Date> syncedAt;
    std::optional<Date> updatedAt;
    std::optional<Date> createdAt;
    std::optional<AdminReviewResponseSnapshot> response;

    void fields(Coder& c);
    bool operator==(const AdminReviewDocumentDTO&) const = default;
};

struct AdminReviewAIVariantDTO {
    QString textOriginal;
    QString textRu;
    std::optional<QString> tone;

    void fields(Coder& c);
    bool operator==(const AdminReviewAIVariantDTO&) const = default;
};

struct AdminReviewAIDTO {
    QString sourceHash;
    QString promptHash;
    QString model;
    std::optional<Date> generatedAt;
    std::optional<QString> reviewLang;
    std::optional<QString> reviewTextRu;
    std::optional<QString> reviewType;
    // To use it as a position in replyVariants, check both ends first: with two variants only 0
    // and 1 fit, and the type also allows -1, which turns into a huge number when compared with
    // the unsigned size().
    std::optional<qint64> selectedVariantIndex; // as it came: it may lie outside the list
    std::vector<AdminReviewAIVariantDTO> replyVariants;

    void fields(Coder& c);
    bool operator==(const AdminReviewAIDTO&) const = default;
};

struct AdminReviewDraftDTO {
    QString text;
    std::optional<Date> updatedAt;
    std::optional<QString> updatedBy;

    void fields(Coder& c);
    bool operator==(const AdminReviewDraftDTO&) const = default;
};

struct AdminReviewSendDTO {
    QString status;
    std::optional<Date> lastAttemptAt;
    std::optional<QString> lastError;
    std::optional<QString> sentText;
    std::optional<Date> sentAt;

    void fields(Coder& c);
    bool operator==(const AdminReviewSendDTO&) const = default;
};

// The parts come independently, so a draft can be there without generated replies. Check each
// before reading it.
struct AdminReviewEnrichmentDTO {
    std::optional<AdminReviewAIDTO> ai;
    std::optional<AdminReviewDraftDTO> draft;
    std::optional<AdminReviewSendDTO> send;

    void fields(Coder& c);
    bool operator==(const AdminReviewEnrichmentDTO&) const = default;
};

struct AdminReviewDetailsDTO {
    AdminReviewDocumentDTO review;
    // Absent is not equal to present with all three parts empty, though both have nothing to show.
    std::optional<AdminReviewEnrichmentDTO> enrichment;

    void fields(Coder& c);
    bool operator==(const AdminReviewDetailsDTO&) const = default;
};

struct AdminReviewConfigDTO {
    QString appKey;
    AdminReviewStore store = AdminReviewStore::appstore;
    QString promptExtra;
    std::optional<Date> updatedAt;
    std::optional<QString> updatedBy;

    void fields(Coder& c);
    bool operator==(const AdminReviewConfigDTO&) const = default;
};

struct AdminReviewEnrichResultDTO {
    QString runId;
    QString source;
    qint64 requested = 0;
    qint64 queued = 0;
    qint64 replaced = 0;
    qint64 skipped = 0;
    qint64 chunkSize = 0;
    qint64 chunks = 0;

    void fields(Coder& c);
    bool operator==(const AdminReviewEnrichResultDTO&) const = default;
};

struct AdminReviewSendBatchResultDTO {
    // The items name a review by one text and not by an AdminReviewKey, so app and store cannot be
    // read from them.
    struct SkippedItem {
        QString reviewId;
        QString reason;
        void fields(Coder& c);
        bool operator==(const SkippedItem&) const = default;
    };
    struct FailedItem {
        QString reviewId;
        QString error;
        void fields(Coder& c);
        bool operator==(const FailedItem&) const = default;
    };

    qint64 requested = 0;
    qint64 sent = 0;
    std::vector<SkippedItem> skipped;
    std::vector<FailedItem> failed;

    void fields(Coder& c);
    bool operator==(const AdminReviewSendBatchResultDTO&) const = default;
};
