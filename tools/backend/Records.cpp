/*
 * Reads sample lists on first use, shifts their dates, pads them and keeps them; callers get a
 * reference to the kept list, so their changes stay. The clock and `least` therefore have to be
 * set before a list is first asked for: afterwards they do not affect it until forgetChanges drops
 * it.
 */
#include "tools/backend/Records.h"

#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {

const QDate written(2026, 5, 9);
qint64 ahead = 0; // of the computer's clock, in milliseconds

// All dates of a record, so many days later.
QJsonValue moved(const QJsonValue& value, qint64 days) {
    if (value.isArray()) {
        QJsonArray list = value.toArray();
        // `entry` refers into the list although it is declared with plain auto, so assigning to it
        // changes the list.
        for (auto entry : list)
            entry = moved(entry, days);
        return list;
    }
    if (value.isObject()) {
        QJsonObject object = value.toObject();
        for (auto member : object)
            member = moved(member, days);
        return object;
    }
    const QString text = value.toString();
    // 2026-05-08T06:13:20Z has 20 characters, the shortest form that is moved. The length has to
    // be tested before text[10] is read.
    if (text.size() < 20 || text[10] != u'T' || !text.endsWith(u'Z')) return value;
    const QDateTime date = QDateTime::fromString(text, Qt::ISODate);
    return date.isValid() ? date.addDays(days).toString(Qt::ISODateWithMs) : value;
}

} // namespace

QDateTime currentTime() {
    return QDateTime::currentDateTimeUtc().addMSecs(ahead);
}

void setCurrentTime(const QDateTime& time) {
    // Only the distance is kept, so the clock goes on running from `time`.
    ahead = QDateTime::currentDateTimeUtc().msecsTo(time);
}

QJsonArray& Records::operator[](const QString& name) {
    const auto known = lists.find(name);
    if (known != lists.end()) return *known;
    QJsonParseError error;
    const auto document = QJsonDocument::fromJson(file(name + u".json"_s).value_or(QByteArray()), &error);
    if (!document.isArray()) qWarning("%s.json holds no list: %s", qPrintable(name), qPrintable(error.errorString()));
    QJsonArray& list = lists[name] = document.array();
    const qint64 days = written.daysTo(currentTime().date());
    // This comes before fill, so that the copies get moved dates too.
    if (days != 0 && name != u"promotions" && name != u"holidays") list = moved(list, days).toArray();
    fill(list);
    return list;
}

Numbers& Records::numbers() {
    if (!counts) counts.emplace(file(u"numbers.tsv"_s).value_or(QByteArray()));
    return *counts;
}

void Records::fill(QJsonArray& list) const {
    const qsizetype own = list.size();
    while (own > 0 && list.size() < least) {
        // With 3 records of its own and a least of 7, places 3 to 5 are round 2 and place 6 is
        // round 3, so the id "a" comes again as "a-2" and "a-3". An empty list stays empty.
        const qsizetype round = list.size() / own + 1;
        QJsonObject copy = list[list.size() % own].toObject();
        const auto renumber = [&](QJsonObject& record, const QString& key) {
            if (record.contains(key)) record[key] = record.value(key).toString() + u'-' + QString::number(round);
        };
        // This has to come before renumber, while _id is still the original one: countedId looks
        // up the numbers by it.
        copy[u"copyOf"] = copy.value(u"_id").toString();
        for (const char* key : {"_id", "userId", "name", "taskId", "query", "normalizedQuery"})
            renumber(copy, QString::fromLatin1(key));
        // In round 2, 12 becomes 2012.
        if (copy.contains(u"identifier")) copy[u"identifier"] = copy.value(u"identifier").toInteger() + round * 1000;
        if (QJsonObject review = copy.value(u"review").toObject(); !review.isEmpty()) {
            renumber(review, u"externalReviewId"_s);
            copy[u"review"] = review;
        }
        list.append(copy);
    }
}

std::optional<QByteArray> Records::file(const QString& path) const {
    QFile file(folder + u'/' + path);
    const bool leadsOut = path.split(u'/').contains(u".."_s);
    if (leadsOut || !QFileInfo(file).isFile() || !file.open(QIODevice::ReadOnly)) return std::nullopt;
    return file.readAll();
}
