/*
 * Holds the data that goes to and from the backend for four admin summaries: overview, content,
 * quality and search. Each has a request, made up mostly of optional settings, and a reply whose
 * nested structs follow the nested objects of the message. The overview types come first because
 * the content reply and the quality types use parts of them by value. Replies can be compared as a
 * whole or part by part, since their nested types have a comparison too.
 */
#pragma once

#include "Vantile/admin/AdminStatsReports.h"

// What the dashboard shows of the catalogue and its search.

struct AdminStatsAPI::OverviewRequest {
    // QualitySummaryRequest uses this type as well, so both summaries take the same rules. The
    // outer optionals say whether a rule is given at all, the inner ones whether a single limit
    // is. A lowPerformers that is present with all its limits empty is therefore not equal to an
    // absent one.
    struct QualityRules {
        struct LowPerformers {
            std::optional<qint64> minAgeDays;
            std::optional<qint64> windowDays;
            std::optional<qint64> maxDownloads;
            std::optional<qint64> maxFavorites;
            void fields(Coder& c);
            bool operator==(const LowPerformers&) const = default;
        };
        struct Tagless {
            std::optional<qint64> minAgeDays;
            void fields(Coder& c);
            bool operator==(const Tagless&) const = default;
        };

        std::optional<LowPerformers> lowPerformers;
        std::optional<Tagless> tagless;
        void fields(Coder& c);
        bool operator==(const QualityRules&) const = default;
    };

    // Period and filter are not optional, so a request has both even if the caller sets nothing.
    Period period;
    Filter filter;
    std::optional<qint64> topLimit;
    std::optional<TopQueriesMode> queryMode;
    std::optional<QualityRules> qualityRules;

    // Not const, although sending only reads the members, because the same method fills them when
    // decoding.
    void fields(Coder& c);
};

struct AdminStatsAPI::OverviewResponse {
    struct AppliedFilters {
        TimeRangePayload timeRange;
        // template is a C++ keyword, hence the underscore. The value is only a start until
        // decoding replaces it.
        V2ProjectType projectType = V2ProjectType::template_;
        bool includeTest = false;
        std::optional<bool> paid;
        void fields(Coder& c);
        bool operator==(const AppliedFilters&) const = default;
    };
    // Comparison of the doubles is exact, without a tolerance, so the smallest difference in
    // deltaPct makes two deltas unequal.
    struct MetricDelta {
        double current = 0;
        double previous = 0;
        double delta = 0;
        double deltaPct = 0;
        void fields(Coder& c);
        bool operator==(const MetricDelta&) const = default;
    };
    struct KPIs {
        MetricDelta downloads;
        MetricDelta favorites;
        double publishedProjects = 0;
        double activeProjects = 0;
        void fields(Coder& c);
        bool operator==(const KPIs&) const = default;
    };
    struct DailyPoint {
        Date date;
        double downloads = 0;
        double favorites = 0;
        void fields(Coder& c);
        bool operator==(const DailyPoint&) const = default;
    };
    struct Series {
        std::vector<DailyPoint> daily;
        void fields(Coder& c);
        bool operator==(const Series&) const = default;
    };
    // The rows use the item types of the single reports, so code that shows a report's row can
    // show these too.
    struct Highlights {
        std::vector<TopProjectsResponse::Item> topProjects;
        std::vector<TopTagsResponse::Item> topTags;
        std::vector<TopQueriesResponse::Item> topQueries;
        void fields(Coder& c);
        bool operator==(const Highlights&) const = default;
    };
    struct Quality {
        double lowPerformerCount = 0;
        double taglessCount = 0;
        void fields(Coder& c);
        bool operator==(const Quality&) const = default;
    };

    Date generatedAt;
    AppliedFilters appliedFilters;
    KPIs kpis;
    Series series;
    Highlights highlights;
    Quality quality;

    void fields(Coder& c);
    // generatedAt takes part in this, so two replies with the same figures but different times are
    // unequal. To learn whether the figures changed, compare kpis, series or another part alone.
    bool operator==(const OverviewResponse&) const = default;
};

struct AdminStatsAPI::ContentSummaryRequest {
    Period period;
    Filter filter;
    // Empty is not the same as 0: an empty limit gives no number, while 0 is a number like any
    // other.
    std::optional<qint64> topLimit;
    std::optional<qint64> trendingLimit;
    std::optional<qint64> tagLimit;
    std::optional<qint64> recentDays;

    void fields(Coder& c);
};

