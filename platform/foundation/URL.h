#pragma once

#include <QString>
#include <QUrl>

#include <optional>
#include <vector>

// Addresses are QUrl values. What QUrl leaves open, or does differently in its display forms, is settled here.

// None for an empty or malformed text; characters that no address may hold are percent-encoded.
std::optional<QUrl> urlFromText(const QString& text);

// Fully encoded, as it is sent and stored.
QString absoluteString(const QUrl& url);

// The last part of the path, percent-decoded. It may therefore hold any character, "/" included: it is no file name
// until `plainFileName` has passed it. Empty when the path names nothing.
QString lastPathComponent(const QUrl& url);

// `base` with a "/" at its end, so that relative addresses are added to its path and do not replace the last part.
QUrl asFolder(const QUrl& base);

// The address of `path` below `prefix` below `base`, however many "/" the three begin or end with.
std::optional<QUrl> joined(const QUrl& base, const QString& prefix, const QString& path);

struct URLQueryItem {
    QString name;
    std::optional<QString> value;
};

// `url` with these items, in this order, in place of its query. All but letters, digits and "-._~" is percent-encoded.
QUrl withQuery(QUrl url, const std::vector<URLQueryItem>& items);
