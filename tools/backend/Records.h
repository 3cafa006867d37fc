#pragma once

#include <QDate>
#include <QJsonArray>
#include <QJsonObject>
#include <QMap>
#include <QString>

#include <optional>

// The folder data/. Its lists are read once, and their changes last as long as the server runs: records["tags"] is
// data/tags.json.
class Records {
public:
    explicit Records(const QString& folder)
        : folder(folder) {}

    QJsonArray& operator[](const QString& name);

    // Every list has at least so many records: what there is, again and again under other ids.
    qsizetype least = 0;
    QDate today = QDate::currentDate();

    // None when there is no such file in the folder.
    std::optional<QByteArray> file(const QString& path) const;

private:
    void fill(QJsonArray& list) const;

    const QString folder;
    QMap<QString, QJsonArray> lists;
};
