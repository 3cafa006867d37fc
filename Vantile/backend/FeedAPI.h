#pragma once

#include "Vantile/backend/APIClient.h"
#include "Vantile/backend/V2FeedItem.h"

// The home feed: galleries and tags, each with a few projects.
struct FeedAPI {
    struct GetRequest {
        qint64 limit = 0;
        std::optional<qint64> offset;
        QString lang;
        std::optional<bool> test;
        std::optional<QString> configId;
        std::optional<V2ProjectType> projectType;
        std::optional<QString> userId;
        void fields(Coder& c);
    };

    APIClient client;

    Task<DataAndMeta<std::vector<V2FeedItem>>> get(const GetRequest& request) const;
};
