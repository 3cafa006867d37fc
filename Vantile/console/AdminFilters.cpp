#include "Vantile/console/AdminFilters.h"

#include "platform/declarative/List.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

QString title(AdminScheduleStateFilter filter) {
    using enum AdminScheduleStateFilter;
    return localized(textOf(filter, {{all, "admin.projects.filter.scheduleAll"},
                                     {scheduled, "admin.projects.filter.scheduleScheduled"},
                                     {unscheduled, "admin.projects.filter.scheduleUnscheduled"},
                                     {due, "admin.projects.filter.scheduleDue"}}));
}

QString title(AdminPlatformFilter filter) {
    const auto platform = platformOf(filter);
    return platform ? title(*platform) : localized("filters.all");
}

QString title(AdminProjectSortOption option) {
    using enum AdminProjectSortOption;
    return localized(textOf(option, {{updatedAtDesc, "admin.projects.filter.sortUpdated"},
                                     {createdAtDesc, "admin.projects.filter.sortCreated"},
                                     {publishedAtDesc, "admin.projects.filter.sortPublished"},
                                     {scheduledAtAsc, "admin.projects.filter.sortScheduledAsc"},
                                     {scheduledAtDesc, "admin.projects.filter.sortScheduledDesc"}}));
}

QString title(AdminUploadStatusFilter filter) {
    return localized(u"admin.uploads.filter."_s + rawValue(filter));
}

QString title(V2ProjectPlatform platform) {
    return platform == V2ProjectPlatform::ios ? u"iOS"_s : u"Android"_s;
}

QString symbol(V2ProjectType type) {
    using enum V2ProjectType;
    return textOf(type, {{template_, "rectangle.portrait.on.rectangle.portrait.angled"},
                         {fontPair, "textformat.abc"},
                         {fontStyle, "textformat.size"},
                         {component, "square.grid.2x2"},
                         {calendar, "calendar"}});
}

QString symbol(AdminPublishedFilter filter) {
    using enum AdminPublishedFilter;
    return textOf(
        filter,
        {{all, "line.3.horizontal.decrease.circle"}, {published, "checkmark.seal"}, {unpublished, "eye.slash"}});
}

QString symbol(AdminScheduleStateFilter filter) {
    using enum AdminScheduleStateFilter;
    return textOf(filter, {{all, "clock"},
                           {scheduled, "calendar.badge.clock"},
                           {unscheduled, "calendar.badge.minus"},
                           {due, "exclamationmark.triangle"}});
}

QString symbol(AdminPlatformFilter filter) {
    using enum AdminPlatformFilter;
    return textOf(filter, {{all, "square.stack.3d.up"}, {ios, "iphone"}, {android, "apps.iphone"}});
}

QString symbol(AdminProjectSortOption option) {
    using enum AdminProjectSortOption;
    return textOf(option, {{updatedAtDesc, "arrow.clockwise.circle"},
                           {createdAtDesc, "calendar.badge.plus"},
                           {publishedAtDesc, "megaphone"},
                           {scheduledAtAsc, "arrow.up.forward.circle"},
                           {scheduledAtDesc, "arrow.down.forward.circle"}});
}

QString symbol(AdminUploadStatusFilter filter) {
    using enum AdminUploadStatusFilter;
    return textOf(filter, {{all, "tray.full"},
                           {pending, "clock.badge.exclamationmark"},
                           {processing, "gearshape.2"},
                           {failed, "xmark.octagon"},
                           {succeeded, "checkmark.seal"}});
}

std::optional<V2ProjectPlatform> platformOf(AdminPlatformFilter filter) {
    return fromRawValue<V2ProjectPlatform>(rawValue(filter));
}

View AdminFiltersTitle(const char* title, const std::vector<FilterTile>& tiles) {
    QStringList lit;
    for (const FilterTile& tile : tiles) {
        if (tile.isLit && tile.isEnabled) lit << tile.value;
    }
    return SectionTitle(title, lit.join(u", "_s));
}

View AdminFiltersSection(const char* title, const std::vector<FilterTile>& tiles, const View& note) {
    return Section(AdminFiltersTitle(title, tiles), {FilterBar(tiles).listRowInsets({}), note});
}

FilterTile projectTypeTile(Published<V2ProjectType>& type) {
    return filterTile("admin.settings.projectType", type, adminOptions<V2ProjectType>(), V2ProjectType::template_);
}

FilterTile platformTile(Published<AdminPlatformFilter>& platform) {
    return filterTile("admin.common.platform", platform, adminOptions<AdminPlatformFilter>(), AdminPlatformFilter::all);
}
