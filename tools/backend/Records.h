#pragma once

#include <QJsonArray>
#include <QJsonObject>
#include <QMap>
#include <QString>

// The lists in data/: records["tags"] is data/tags.json. Changes last as long as the server runs.
class Records {
public:
    explicit Records(const QString& folder);

    QJsonArray& operator[](const QString& name);

    const QString folder;

private:
    QMap<QString, QJsonArray> lists;
};
