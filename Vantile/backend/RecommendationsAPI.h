/*
 * Declares the feed of projects for one user: the caller fills a FeedRequest and feed sends it
 * through client, returning projects and meta.
 */
#pragma once

#include "Vantile/backend/APIClient.h"
#include "Vantile/backend/V2Project.h"

struct RecommendationsAPI {
    struct FeedRequest {
        QString userId;
        std::optional<V2ProjectType> projectType;
        std::optional<double> minScore;
        qint64 limit = 0;
        std::optional<qint64> offset;
        void fields(Coder& c);
    };

    APIClient client;

    Task<DataAndMeta<std::vector<V2Project>>> feed(const FeedRequest& request) const;
};
