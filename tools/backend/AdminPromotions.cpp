// Galleries that stand at a fixed place of the feed for some days.

#include "tools/backend/Call.h"

#include <QDateTime>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Answers the calls about promotions: which ones run in a span of days, what each day of a
// calendar holds, and which ones clash over a position. Handlers turn the dates of the body into a
// Span, daysOf() does the same for a promotion, and runsIn() asks whether the two meet; both ends
// of a Span belong to it. promotions() filters the records by the body first and by the handler's
// own test last, while conflicts() walks the records itself.
struct Span {
    QDate from;
    QDate to;

    bool meets(const Span& other) const { return from <= other.to && other.from <= to; }
};

// Takes the day as the text has it, with no shift to local time. A missing or unreadable text
// gives an invalid date, which compares as earlier than any valid one.
QDate dayOf(const QJsonValue& date) {
    return QDateTime::fromString(date.toString(), Qt::ISODateWithMs).date();
}

// The days of a promotion in the years that `near` touches.
QList<Span> daysOf(const QJsonObject& promotion, const Span& near) {
    QList<Span> days;
    for (const auto& range : promotion[u"dateRanges"].toArray())
        days.append({dayOf(range[u"startDate"]), dayOf(range[u"endDate"])});
    if (days.isEmpty()) days.append({dayOf(promotion[u"startDate"]), dayOf(promotion[u"endDate"])});
    if (!promotion[u"repeatAnnually"].toBool()) return days;
    QList<Span> repeated;
    for (const Span& span : std::as_const(days)) {
        // Starts a year early for spans that cross New Year. With 2020-12-20 to 2021-01-05 stored
        // and 2025-01-02 asked, the year 2024 shifts both ends by 4 and gives 2024-12-20 to
        // 2025-01-05, which meets the day.
        for (int year = near.from.year() - 1; year <= near.to.year(); ++year) {
            const int years = year - span.from.year();
            repeated.append({span.from.addYears(years), span.to.addYears(years)});
        }
    }
    return repeated;
}

bool runsIn(const QJsonObject& promotion, const Span& span) {
    return std::ranges::any_of(daysOf(promotion, span), [&](const Span& days) { return days.meets(span); });
}

// The promotions that agree with every member of the body that they have too.
QJsonArray promotions(Call& call, const std::function<bool(const QJsonObject&)>& isWanted) {
    QJsonArray found;
    for (const auto& each : call.records[u"promotions"_s]) {
        const QJsonObject promotion = each.toObject();
        const auto agrees = [&](const char* key) {
            const QString name = QString::fromLatin1(key);
            // A member that either side lacks is no disagreement, so a promotion without a
            // holidayKey passes whichever holidayKey is asked for.
            return !call.body.contains(name) || !promotion.contains(name) || promotion[name] == call.body[name];
        };
        if (agrees("projectType") && agrees("galleryId") && agrees("sourceType") && agrees("holidayKey") &&
            isWanted(promotion))
            found.append(promotion);
    }
    return found;
}

Answer list(Call& call) {
    const QDate today = call.records.today;
    const Span span{call.body.contains(u"fromDate") ? dayOf(call.body[u"fromDate"]) : today.addYears(-10),
                    call.body.contains(u"toDate") ? dayOf(call.body[u"toDate"]) : today.addYears(10)};
    return page(call, promotions(call, [&](const QJsonObject& promotion) {
                    // A promotion without isActive counts as active.
                    return (!call.body[u"activeOnly"].toBool() || promotion[u"isActive"].toBool(true)) &&
                           (!call.body[u"currentOnly"].toBool() || runsIn(promotion, {today, today})) &&
                           runsIn(promotion, span);
                }));
}

Answer upcoming(Call& call) {
    const QDate today = call.records.today;
    // Both ends count, so the default of 30 covers 31 days, and promotions that already run today
    // are included.
    const Span span{today, today.addDays(call.body[u"days"].toInteger(30))};
    return page(call, promotions(call, [&](const QJsonObject& promotion) { return runsIn(promotion, span); }));
}

Answer calendar(Call& call) {
    QJsonArray days;
    const QDate last = dayOf(call.body[u"toDate"]);
    // An invalid day stays invalid after addDays() and is below any valid last day, so without
    // isValid() a missing fromDate would loop for ever.
    for (QDate day = dayOf(call.body[u"fromDate"]); day.isValid() && day <= last; day = day.addDays(1)) {
        const auto running =
            promotions(call, [&](const QJsonObject& promotion) { return runsIn(promotion, {day, day}); });
        if (!running.isEmpty())
            days.append(QJsonObject{{u"date"_s, day.toString(Qt::ISODate)}, {u"promotions"_s, running}});
    }
    return page(call, days);
}

// The presets are stored for one year and hold for all.
Answer holidays(Call& call) {
    QJsonArray holidays;
    for (const auto& each : call.records[u"holidays"_s]) {
        QJsonObject holiday = each.toObject();
        // One shift, taken from holidayDate, serves all three dates. For a holiday on 2024-01-01
        // that starts on 2023-12-20, the year 2026 gives 2 and a start on 2025-12-20, still before
        // the holiday.
        const auto years = call.body[u"year"].toInteger() - dayOf(holiday[u"holidayDate"]).year();
        for (const char* key : {"holidayDate", "startDate", "endDate"}) {
            const auto date = QDateTime::fromString(holiday[QLatin1String(key)].toString(), Qt::ISODate);
            holiday[QLatin1String(key)] = date.addYears(int(years)).toString(Qt::ISODate);
        }
        holidays.append(holiday);
    }
    return page(call, holidays);
}

Answer conflicts(Call& call) {
    const Span wanted{dayOf(call.body[u"startDate"]), dayOf(call.body[u"endDate"])};
    QJsonArray conflicts;
    for (const auto& each : call.records[u"promotions"_s]) {
        const QJsonObject promotion = each.toObject();
        // excludeId keeps a promotion that is being edited from clashing with itself.
        if (promotion[u"_id"] != call.body[u"excludeId"] && promotion[u"position"] == call.body[u"position"] &&
            promotion[u"isActive"].toBool(true) && runsIn(promotion, wanted))
            conflicts.append(promotion);
    }
    return {QJsonObject{{u"hasConflicts"_s, !conflicts.isEmpty()}, {u"conflicts"_s, conflicts}}};
}

// The operations summary looks up list, upcoming and checkConflicts by these paths, so renaming
// one means changing it there too.
const Calls calls{
    {"promotions/list", list},
    {"promotions/upcoming", upcoming},
    {"promotions/calendar", calendar},
    {"promotions/holidays", holidays},
    {"promotions/checkConflicts", conflicts},
    {"promotions/create", create("promotions", {{u"isActive"_s, true}})},
    {"promotions/update", updateById("promotions")},
    {"promotions/setActive", updateById("promotions")},
    {"promotions/delete", removeById("promotions")},
};

} // namespace
