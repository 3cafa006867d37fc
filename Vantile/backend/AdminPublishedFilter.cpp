/*
 * Gives each filter choice its localized title.
 */
#include "Vantile/backend/AdminPublishedFilter.h"

#include "platform/foundation/Localized.h"

QString title(AdminPublishedFilter filter) {
    switch (filter) {
    case AdminPublishedFilter::all:
        // Shares the return below the switch, which also serves a value outside the enumeration.
        break;
    case AdminPublishedFilter::published:
        return localized("admin.projects.filter.publishedOnly");
    case AdminPublishedFilter::unpublished:
        return localized("admin.projects.filter.unpublishedOnly");
    }
    return localized("admin.projects.filter.publishedAll");
}
