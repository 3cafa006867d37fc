#pragma once

#include "Vantile/admin/AdminStatsProject.h"
#include "Vantile/console/AdminFilters.h"

// The days from the earlier date to the later one, both counted: 36 hours are two days.
int inclusiveDayCount(Date one, Date other);

// A period as a person chooses it. The dates, in any order, are those of TimeRange::custom.
struct AdminStatsPeriod {
    AdminStatsAPI::TimeRange timeRange = AdminStatsAPI::TimeRange::week;
    Date dateFrom, dateTo;

    // As calls send it.
    AdminStatsAPI::Period requested() const;
    int days() const;
};

// What the backend has counted, to ask for the same days again.
AdminStatsAPI::Period periodOf(const AdminStatsAPI::TimeRangePayload& counted);

// Minutes that the person's clock is ahead of GMT now.
qint64 tzOffsetMinutes();

// All about one project in these days. Of its uploads and tasks those of the last `recentDays`, at least 30 and at most
// 90.
AdminStatsAPI::ProjectDetailRequest projectDetailRequest(const QString& projectId, const AdminStatsAPI::Period& period,
                                                         qint64 tzOffsetMinutes, AdminPlatformFilter platform,
                                                         qint64 recentDays);
