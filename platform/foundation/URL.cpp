#include "platform/foundation/URL.h"

#include <QStringList>

namespace {

QString withoutOuterSlashes(const QString& text) {
    qsizetype first = 0;
    qsizetype end = text.size();
    while (first < end && text[first] == u'/')
        ++first;
    while (end > first && text[end - 1] == u'/')
        --end;
    return text.mid(first, end - first);
}

} // namespace

std::optional<QUrl> urlFromText(const QString& text) {
    const QUrl url(text, QUrl::TolerantMode);
    return url.isValid() && !url.isEmpty() ? std::optional(url) : std::nullopt;
}

QString absoluteString(const QUrl& url) {
    return QString::fromLatin1(url.toEncoded());
}

QString lastPathComponent(const QUrl& url) {
    const QString path = withoutOuterSlashes(url.path(QUrl::FullyEncoded));
    return QUrl::fromPercentEncoding(path.mid(path.lastIndexOf(u'/') + 1).toLatin1());
}

QUrl asFolder(const QUrl& base) {
    const QString text = absoluteString(base);
    return text.endsWith(u'/') ? base : urlFromText(text + u'/').value_or(base);
}

std::optional<QUrl> joined(const QUrl& base, const QString& prefix, const QString& path) {
    QStringList parts{withoutOuterSlashes(prefix), withoutOuterSlashes(path)};
    parts.removeAll(QString());
    const QString relative = parts.join(u'/');
    if (relative.isEmpty()) return asFolder(base);
    const auto reference = urlFromText(relative);
    return reference ? std::optional(asFolder(base).resolved(*reference)) : std::nullopt;
}

QUrl withQuery(QUrl url, const std::vector<URLQueryItem>& items) {
    QByteArrayList encoded;
    for (const auto& [name, value] : items) {
        encoded += QUrl::toPercentEncoding(name) + (value ? "=" + QUrl::toPercentEncoding(*value) : QByteArray());
    }
    url.setQuery(QString::fromLatin1(encoded.join('&')));
    return url;
}
