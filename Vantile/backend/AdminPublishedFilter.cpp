#include "Vantile/backend/AdminPublishedFilter.h"

#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

QString title(AdminPublishedFilter filter) {
    switch (filter) {
    case AdminPublishedFilter::all:
        break;
    case AdminPublishedFilter::published:
        return localized(u"admin.projects.filter.publishedOnly"_s);
    case AdminPublishedFilter::unpublished:
        return localized(u"admin.projects.filter.unpublishedOnly"_s);
    }
    return localized(u"admin.projects.filter.publishedAll"_s);
}
