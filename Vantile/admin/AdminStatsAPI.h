#pragma once

#include "Vantile/backend/APIClient.h"
#include "Vantile/backend/ProjectsAPI.h"

// How the catalogue is used. Each family of reports has its records in a header of its own.
//
// Counts are doubles, as the backend sends them. Requests leave out what is not set. A row that may come without its
// own id has `id()` for lists, which then makes one of what else it tells.
struct AdminStatsAPI {
    enum class TimeRange { today, week, month, year, custom };
    friend constexpr auto rawTexts(TimeRange) { return std::array{"today", "week", "month", "year", "custom"}; }

    enum class Metric { downloads, favorites };
    friend constexpr auto rawTexts(Metric) { return std::array{"downloads", "favorites"}; }

    enum class TopQueriesMode { popular, recent };
    friend constexpr auto rawTexts(TopQueriesMode) { return std::array{"popular", "recent"}; }

    using DateRange = ProjectsAPI::DateRange;

    // The days that are counted.
    struct Period {
        TimeRange timeRange = TimeRange::today;
        std::optional<DateRange> dateRange = {}; // for TimeRange::custom
        void fields(Coder& c);
        bool operator==(const Period&) const = default;
    };
    // The projects that are counted. What is not set makes no difference.
    struct Filter {
        std::optional<qint64> tzOffsetMinutes; // where days begin; east of UTC is more
        std::optional<V2ProjectType> projectType;
        std::optional<V2ProjectPlatform> platform;
        std::optional<bool> includeTest;
        std::optional<bool> paid;
        void fields(Coder& c);
    };

    // The days that the backend has counted.
    struct TimeRangePayload {
        Date from;
        Date to;
        qint64 tzOffsetMinutes = 0;
        TimeRange mode = TimeRange::today;
        void fields(Coder& c);
        bool operator==(const TimeRangePayload&) const = default;
    };

    APIClient client;

    // AdminStatsReports.h
    struct TopProjectsRequest;
    struct TopProjectsResponse;
    Task<TopProjectsResponse> topProjects(const TopProjectsRequest& request) const;
    struct TrendingRequest;
    struct TrendingProjectsResponse;
    Task<TrendingProjectsResponse> trendingProjects(const TrendingRequest& request) const;
    struct TopTagsRequest;
    struct TopTagsResponse;
    Task<TopTagsResponse> topTags(const TopTagsRequest& request) const;
    struct LowPerformersRequest;
    struct LowPerformersResponse;
    Task<LowPerformersResponse> lowPerformers(const LowPerformersRequest& request) const;
    struct TaglessRequest;
    struct TaglessResponse;
    Task<TaglessResponse> tagless(const TaglessRequest& request) const;
    struct TopQueriesRequest;
    struct TopQueriesResponse;
    Task<TopQueriesResponse> topQueries(const TopQueriesRequest& request) const;
    struct SimilarQueriesRequest;
    struct SimilarQueriesResponse;
    Task<SimilarQueriesResponse> similarQueries(const SimilarQueriesRequest& request) const;

    // AdminStatsSummaries.h
    struct OverviewRequest;
    struct OverviewResponse;
    struct ContentSummaryRequest;
    struct ContentSummaryResponse;
    Task<ContentSummaryResponse> contentSummary(const ContentSummaryRequest& request) const;
    struct QualitySummaryRequest;
    struct QualitySummaryResponse;
    Task<QualitySummaryResponse> qualitySummary(const QualitySummaryRequest& request) const;
    struct SearchSummaryRequest;
    struct SearchSummaryResponse;
    Task<SearchSummaryResponse> searchSummary(const SearchSummaryRequest& request) const;

    // AdminStatsOperations.h
    struct BackgroundTaskErrorInfo;
    struct BackgroundTaskItem;
    struct QueueStatsResponse;
    struct OpsSummaryRequest;
    struct OpsSummaryResponse;
    Task<OpsSummaryResponse> opsSummary(const OpsSummaryRequest& request) const;

    // AdminStatsProject.h
    struct ProjectDetailRequest;
    struct ProjectDetailResponse;
    Task<ProjectDetailResponse> projectDetail(const ProjectDetailRequest& request) const;

private:
    // Of a date within an id: seconds since 1970.
    static QString secondsText(Date date);
};
