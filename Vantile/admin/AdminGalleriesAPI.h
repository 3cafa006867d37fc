/*
 * Declares what the admin calls for galleries take and give back. A `Selection` is part of both
 * `UpsertRequest` and `PreviewRequest`; the first serves creating and updating alike, so its own
 * members are optional, and the second asks for projects without naming a stored gallery. Calls
 * that take an id or a batch use the request types shared with other admin groups.
 */
#pragma once

#include "Vantile/admin/AdminRequests.h"
#include "Vantile/backend/ProjectsAPI.h"

#include <map>
struct AdminGalleriesAPI {
    using DateRange = ProjectsAPI::DateRange;
    using AutoTranslateRequest = AdminAutoTranslateRequest;
    using BatchRequest = AdminBatchRequest;

    // Which projects a gallery shows.
    struct Selection {
        std::optional<std::vector<qint64>> filterTags;
        std::optional<std::vector<qint64>> combineTags;
        std::optional<std::vector<QString>> projectIds;
        std::optional<V2SortType> projectSort;
        std::optional<QString> filterMode;
        std::optional<QString> vectorQuery;
        std::optional<double> similarityThreshold;
        std::optional<V2TimeFilter> timeFilter;
        std::optional<DateRange> dateRange;
        std::optional<bool> favorite;
        std::optional<bool> test;
        void fields(Coder& c);
    };
    struct UpsertRequest {
        // Optional because a new gallery may have none; `changesSince` keeps it in an update even
        // when it is the same.
        std::optional<QString> id;
        std::optional<V2ProjectType> projectType;
        std::optional<QString> name;
        std::optional<std::map<QString, QString>> translations;
        std::optional<QString> emoji;
        std::optional<bool> pin;
        std::optional<bool> published;
        std::optional<QString> author;
        std::optional<QString> authorUrl;
        // A plain member, but written flat into the request's own JSON.
        Selection selection;
        void fields(Coder& c);
    };
    struct PreviewRequest {
        V2ProjectType projectType = V2ProjectType::template_;
        Selection selection;
        // Written even when left at 0, as it is a required member.
        qint64 limit = 0;
        std::optional<qint64> offset;
        void fields(Coder& c);
    };

    APIClient client;

    Task<JSONValue> create(const UpsertRequest& request) const;
    // As it was before: only what is different goes out.
    Task<JSONValue> update(const UpsertRequest& request, const std::optional<UpsertRequest>& before = {}) const;
    Task<> delete_(const QString& id) const;
    // The projects that a gallery would show.
    Task<DataAndMeta<std::vector<V2Project>>> preview(const PreviewRequest& request) const;
    Task<JSONValue> autoTranslate(const AutoTranslateRequest& request) const;
    Task<JSONValue> retranslate(const BatchRequest& request) const;
    Task<JSONValue> reembed(const BatchRequest& request) const;
};
