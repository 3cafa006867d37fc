#pragma once

#include "Vantile/backend/AdminPublishedFilter.h"
#include "Vantile/backend/V2Project.h"
#include "platform/declarative/Chips.h"
#include "platform/foundation/CaseTable.h"

// What the lists of projects and uploads can be narrowed to, and their order.
enum class AdminScheduleStateFilter { all, scheduled, unscheduled, due };
constexpr auto rawTexts(AdminScheduleStateFilter) {
    return std::array{"all", "scheduled", "unscheduled", "due"};
}
enum class AdminPlatformFilter { all, ios, android };
constexpr auto rawTexts(AdminPlatformFilter) {
    return std::array{"all", "ios", "android"};
}
enum class AdminProjectSortOption { updatedAtDesc, createdAtDesc, publishedAtDesc, scheduledAtAsc, scheduledAtDesc };
constexpr auto rawTexts(AdminProjectSortOption) {
    return std::array{"updatedAtDesc", "createdAtDesc", "publishedAtDesc", "scheduledAtAsc", "scheduledAtDesc"};
}
enum class AdminUploadStatusFilter { all, pending, processing, failed, succeeded };
constexpr auto rawTexts(AdminUploadStatusFilter) {
    return std::array{"all", "pending", "processing", "failed", "succeeded"};
}

QString title(AdminScheduleStateFilter filter);
QString title(AdminPlatformFilter filter);
QString title(AdminProjectSortOption option);
QString title(AdminUploadStatusFilter filter);
QString title(V2ProjectPlatform platform);

QString symbol(V2ProjectType type);
QString symbol(AdminPublishedFilter filter);
QString symbol(AdminScheduleStateFilter filter);
QString symbol(AdminPlatformFilter filter);
QString symbol(AdminProjectSortOption option);
QString symbol(AdminUploadStatusFilter filter);

std::optional<V2ProjectPlatform> platformOf(AdminPlatformFilter filter);

// What stands for a case: `textOf(filter, {{all, "clock"}, {due, "exclamationmark.triangle"}})`.
template <class Case>
QString textOf(Case which, const std::type_identity_t<CaseTable<Case, const char*>>& texts) {
    return QString::fromLatin1(texts[which]);
}

// Every case of an enumeration, for a Picker or a filterTile:
//
//     filterTile("admin.projects.filter.sort", model->sortOption, adminOptions<AdminProjectSortOption>(), usual)
template <class Option>
std::vector<TaggedOption<Option>> adminOptions() {
    std::vector<TaggedOption<Option>> options;
    for (const Option option : casesOf<Option>()) {
        options.push_back({option, title(option)});
        if constexpr (requires { symbol(option); }) options.back().symbol = symbol(option);
    }
    return options;
}

// The first section of a list screen: the tiles, and beside its title what those that are lit stand for.
View AdminFiltersSection(const char* title, const std::vector<FilterTile>& tiles, const View& note = {});
// The same for rows of one's own that show these tiles.
View AdminFiltersTitle(const char* title, const std::vector<FilterTile>& tiles);

FilterTile projectTypeTile(Published<V2ProjectType>& type);
FilterTile platformTile(Published<AdminPlatformFilter>& platform);
