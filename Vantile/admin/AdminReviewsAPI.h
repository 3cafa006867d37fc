/*
 * Declares the calls for reading store reviews, having replies generated, choosing or drafting
 * one, and sending it, along with the extra prompt text kept per app and store. A request is
 * filled by the caller and passed to the method that posts it through client. Single reviews are
 * named by AdminReviewKey, while the batch and enrich requests take lists of keys. The struct
 * holds nothing but the client, so it can be made for one call and dropped.
 */
#pragma once

#include "Vantile/admin/AdminRequests.h"
#include "Vantile/admin/AdminReview.h"

// What people write about the app in the stores, and what it answers.
struct AdminReviewsAPI {
    struct EnrichFilterRequest {
        std::optional<QString> appKey;
        // A text and not an AdminReviewStore, because that enumeration has no value for "all".
        QString store; // also "all"
        std::optional<qint64> rating;
        QString answered; // "all", "answered", "unanswered"
        QString hasAi;    // "all", "yes", "no"
        std::optional<QString> reviewType;
        std::optional<QString> query;
        void fields(Coder& c);
    };
    struct SearchRequest {
        EnrichFilterRequest filter;
        std::optional<QString> responseOutdated; // "all", "yes", "no"
        std::optional<QString> responseStateGroup;
        // Sent even when the caller leaves it alone, and then as 0, so set it for each search. The
        // offset is optional and may stay unset.
        qint64 limit = 0;
        std::optional<qint64> offset;
        void fields(Coder& c);
    };
    struct RegenerateRequest {
        QString scope; // "all", "variants", "selected_variants"
        std::optional<std::vector<qint64>> variantIndexes;
        void fields(Coder& c);
    };
    struct EnrichRequest {
        // Reviews can be given by key or by filter. Both are optional and the types do not stop a
        // caller from setting both or neither.
        std::optional<std::vector<AdminReviewKey>> reviewKeys;
        std::optional<EnrichFilterRequest> filter;
        qint64 limit = 0;
        bool includeAnswered = false;
        bool force = false;
        QString mode; // "missing", "enrich", "regenerate"
        std::optional<RegenerateRequest> regenerate;
        qint64 variantCount = 0;
        std::optional<QString> reasoningEffort;
        void fields(Coder& c);
    };
    struct SendBatchRequest {
        std::vector<AdminReviewKey> reviewKeys;
        QString source; // "ai_selected", "ai_variant", "draft"
        std::optional<qint64> variantIndex;
        void fields(Coder& c);
    };
    using GetRequest = AdminReviewKey;
    struct SetSelectedVariantRequest {
        AdminReviewKey review;
        // A forgotten index is not noticed: it goes out as 0.
        qint64 variantIndex = 0;
        void fields(Coder& c);
    };
    struct UpdateDraftRequest {
        AdminReviewKey review;
        QString text;
        void fields(Coder& c);
    };
    struct SendResponseRequest {
        AdminReviewKey review;
        // The text travels in the request itself, whereas a batch names a source for its texts.
        QString responseText;
        void fields(Coder& c);
    };
    struct ConfigRequest {
        QString appKey;
        AdminReviewStore store = AdminReviewStore::appstore;
        void fields(Coder& c);
    };
    struct ConfigUpsertRequest {
        QString appKey;
        AdminReviewStore store = AdminReviewStore::appstore;
        QString promptExtra;
        void fields(Coder& c);
    };

    APIClient client;

    Task<DataAndMeta<std::vector<AdminReviewListItem>>> search(const SearchRequest& request) const;
    Task<AdminReviewDetailsDTO> get(const GetRequest& request) const;
    Task<AdminReviewEnrichResultDTO> enrich(const EnrichRequest& request) const;
    Task<> setSelectedVariant(const SetSelectedVariantRequest& request) const;
    Task<> updateDraft(const UpdateDraftRequest& request) const;
    Task<> sendResponse(const SendResponseRequest& request) const;
    Task<AdminReviewSendBatchResultDTO> sendResponseBatch(const SendBatchRequest& request) const;
    Task<AdminReviewConfigDTO> getConfig(const ConfigRequest& request) const;
    Task<> upsertConfig(const ConfigUpsertRequest& request) const;
};
