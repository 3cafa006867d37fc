#pragma once

#include "platform/foundation/HTTPHeaders.h"

#include <QByteArray>
#include <QUrl>

#include <optional>
#include <variant>

using namespace Qt::StringLiterals;

// A body that is read from disk while it is sent.
struct BodyFile {
    QUrl url;
};

using URLBody = std::variant<QByteArray, BodyFile>;

struct URLRequest {
    explicit URLRequest(const QUrl& url);

    // A request for an address that somebody else has put together and perhaps signed: what can be sent is sent byte
    // for byte, whereas QUrl would write "%7e" as "~". None when the text is no address.
    static std::optional<URLRequest> prepared(const QString& address);

    QUrl url() const;

    QByteArray address;
    QString method = u"GET"_s;
    HTTPHeaders headers;
    URLBody body;
    // Seconds without any progress, not in all.
    double timeout = 60;
    // Asks caches on the way for a fresh reply. There is none on this side.
    bool ignoresCaches = false;
};

struct URLResponse {
    QUrl url;
    bool isHTTP = true;
    int status = 0;
    HTTPHeaders headers;

    // The size of the body, or -1.
    qint64 expectedContentLength() const;
};
