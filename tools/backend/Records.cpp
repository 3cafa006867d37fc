#include "tools/backend/Records.h"

#include <QFile>
#include <QJsonDocument>

Records::Records(const QString& folder)
    : folder(folder) {}

QJsonArray& Records::operator[](const QString& name) {
    const auto known = lists.find(name);
    if (known != lists.end()) return *known;
    QFile file(folder + u'/' + name + QStringLiteral(".json"));
    QJsonParseError error;
    QJsonDocument document;
    if (file.open(QIODevice::ReadOnly)) document = QJsonDocument::fromJson(file.readAll(), &error);
    if (!document.isArray())
        qWarning("%s holds no list: %s", qPrintable(file.fileName()), qPrintable(error.errorString()));
    return lists[name] = document.array();
}
