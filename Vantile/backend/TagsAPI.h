/*
 * Declares how tags are searched or looked up by known keys. A search is paged and returns meta,
 * whereas a lookup names its tags outright and returns a plain list.
 */
#pragma once

#include "Vantile/backend/APIClient.h"
#include "Vantile/backend/V2Tag.h"

struct TagsAPI {
    struct SearchRequest {
        std::optional<QString> query;
        std::optional<bool> hidden;
        std::optional<V2ProjectType> projectType;
        qint64 limit = 0;
        std::optional<qint64> offset;
        QString lang;
        void fields(Coder& c);
    };
    /* The members are filled by position in getByIdentifiers, so keep their order. */
    struct GetByIdentifiersRequest {
        std::vector<qint64> identifiers;
        QString lang;
        std::optional<V2ProjectType> projectType;
        void fields(Coder& c);
    };
    /* Has the same shape as GetByIdentifiersRequest, but the keys are texts. It is filled by
       position too. */
    struct GetByIdsRequest {
        std::vector<QString> ids;
        QString lang;
        std::optional<V2ProjectType> projectType;
        void fields(Coder& c);
    };
    using Tags = std::vector<V2Tag>;

    APIClient client;

    Task<DataAndMeta<Tags>> search(const SearchRequest& request) const;
    Task<Tags> getByIdentifiers(const std::vector<qint64>& identifiers, const QString& lang,
                                std::optional<V2ProjectType> projectType = {}) const;
    Task<Tags> getByIds(const std::vector<QString>& ids, const QString& lang,
                        std::optional<V2ProjectType> projectType = {}) const;
};
