/*
 * Finds galleries on the backend by search or by id, through a client that it holds by value.
 */
#pragma once

#include "Vantile/backend/APIClient.h"
#include "Vantile/backend/V2Gallery.h"

struct GalleriesAPI {
    struct SearchRequest {
        std::optional<QString> query;
        QString lang;
        std::optional<V2ProjectType> projectType;
        std::optional<bool> published;
        std::optional<bool> test;
        /* Zero is only a starting value: limit and lang are sent with each search, so set both. */
        qint64 limit = 0;
        std::optional<qint64> offset;
        void fields(Coder& c);
    };
    /* Wraps the list because the body is a JSON object: {"ids": [...]}. */
    struct GetByIdsRequest {
        std::vector<QString> ids;
        void fields(Coder& c);
    };
    using Galleries = std::vector<V2Gallery>;

    APIClient client;

    Task<DataAndMeta<Galleries>> search(const SearchRequest& request) const;
    Task<Galleries> getByIds(const std::vector<QString>& ids) const;
};
