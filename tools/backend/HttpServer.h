#pragma once

#include <QByteArray>
#include <QMap>
#include <QTcpServer>
#include <QUrl>
#include <QUrlQuery>

#include <functional>
#include <optional>

struct HttpRequest {
    QByteArray method;
    QString path; // percent-decoded
    QUrlQuery query;
    QMap<QByteArray, QByteArray> headers; // names in small letters
    QByteArray body;
};

struct HttpReply {
    int status = 200;
    QByteArray type = "application/json";
    QByteArray body;
    // The connection ends after so many bytes of the body.
    std::optional<qint64> cutAfter = {};
    bool isSent = true;
    int delay = 0; // in milliseconds
};

// Answers on the loopback address only.
class HttpServer {
public:
    using Handler = std::function<HttpReply(const HttpRequest&)>;

    explicit HttpServer(Handler handler);

    // 0 takes any free port. False when the port is taken.
    bool listen(quint16 port);
    quint16 port() const { return server.serverPort(); }

private:
    void serve(QTcpSocket* socket);

    const Handler handler;
    QTcpServer server;
};
