#pragma once

#include "tools/backend/Call.h"

#include <QDateTime>

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>

// What the calls below "admin/stats" share.

// Whole days of whoever asks.
struct Period {
    Numbers::Days days;
    QDateTime from;
    QDateTime to;

    QJsonObject json() const; // "from" and "to"
};

// The last `count` days, or those before them.
Period lastDays(const Call& call, qint64 count, qint64 ago = 0);

// The period that the body asks for, and how replies tell it.
Period periodOf(const Call& call);
QJsonObject timeRangeOf(const Call& call);

qint64 numberOf(const Call& call, const char* member, qint64 usual);

// The projects that the body's filter lets through, published or not.
QJsonArray countedProjects(const Call& call);

// Where the numbers of a project stand. Copies that fill a list have those of the project that they are copies of.
QString countedId(const QJsonValue& project);

// How often projects were used in a period.
class Uses {
public:
    Uses(const Call& call, const Period& period, const QString& language = {});

    qint64 downloads(const QJsonValue& project) const { return downloadCounts[countedId(project)]; }
    qint64 favorites(const QJsonValue& project) const { return favoriteCounts[countedId(project)]; }

private:
    QHash<QString, qint64> downloadCounts;
    QHash<QString, qint64> favoriteCounts;
};

// The same for each day.
QJsonObject series(const Call& call, const Period& period, const QJsonArray& projects);

bool isPublished(const QJsonValue& project);
bool isOverdue(const QJsonValue& project); // its day has come, and it is still not published
bool isOlder(const QJsonValue& record, QStringView date, qint64 days); // or has no date
bool lacks(const QJsonValue& record, QStringView text);

template <class Condition>
QJsonArray filtered(const QJsonArray& list, const Condition& isWanted) {
    QJsonArray found;
    std::copy_if(list.begin(), list.end(), std::back_inserter(found), isWanted);
    return found;
}

// The highest first; equal ones keep their order.
template <class Value>
QJsonArray ranked(const QJsonArray& list, const Value& value) {
    std::multimap<decltype(value(QJsonValue())), QJsonValue, std::greater<>> order;
    for (const auto& each : list)
        order.emplace(value(each), each);
    QJsonArray result;
    for (const auto& [_, each] : order)
        result.append(each);
    return result;
}

QJsonArray firstOf(const QJsonArray& list, qint64 limit);
QJsonArray shownAll(QJsonArray projects);
