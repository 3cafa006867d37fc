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
    return lists[name] = document.array();
}

std::optional<QByteArray> Records::file(const QString& path) const {
    QFile file(folder + u'/' + path);
    const bool leadsOut = path.split(u'/').contains(QStringLiteral(".."));
    if (leadsOut || !QFileInfo(file).isFile() || !file.open(QIODevice::ReadOnly)) return std::nullopt;
    return file.readAll();
}
