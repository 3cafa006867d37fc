#pragma once

#include "Vantile/admin/AdminStatsSummaries.h"
#include "Vantile/console/AdminParts.h"

// What screens of numbers are built from: cards that each answer one question.

struct StatsCardStyle {
    double padding = 12, radius = 16;
};
View statsCard(Views contents, const StatsCardStyle& style = {});
// A screen of such cards, 14 apart.
View statsCards(Views cards);

// The head of a card. The link stands at its right, in the tint.
View statsSectionHeader(const Words& title, const Words& subtitle, const View& link = {});
// Above a part of a card.
View statsCaption(const Words& title);

// A figure and its name.
View metricTile(const Words& title, const QString& value, const UIColor& tint);
// A large one, with a line below that says more.
struct AdminStatsKPITile {
    Words title;
    QString value;
    QString subtitle = {};
    UIColor tint;

    View body() const;
};
// Tiles of equal width, so many in a row.
View tileGrid(Views tiles, std::optional<std::size_t> columns = {});

// "+19K  +12%"
QString deltaText(const AdminStatsAPI::OverviewResponse::MetricDelta& delta);
// The "name" of a tag, or its number.
QString tagDisplayName(const AdminStatsAPI::TopTagsResponse::Item& item);

// The first, the second, … of something that is no project; those have ProjectRankedLine.
struct RankedLine {
    QString title;
    QString value;
    QString detail;
};
View rankedList(const Words& title, const std::vector<RankedLine>& lines);
// "#1" in a column of its own.
View rankText(std::size_t index);

// A small one within a card.
View statsButton(const char* title, const Action& action);
// Links to other screens that look the same.
View statsLinks(Views links);

// How much of the whole something is, 0…1.
View shareBar(double share);

// A record in a card of its own.
View analyticsListRow(const QString& title, const QString& detail, Views chips);

// A filter that is always in sight, with its name over what is chosen: the label of a Menu or a Button.
struct AdminStatsFilterChipLabel {
    Words title;
    QString value;
    QString systemImage;
    bool isHighlighted = true;
    bool showsChevron = true;

    View body() const;
};
