/*
 * Turns the figures of one project into the contents of four cards: totals, the daily curve,
 * quality with tags, and languages. Each function returns its views with the section header first
 * and keeps no state between calls. A timeline or a language list without entries gives a note in
 * place of the chart or bars. Long lists are cut, to the last 60 days and the first 8 languages.
 * Nothing is sorted here, so the order of the input decides what is shown.
 */
#include "Vantile/console/analytics/AnalyticsSections.h"

#include "Vantile/console/AdminTitles.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "platform/declarative/Charts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/NumberTexts.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using Breakdowns = ProjectNumbers::Breakdowns;

View note(const char* key) {
    return Text(key).font(Caption).foreground(UIColor::named(u"secondaryLabel"_s));
}

// What the backend finds wrong. It may learn to find more.
View flagChip(const QString& flag) {
    struct Known {
        const char* flag;
        const char* title;
        UIColor color;
    };
    // A flag must match exactly, letter case included, to get its title and colour. One that isn't
    // listed falls through to a gray chip with its raw name, so it stays visible until a row is
    // added here.
    const std::array known{
        Known{"missingPreview", "admin.stats.workspace.quality.noPreview", AdminColor::red()},
        Known{"missingAuthor", "admin.stats.workspace.quality.noAuthor", AdminColor::purple()},
        Known{"tagless", "admin.projectAnalytics.quality.noTags", AdminColor::orange()},
        Known{"overdueScheduled", "admin.stats.workspace.quality.overdueSchedule", AdminColor::brown()},
    };
    for (const Known& each : known) {
        if (flag == QLatin1String(each.flag)) return StatusChip(localized(QString::fromLatin1(each.title)), each.color);
    }
    return StatusChip(flag, AdminColor::gray());
}

// An empty name counts as none. The tag is then called by its id, and its emoji is left out.
QString tagLabel(const Breakdowns::TagItem& tag) {
    const QString name = tag.name.value_or(QString());
    return name.isEmpty() ? format(localized("admin.stats.tag.fallback"), {tag.tagId}) : withEmoji(tag.emoji, name);
}

View tagChip(const Breakdowns::TagItem& tag) {
    const UIColor blue = AdminColor::blue();
    return Text(tagLabel(tag))
        .font(UIFont::system(11, UIFontWeight::medium))
        .fillWidth(Leading)
        .padding(8, 7)
        .background(RoundedRectangle(10).fill(blue.withAlphaComponent(0.08)))
        .overlay(RoundedRectangle(10).strokeBorder(blue.withAlphaComponent(0.12)));
}

// The bar shows the share of the largest downloads: 50 out of 200 fill a quarter. As a divisor,
// most must be above zero, which languagesSection sees to.
View languageRow(const Breakdowns::LanguageItem& language, double most) {
    const QString counts = format(localized("admin.stats.detail.downloadsFavorites"),
                                  {compactText(language.downloads), compactText(language.favorites)});
    const View code = Text(language.lang.toUpper()).font(UIFont::system(12, UIFontWeight::semibold)).lineLimit(1);
    return VStack(Leading, 4,
                  {HStack(10, {code.frame(52, {}, Leading),
                               Text(counts).font(Caption).foreground(UIColor::named(u"secondaryLabel"_s))}),
                   shareBar(language.downloads / most)});
}

} // namespace

Views performanceSection(const ProjectNumbers::Summary& summary) {
    // Both daily averages share one tile. They come ready in the summary and are not worked out
    // from the other figures.
    const QString eachDay =
        format(localized("admin.projectAnalytics.metric.averageDailyValue"),
               {decimalText(summary.averageDailyDownloads, 1), decimalText(summary.averageDailyFavorites, 1)});
    return {
        statsSectionHeader("admin.stats.reports.section.performance",
                           "admin.projectAnalytics.section.performance.subtitle"),
        tileGrid({metricTile("admin.stats.metric.downloads", compactText(summary.downloadsInRange), AdminColor::blue()),
                  metricTile("admin.stats.metric.favorites", compactText(summary.favoritesInRange), AdminColor::pink()),
                  metricTile("admin.projectAnalytics.metric.allTimeDownloads", compactText(summary.downloadsAllTime),
                             AdminColor::teal()),
                  metricTile("admin.projectAnalytics.metric.allTimeFavorites", compactText(summary.favoritesAllTime),
                             AdminColor::mint()),
                  metricTile("admin.projectAnalytics.metric.activeDays", QString::number(summary.activeDays),
                             AdminColor::green()),
                  metricTile("admin.projectAnalytics.metric.averageDaily", eachDay, AdminColor::orange())})};
}

