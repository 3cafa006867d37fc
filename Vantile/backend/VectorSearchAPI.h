/*
 * Describes a search by closeness: two request types, one response type and the client that
 * carries them. A caller fills in a request, passes it to the matching method and awaits scored
 * projects together with the answer's meta data. Further pages are asked for with the request's
 * offset.
 */
#pragma once

#include "Vantile/backend/ProjectsAPI.h"
#include "platform/foundation/TolerantList.h"

// Finds projects that are close to a text, to another project or to a person's taste.
struct VectorSearchAPI {
    // What to search near is given by the text, the project id or the vector; the type and aspect
    // ratio are further conditions.
    struct SemanticRequest {
        std::optional<QString> query;
        std::optional<QString> projectId;
        std::optional<std::vector<double>> userVector;
        std::optional<V2ProjectType> projectType;
        std::optional<ProjectsAPI::AspectRatioFilter> aspectRatio;
        // Required when coded, so set it: the initial 0 would be sent as it is.
        qint64 limit = 0;
        std::optional<qint64> offset;
        void fields(Coder& c);
    };
    struct SimilarRequest {
        QString projectId;
        qint64 limit = 0;
        std::optional<qint64> offset;
        // Sent with every request, as false unless the caller sets it.
        bool published = false;
        std::optional<double> minScore;
        std::optional<V2ProjectType> projectType;
        std::optional<ProjectsAPI::AspectRatioFilter> aspectRatio;
        void fields(Coder& c);
    };

    // Mirrors V2Project with a score added, but has no test, publishedAt, scheduledAt, rank or
    // rankFavorite. It is a separate type, so a key added to V2Project must be added here too if
    // search results need it.
    struct ProjectWithScore {
        QString id;
        double score = 0;
        std::optional<bool> paid;
        std::optional<std::vector<qint64>> tags;
        std::optional<QString> imageUrl;
        std::optional<QString> previewUrl;
        std::optional<QString> projectUrl;
        std::optional<QString> blurhash;
        std::optional<qint64> width;
        std::optional<qint64> height;
        std::optional<V2ProjectBinaryMap> projectFiles;
        std::optional<std::vector<V2ProjectPlatform>> availablePlatforms;
        std::optional<bool> published;
        std::optional<QString> author;
        std::optional<QString> authorUrl;
        std::optional<std::vector<V2HSV>> keyColors;
        std::optional<V2ProjectType> projectType;
        std::optional<Date> createdAt;
        std::optional<Date> updatedAt;
        void fields(Coder& c);
        bool operator==(const ProjectWithScore&) const = default;
    };
    // Shared by both searches; threshold and sourceProjectId are set only when the answer has
    // them.
    struct SemanticResponse {
        TolerantList<ProjectWithScore> items;
        qint64 total = 0;
        bool hasMore = false;
        std::optional<double> threshold;
        std::optional<QString> sourceProjectId;
        void fields(Coder& c);
        bool operator==(const SemanticResponse&) const = default;
    };

    // Held by value, and used by both searches.
    APIClient client;

    Task<DataAndMeta<SemanticResponse>> semantic(const SemanticRequest& request) const;
    Task<DataAndMeta<SemanticResponse>> similar(const SimilarRequest& request) const;
};
