/*
 * Holds a catalogue search as plain data: paging, text and language at the top, with conditions on
 * content and on time in two nested groups. Both groups are optional and so are their members,
 * which lets a search without conditions carry neither.
 */
#pragma once

#include "Vantile/backend/TemplateProject.h"
#include "platform/foundation/Date.h"

struct AspectRatioFilterOptions {
    std::optional<double> target;
    std::optional<double> tolerance;
    std::optional<double> min;
    std::optional<double> max;

    void fields(Coder& c);
};

// Tags appear both as numbers and as texts here: tagIdentifiers holds qint64 values and tagIds
// holds QString, so the two lists can't be exchanged.
struct FilterOptions {
    std::optional<std::vector<qint64>> tagIdentifiers;
    std::optional<std::vector<QString>> tagIds;
    std::optional<std::vector<qint64>> tagFilterIds;
    std::optional<std::vector<QString>> projectIds;
    std::optional<std::vector<qint64>> combineTags;
    std::optional<std::vector<qint64>> filterTags;
    std::optional<AspectRatioFilterOptions> aspectRatio;
    std::optional<bool> notEmpty;
    std::optional<bool> randomInfinityProjects;
    std::optional<ColorHSV> hsv;
    std::optional<bool> noFeed;

    void fields(Coder& c);
};

struct TimeOptions {
    std::optional<QString> timeFilter;
    // A list of dates, not a pair, so the type itself sets no count or order.
    std::optional<std::vector<Date>> timeCustomFilter;
    std::optional<bool> timeFavoriteSort;

    void fields(Coder& c);
};

// One search of the catalogue, as a screen asks for it.
struct SearchModel {
    qint64 offset = 0;
    qint64 limit = 0;
    std::optional<QString> query;
    QString lang;
    std::optional<QString> sort;
    std::optional<bool> published;
    std::optional<bool> full;
    std::optional<bool> test;
    std::optional<FilterOptions> filterOptions;
    std::optional<TimeOptions> timeOptions;

    void fields(Coder& c);
};