Views timelineSection(const std::vector<AdminStatsAPI::OverviewResponse::DailyPoint>& days) {
    const View header = statsSectionHeader("admin.projectAnalytics.section.timeline.title",
                                           "admin.projectAnalytics.section.timeline.subtitle");
    if (days.empty()) return {header, note("admin.projectAnalytics.section.timeline.empty")};
    constexpr std::size_t most = 60;
    ChartLine downloads{.color = AdminColor::blue(), .isArea = true}, favorites{.color = AdminColor::pink()};
    // Takes the end of the list, so days must come oldest first for the newest to be shown. Of 90
    // days the loop runs from 30 to 89; of 10 it starts at 0. The inner min keeps the unsigned
    // subtraction from wrapping around when there are fewer than 60.
    for (std::size_t i = days.size() - std::min(days.size(), most); i < days.size(); ++i) {
        downloads.points.emplace_back(days[i].date, days[i].downloads);
        favorites.points.emplace_back(days[i].date, days[i].favorites);
    }
    return {header, LineChart({downloads, favorites})};
}

Views qualitySection(const ProjectNumbers::Quality& quality, const std::vector<Breakdowns::TagItem>& tags) {
    // One flag picks both the word and the colour, so the two can't contradict each other.
    const auto present = [](const char* title, bool isThere) {
        return metricTile(
            title,
            localized(isThere ? u"admin.projectAnalytics.value.present"_s : u"admin.projectAnalytics.value.missing"_s),
            isThere ? AdminColor::green() : AdminColor::red());
    };
    // No schedule is gray, not red like a missing preview or author: it isn't presented as a lack.
    const View schedule = metricTile("admin.projectAnalytics.quality.schedule",
                                     localized(quality.hasScheduledAt ? u"admin.projectAnalytics.value.set"_s
                                                                      : u"admin.projectAnalytics.value.none"_s),
                                     quality.hasScheduledAt ? AdminColor::orange() : AdminColor::gray());
    const View count = metricTile("admin.modules.tags", QString::number(tags.size()),
                                  tags.empty() ? AdminColor::red() : AdminColor::blue());
    Views flags;
    for (const QString& flag : quality.flags)
        flags.push_back(flagChip(flag));
    // Without flags a note takes the place of the chips, so the card says that nothing was found.
    // Emptiness is tested before the flags are moved away.
    Views contents{
        statsSectionHeader("admin.stats.reports.section.quality", "admin.projectAnalytics.section.quality.subtitle"),
        tileGrid({present("admin.projectAnalytics.quality.preview", quality.hasPreview),
                  present("admin.projectAnalytics.quality.author", quality.hasAuthor), schedule, count}),
        flags.empty() ? note("admin.projectAnalytics.section.quality.noFlags") : ChipRow(std::move(flags))};
    // Without tags the red zero in the tiles says enough, and neither caption nor grid is added.
    if (tags.empty()) return contents;
    Views chips;
    for (const Breakdowns::TagItem& tag : tags)
        chips.push_back(tagChip(tag));
    contents.push_back(VStack(
        Leading, 8, {statsCaption("admin.modules.tags"), LazyVGrid({GridItem::adaptive(96)}, 8, std::move(chips))}));
    return contents;
}

Views languagesSection(const std::vector<Breakdowns::LanguageItem>& languages) {
    const View header = statsSectionHeader("admin.projectAnalytics.section.languages.title",
                                           "admin.projectAnalytics.section.languages.subtitle");
    if (languages.empty()) return {header, note("admin.projectAnalytics.section.languages.empty")};
    constexpr std::size_t shown = 8;
    // The smaller of the two keeps the end within the list when it has fewer than eight languages.
    const auto end = languages.begin() + std::ptrdiff_t(std::min(languages.size(), shown));
    // Starting at 1 avoids a division by zero when no language has downloads. The maximum is
    // sought among the shown languages only, so with 400 and 100 the bars are full and a quarter,
    // whatever was cut off. It needs no sorted list.
    double most = 1;
    for (auto each = languages.begin(); each != end; ++each)
        most = std::max(most, each->downloads);
    Views rows;
    for (auto each = languages.begin(); each != end; ++each)
        rows.push_back(languageRow(*each, most));
    return {header, VStack(Leading, 10, std::move(rows))};
}
