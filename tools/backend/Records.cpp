#include "tools/backend/Records.h"

#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>

QJsonArray& Records::operator[](const QString& name) {
    const auto known = lists.find(name);
    if (known != lists.end()) return *known;
    QJsonParseError error;
    const auto document = QJsonDocument::fromJson(file(name + QStringLiteral(".json")).value_or(QByteArray()), &error);
    if (!document.isArray()) qWarning("%s.json holds no list: %s", qPrintable(name), qPrintable(error.errorString()));
    QJsonArray& list = lists[name] = document.array();
    fill(list);
    return list;
}

void Records::fill(QJsonArray& list) const {
    const qsizetype own = list.size();
    while (own > 0 && list.size() < least) {
        const qsizetype round = list.size() / own + 1;
        QJsonObject copy = list[list.size() % own].toObject();
        const auto renumber = [&](QJsonObject& record, const QString& key) {
            if (record.contains(key)) record[key] = record.value(key).toString() + u'-' + QString::number(round);
        };
        for (const char* key : {"_id", "userId", "name"})
            renumber(copy, QString::fromLatin1(key));
        if (copy.contains(u"identifier")) copy[u"identifier"] = copy.value(u"identifier").toInteger() + round * 1000;
        if (QJsonObject review = copy.value(u"review").toObject(); !review.isEmpty()) {
            renumber(review, QStringLiteral("externalReviewId"));
            copy[u"review"] = review;
        }
        list.append(copy);
    }
}

std::optional<QByteArray> Records::file(const QString& path) const {
    QFile file(folder + u'/' + path);
    const bool leadsOut = path.split(u'/').contains(QStringLiteral(".."));
    if (leadsOut || !QFileInfo(file).isFile() || !file.open(QIODevice::ReadOnly)) return std::nullopt;
    return file.readAll();
}
