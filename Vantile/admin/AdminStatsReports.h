/*
 * Declares the question and answer for each ranked list, nested in AdminStatsAPI. Requests hold
 * their choices as optionals, some of them grouped in the shared Period and Filter; responses hold
 * the items plus whatever range, window or total belongs to them. The response types can be
 * compared, while the requests have no operator==. TopQueriesResponse has to stay ahead of
 * SimilarQueriesResponse, which reuses its Item.
 */
#pragma once

#include "Vantile/admin/AdminStatsAPI.h"

// The ranked lists of projects, tags and searches.

struct AdminStatsAPI::TopProjectsRequest {
    // Starts at downloads, so ranking by another metric has to be asked for explicitly.
    Metric metric = Metric::downloads;
    Period period;
    // A nested struct in C++ but not in what is sent, where its members sit level with metric and
    // lang.
    Filter filter;
    std::optional<QString> lang;
    std::optional<qint64> limit;

    void fields(Coder& c);
};

struct AdminStatsAPI::TopProjectsResponse {
    // Several responses define their own Item. They are unrelated types despite the shared name,
    // so a function taking one does not accept another.
    struct Item {
        QString projectId;
        double metric = 0;
        double downloads = 0;
        double favorites = 0;
        std::optional<double> langDownloads;
        std::optional<double> langFavorites;
        V2Project project;
        void fields(Coder& c);
        bool operator==(const Item&) const = default;
    };

    TimeRangePayload timeRange;
    std::vector<Item> items;

    void fields(Coder& c);
    bool operator==(const TopProjectsResponse&) const = default;
};

struct AdminStatsAPI::TrendingRequest {
    Metric metric = Metric::downloads;
    Filter filter;
    std::optional<QString> lang;
    std::optional<qint64> newSinceDays;
    std::optional<qint64> windowDays;
    // Unset leaves the key optional to the Coder, while 0 is a real value. Do not use 0 to mean no
    // preference.
    std::optional<qint64> minRecent;
    std::optional<qint64> limit;

    void fields(Coder& c);
};

struct AdminStatsAPI::TrendingProjectsResponse {
    struct Windows {
        DateRange recent;
        DateRange previous;
        // Required alongside the two ranges, because their days can be read correctly only with
        // the offset they were cut by.
        qint64 tzOffsetMinutes = 0;
        qint64 windowDays = 0;
        qint64 newSinceDays = 0;
        void fields(Coder& c);
        bool operator==(const Windows&) const = default;
    };
    struct Item {
        QString projectId;
        // Recent and previous are doubles, so a caller can form ratios without casting but must
        // still handle a previous of 0.
        double recent = 0;
        double previous = 0;
        double delta = 0;
        double ratio = 0;
        double score = 0;
        V2Project project;
        void fields(Coder& c);
        bool operator==(const Item&) const = default;
    };

    Date asOf;
    Windows windows;
    std::vector<Item> items;

    void fields(Coder& c);
    bool operator==(const TrendingProjectsResponse&) const = default;
};

struct AdminStatsAPI::TopTagsRequest {
    Metric metric = Metric::downloads;
    Period period;
    Filter filter;
    std::optional<QString> lang;
    // An unset list and an empty list compare as different, although both exclude no tag by
    // content.
    std::optional<std::vector<qint64>> excludeTagIds;
    std::optional<qint64> limit;

    void fields(Coder& c);
};

struct AdminStatsAPI::TopTagsResponse {
    struct Item {
        qint64 tagId = 0;
        double metric = 0;
        double downloads = 0;
        double favorites = 0;
        std::optional<double> langDownloads;
        std::optional<double> langFavorites;
        qint64 uniqueProjects = 0;
        // Held as a general JSONValue rather than a struct, so its contents have no compile-time
        // checks and callers must inspect the value before using it.
        std::optional<JSONValue> tag;
        void fields(Coder& c);
        bool operator==(const Item&) const = default;
    };

