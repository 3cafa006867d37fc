/*
 * Speaks just enough HTTP/1.1 on the loopback address to pass requests to one handler and write
 * its replies. Each connection gathers bytes in a buffer of its own; takeRequest cuts complete
 * requests off its front, the handler answers them in turn, and send writes the answer at once or
 * after a delay. The reply itself says whether it is withheld, late or cut short.
 */
#include "tools/backend/HttpServer.h"

#include <QTcpSocket>
#include <QTimer>

namespace {

constexpr qint64 largestBody = 256 << 20;

// The request at the start of `bytes`, which it takes out; none while it is not complete.
std::optional<HttpRequest> takeRequest(QByteArray& bytes) {
    const qsizetype endOfHead = bytes.indexOf("\r\n\r\n");
    if (endOfHead < 0) return std::nullopt;
    QByteArrayList lines = bytes.left(endOfHead).split('\n');
    const QByteArrayList first = lines.takeFirst().trimmed().split(' ');

    HttpRequest request{.method = first.value(0)};
    const QUrl target = QUrl::fromEncoded(first.value(1));
    request.path = target.path();
    request.query = QUrlQuery(target);
    for (const QByteArray& line : lines) {
        const qsizetype colon = line.indexOf(':');
        request.headers[line.left(colon).trimmed().toLower()] = line.mid(colon + 1).trimmed();
    }

    // Who promises less than nothing sends nothing.
    const qsizetype size = std::max(request.headers["content-length"].toLongLong(), 0LL);
    // With the blank line at 100 and a length of 20, the body begins at 104 and 124 bytes are
    // taken out; what follows belongs to the next request.
    const qsizetype start = endOfHead + 4;
    if (bytes.size() - start < size) return std::nullopt;
    request.body = bytes.mid(start, size);
    bytes.remove(0, start + size);
    return request;
}

void send(QTcpSocket& socket, const HttpReply& reply) {
    const QByteArray head = "HTTP/1.1 " + QByteArray::number(reply.status) + " \r\nContent-Type: " + reply.type +
                            "\r\nContent-Length: " + QByteArray::number(reply.body.size()) + "\r\n\r\n";
    // In one piece: two small ones would wait for each other.
    socket.write(head + reply.body.left(reply.cutAfter.value_or(reply.body.size())));
    // The head still promises the full size: of 1000 bytes cut after 100, the client gets 100 and
    // then the end. disconnectFromHost first writes out what is waiting.
    if (reply.cutAfter) socket.disconnectFromHost();
}

} // namespace

HttpServer::HttpServer(Handler handler)
    : handler(std::move(handler)) {
    QObject::connect(&server, &QTcpServer::newConnection, &server, [this] {
        while (QTcpSocket* socket = server.nextPendingConnection())
            serve(socket);
    });
}

bool HttpServer::listen(quint16 port) {
    return server.listen(QHostAddress::LocalHost, port);
}

void HttpServer::serve(QTcpSocket* socket) {
    QObject::connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
    QObject::connect(socket, &QTcpSocket::readyRead, socket, [this, socket, received = QByteArray()]() mutable {
        received += socket->readAll();
        if (received.size() > largestBody) return socket->abort();
        // Several requests may arrive at once, or half of one, which stays in `received` until
        // more comes.
        while (const auto request = takeRequest(received)) {
            const HttpReply reply = handler(*request);
            if (!reply.isSent) return;
            if (reply.delay > 0) {
                // With the socket as context, the timer does nothing once the socket is gone.
                QTimer::singleShot(reply.delay, socket, [socket, reply] { send(*socket, reply); });
            } else {
                send(*socket, reply);
            }
            if (reply.cutAfter) return;
        }
    });
}
