#include "Vantile/console/AdminFilters.h"

#include "platform/declarative/List.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

QString title(AdminScheduleStateFilter filter) {
    return localized(
        textOf(filter, {"admin.projects.filter.scheduleAll", "admin.projects.filter.scheduleScheduled",
                        "admin.projects.filter.scheduleUnscheduled", "admin.projects.filter.scheduleDue"}));
}

QString title(AdminPlatformFilter filter) {
    const auto platform = platformOf(filter);
    return platform ? title(*platform) : localized(u"filters.all"_s);
}

QString title(AdminProjectSortOption option) {
    return localized(textOf(option, {"admin.projects.filter.sortUpdated", "admin.projects.filter.sortCreated",
                                     "admin.projects.filter.sortPublished", "admin.projects.filter.sortScheduledAsc",
                                     "admin.projects.filter.sortScheduledDesc"}));
}

QString title(AdminUploadStatusFilter filter) {
    return localized(u"admin.uploads.filter."_s + rawValue(filter));
}

QString title(V2ProjectPlatform platform) {
    return platform == V2ProjectPlatform::ios ? u"iOS"_s : u"Android"_s;
}

QString symbol(V2ProjectType type) {
    return textOf(type, {"rectangle.portrait.on.rectangle.portrait.angled", "textformat.abc", "textformat.size",
                         "square.grid.2x2", "calendar"});
}

QString symbol(AdminPublishedFilter filter) {
    return textOf(filter, {"line.3.horizontal.decrease.circle", "checkmark.seal", "eye.slash"});
}

QString symbol(AdminScheduleStateFilter filter) {
    return textOf(filter, {"clock", "calendar.badge.clock", "calendar.badge.minus", "exclamationmark.triangle"});
}

QString symbol(AdminPlatformFilter filter) {
    return textOf(filter, {"square.stack.3d.up", "iphone", "apps.iphone"});
}

QString symbol(AdminProjectSortOption option) {
    return textOf(option, {"arrow.clockwise.circle", "calendar.badge.plus", "megaphone", "arrow.up.forward.circle",
                           "arrow.down.forward.circle"});
}

QString symbol(AdminUploadStatusFilter filter) {
    return textOf(filter,
                  {"tray.full", "clock.badge.exclamationmark", "gearshape.2", "xmark.octagon", "checkmark.seal"});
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