    TimeRangePayload timeRange;
    std::vector<Item> items;

    void fields(Coder& c);
    bool operator==(const TopTagsResponse&) const = default;
};

struct AdminStatsAPI::LowPerformersRequest {
    Filter filter;
    std::optional<qint64> minAgeDays;
    std::optional<qint64> windowDays;
    // The two maximums are separate optionals, so one can be set without the other.
    std::optional<qint64> maxDownloads;
    std::optional<qint64> maxFavorites;
    std::optional<qint64> limit;
    std::optional<qint64> offset;

    void fields(Coder& c);
};

struct AdminStatsAPI::LowPerformersResponse {
    // One window instead of the pair used for trends, carrying its length in days as well as its
    // ends. Nothing here keeps windowDays consistent with from and to if a copy is edited.
    struct Window {
        Date from;
        Date to;
        qint64 tzOffsetMinutes = 0;
        qint64 windowDays = 0;
        void fields(Coder& c);
        bool operator==(const Window&) const = default;
    };
    struct Item {
        QString projectId;
        double downloads = 0;
        double favorites = 0;
        std::optional<Date> publishedAt;
        V2Project project;
        void fields(Coder& c);
        bool operator==(const Item&) const = default;
    };

    Date asOf;
    Window window;
    std::vector<Item> items;
    // Zero until filled, so a new response looks just like one with no matches.
    qint64 total = 0;

    void fields(Coder& c);
    bool operator==(const LowPerformersResponse&) const = default;
};

// Spells out its filters one by one, so code that prepares a Filter for the other lists has to
// copy the values across.
struct AdminStatsAPI::TaglessRequest {
    std::optional<V2ProjectType> projectType;
    std::optional<V2ProjectPlatform> platform;
    std::optional<bool> includeTest;
    std::optional<bool> paid;
    std::optional<qint64> minAgeDays;
    std::optional<qint64> limit;
    std::optional<qint64> offset;

    void fields(Coder& c);
};

struct AdminStatsAPI::TaglessResponse {
    // Holds projects directly, without an Item around them, because no figures accompany them.
    std::vector<V2Project> items;
    qint64 total = 0;

    void fields(Coder& c);
    bool operator==(const TaglessResponse&) const = default;
};

struct AdminStatsAPI::TopQueriesRequest {
    std::optional<TopQueriesMode> mode;
    std::optional<qint64> limit;

    void fields(Coder& c);
};

struct AdminStatsAPI::TopQueriesResponse {
    struct Item {
        QString query;
        QString normalizedQuery;
        double hitCount = 0;
        std::optional<Date> lastHitAt;
        QString modelName;
        // Reported per item along with modelName, so entries in the same list need not share
        // either value.
        qint64 dimension = 0;
        void fields(Coder& c);
        bool operator==(const Item&) const = default;
    };

    std::vector<Item> items;

    void fields(Coder& c);
    bool operator==(const TopQueriesResponse&) const = default;
};

struct AdminStatsAPI::SimilarQueriesRequest {
    // The sole required input; the other two merely limit the search and may stay unset.
    QString query;
    std::optional<qint64> limit;
    std::optional<qint64> maxCandidates;

    void fields(Coder& c);
};

struct AdminStatsAPI::SimilarQueriesResponse {
    using Base = TopQueriesResponse::Item;
    // Adds score but has no modelName or dimension, so it cannot stand in for the base type. Read
    // those two from base.
    struct Item {
        QString query;
        QString normalizedQuery;
        double score = 0;
        double hitCount = 0;
        std::optional<Date> lastHitAt;
        void fields(Coder& c);
        bool operator==(const Item&) const = default;
    };

    // The query the items were compared with, complete with its own hit count, so it need not be
    // looked up in the list.
    Base base;
    std::vector<Item> items;

    void fields(Coder& c);
    bool operator==(const SimilarQueriesResponse&) const = default;
};