struct AdminStatsAPI::ContentSummaryResponse {
    // Everything starts at zero, so an object that was not decoded looks just like an empty
    // catalogue.
    struct Inventory {
        double totalProjects = 0;
        double publishedProjects = 0;
        double activeProjects = 0;
        double newPublishedProjects = 0;
        double scheduledProjects = 0;
        double overdueScheduledProjects = 0;
        double paidProjects = 0;
        double freeProjects = 0;
        double withPreviewProjects = 0;
        double withoutPreviewProjects = 0;
        void fields(Coder& c);
        bool operator==(const Inventory&) const = default;
    };
    struct Highlights {
        std::vector<TopProjectsResponse::Item> topProjects;
        std::vector<TrendingProjectsResponse::Item> trendingProjects;
        std::vector<TopTagsResponse::Item> topTags;
        std::vector<V2Project> latestPublished;
        void fields(Coder& c);
        bool operator==(const Highlights&) const = default;
    };

    Date generatedAt;
    // These types are shared with the overview. A member added to one of them, with its key,
    // becomes part of both replies.
    OverviewResponse::AppliedFilters appliedFilters;
    OverviewResponse::KPIs kpis;
    OverviewResponse::Series series;
    Inventory inventory;
    Highlights highlights;
    OverviewResponse::Quality quality;

    void fields(Coder& c);
    bool operator==(const ContentSummaryResponse&) const = default;
};

struct AdminStatsAPI::QualitySummaryRequest {
    Filter filter;
    std::optional<qint64> sampleLimit;
    std::optional<OverviewRequest::QualityRules> qualityRules;

    void fields(Coder& c);
};

struct AdminStatsAPI::QualitySummaryResponse {
    // Has the overview's filters without timeRange, since the quality request has no period. Using
    // the overview's type instead would make its required timeRange part of this reply.
    struct AppliedFilters {
        V2ProjectType projectType = V2ProjectType::template_;
        bool includeTest = false;
        std::optional<bool> paid;
        void fields(Coder& c);
        bool operator==(const AppliedFilters&) const = default;
    };
    struct Rules {
        // Plain members where QualityRules has optionals: the reply holds both rules, while their
        // single limits may still be empty.
        OverviewRequest::QualityRules::LowPerformers lowPerformers;
        OverviewRequest::QualityRules::Tagless tagless;
        void fields(Coder& c);
        bool operator==(const Rules&) const = default;
    };
    struct Counts {
        double lowPerformers = 0;
        double tagless = 0;
        double missingPreview = 0;
        double missingAuthor = 0;
        double overdueScheduled = 0;
        void fields(Coder& c);
        bool operator==(const Counts&) const = default;
    };
    struct Samples {
        // Low performers have an item type of their own; the other four lists hold whole projects,
        // so they can share one way of being shown.
        std::vector<LowPerformersResponse::Item> lowPerformers;
        std::vector<V2Project> tagless;
        std::vector<V2Project> missingPreview;
        std::vector<V2Project> missingAuthor;
        std::vector<V2Project> overdueScheduled;
        void fields(Coder& c);
        bool operator==(const Samples&) const = default;
    };

    Date generatedAt;
    AppliedFilters appliedFilters;
    Rules rules;
    Counts counts;
    Samples samples;

    void fields(Coder& c);
    bool operator==(const QualitySummaryResponse&) const = default;
};

struct AdminStatsAPI::SearchSummaryRequest {
    std::optional<qint64> popularLimit;
    std::optional<qint64> recentLimit;
    std::optional<qint64> modelLimit;
    std::optional<qint64> recentDays;

    void fields(Coder& c);
};

struct AdminStatsAPI::SearchSummaryResponse {
    struct Window {
        Date from;
        Date to;
        // Not optional, unlike in the request: the reply states the number of days even if the
        // caller left it out.
        qint64 recentDays = 0;
        void fields(Coder& c);
        bool operator==(const Window&) const = default;
    };
    struct Cache {
        double totalQueries = 0;
        double totalHits = 0;
        double queriesTouchedRecently = 0;
        double newQueriesRecently = 0;
        // Stays empty when no date was given, so a view can leave it out instead of showing a
        // made-up time.
        std::optional<Date> latestHitAt;
        void fields(Coder& c);
        bool operator==(const Cache&) const = default;
    };
    struct ModelBreakdownItem {
        QString modelName;
        qint64 dimension = 0;
        double queries = 0;
        double totalHits = 0;
        std::optional<Date> latestHitAt;
        // Follows modelName and dimension, so two entries that agree in both have the same id. Ask
        // for it after decoding; on an untouched item it gives "-0".
        QString id() const;
        void fields(Coder& c);
        bool operator==(const ModelBreakdownItem&) const = default;
    };
    struct Highlights {
        // Both lists have the same type, so swapping them would still compile; only the member
        // names keep them apart.
        std::vector<TopQueriesResponse::Item> popular;
        std::vector<TopQueriesResponse::Item> recent;
        void fields(Coder& c);
        bool operator==(const Highlights&) const = default;
    };

    Date generatedAt;
    Window window;
    Cache cache;
    std::vector<ModelBreakdownItem> modelBreakdown;
    Highlights highlights;

    void fields(Coder& c);
    bool operator==(const SearchSummaryResponse&) const = default;
};
