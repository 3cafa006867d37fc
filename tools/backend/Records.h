#pragma once

#include "tools/backend/Numbers.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonObject>
#include <QMap>
#include <QString>

#include <optional>

// What time it is for the server, which may live on another day.
QDateTime currentTime();
void setCurrentTime(const QDateTime& time);

// The folder data/. Its lists are read once, and their changes last as long as the server runs: records["tags"] is
// data/tags.json.
//
// The samples were written on 9 May 2026. Their dates move along, so that what was new then is new on any day;
// promotions and holidays keep theirs.
class Records {
public:
    explicit Records(const QString& folder)
        : folder(folder) {}

    QJsonArray& operator[](const QString& name);

    Numbers& numbers();

    // Everything is as it was at the start.
    void forgetChanges() {
        lists.clear();
        counts.reset();
    }

    // Every list has at least so many records: what there is, again and again under other ids.
    qsizetype least = 0;
    void fill(QJsonArray& list) const;

    QDate today = currentTime().date(); // by which promotions run

    // None when there is no such file in the folder.
    std::optional<QByteArray> file(const QString& path) const;

private:
    const QString folder;
    QMap<QString, QJsonArray> lists;
    std::optional<Numbers> counts;
};
