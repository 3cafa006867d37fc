/*
 * Describes the calls that search, pick and rank catalogue projects, as plain request structs and
 * methods that return tasks. A caller fills a struct, and its fields method names the members to a
 * Coder. The searches by text filter, color and source give the projects together with meta,
 * random gives the bare list, and updateRank gives two flags. Conditions are optionals, so a
 * caller leaves one out by not setting it.
 */
#pragma once

#include "Vantile/backend/APIClient.h"
#include "Vantile/backend/V2Project.h"

// The enumerators and the texts below keep the same order, so newest is second in both. A new case
// needs its text at the same place.
enum class V2SortType { popular, newest, favorites, vector };
constexpr auto rawTexts(V2SortType) {
    return std::array{"popular", "newest", "favorites", "vector"};
}

// Paired by position with its texts as well: month3 is the fifth enumerator and "month3" the fifth
// text.
enum class V2TimeFilter { all, today, week, month, month3, month6, year, custom };
constexpr auto rawTexts(V2TimeFilter) {
    return std::array{"all", "today", "week", "month", "month3", "month6", "year", "custom"};
}

// The projects of the catalogue.
struct ProjectsAPI {
    struct AspectRatioFilter {
        std::optional<double> target;
        std::optional<double> tolerance;
        std::optional<double> min;
        std::optional<double> max;
        void fields(Coder& c);
    };
    // Both ends are plain dates, so a range open at one end can't be expressed here; leave out the
    // whole dateRange instead.
    struct DateRange {
        Date from;
        Date to;
        void fields(Coder& c);
        bool operator==(const DateRange&) const = default;
    };
    // An unset list and an empty one are different states of these optionals, so set a list only
    // when it is meant as a condition.
    struct Filter {
        std::optional<std::vector<qint64>> tags;
        std::optional<std::vector<qint64>> combineTags;
        std::optional<std::vector<qint64>> excludeTags;
        std::optional<AspectRatioFilter> aspectRatio;
        std::optional<bool> paid;
        std::optional<V2TimeFilter> timeFilter;
        std::optional<DateRange> dateRange;
        std::optional<bool> published;
        void fields(Coder& c);
    };
    struct ColorTolerance {
        std::optional<double> h;
        std::optional<double> s;
        std::optional<double> v;
        void fields(Coder& c);
    };

    // limit has no unset state: a request that doesn't touch it holds 0, while an untouched offset
    // is absent.
    struct SearchRequest {
        std::optional<Filter> filter;
        std::optional<V2SortType> sort;
        std::optional<V2ProjectType> projectType;
        qint64 limit = 0;
        std::optional<qint64> offset;
        QString lang;
        void fields(Coder& c);
    };
    // Unlike SearchRequest this has no filter, sort or language; color is the one condition that
    // can't be left out.
    struct ColorSearchRequest {
        V2HSV color;
        std::optional<ColorTolerance> tolerance;
        std::optional<double> minWeight;
        std::optional<V2ProjectType> projectType;
        qint64 limit = 0;
        std::optional<qint64> offset;
        void fields(Coder& c);
    };
    struct SearchBySourceRequest {
        std::optional<QString> galleryId;
        std::optional<qint64> tagIdentifier;
        std::optional<V2ProjectType> projectType;
        qint64 limit = 0;
        std::optional<qint64> offset;
        std::optional<V2SortType> sort;
        void fields(Coder& c);
    };
    struct RandomRequest {
        qint64 limit = 0;
        std::optional<Filter> filter;
        std::optional<V2ProjectType> projectType;
        void fields(Coder& c);
    };
    struct UpdateRankRequest {
        QString projectId;
        QString userId;
        bool favorite = false;
        QString lang;
        void fields(Coder& c);
    };
    struct UpdateRankResponse {
        bool updated = false;
        bool dailyUpdated = false;
        void fields(Coder& c);
        bool operator==(const UpdateRankResponse&) const = default;
    };
    using Projects = std::vector<V2Project>;

    APIClient client;

    Task<DataAndMeta<Projects>> search(const SearchRequest& request) const;
    Task<DataAndMeta<Projects>> searchByColor(const ColorSearchRequest& request) const;
    // The projects of a gallery or tag.
    Task<DataAndMeta<Projects>> searchBySource(const SearchBySourceRequest& request) const;
    // Takes loose arguments where the searches take a struct. limit comes first because it has no
    // default.
    Task<Projects> random(qint64 limit, const std::optional<Filter>& filter = {},
                          std::optional<V2ProjectType> projectType = {}) const;
    // Counts a download or a new favourite.
    Task<UpdateRankResponse> updateRank(const UpdateRankRequest& request) const;
};
