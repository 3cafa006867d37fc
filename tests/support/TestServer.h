#pragma once

#include <QByteArray>
#include <QUrl>

#include <functional>
#include <memory>
#include <utility>
#include <vector>

// A real HTTP server on 127.0.0.1. It works on threads of its own, so blocking and awaiting callers can both be tested.
//
//     TestServer server;
//     server.answer("/feed", {.body = R"({"success": true})"});
//     … server.url("/feed?limit=5") … server.requests().front().target
//
// Paths without an answer get a 404.
class TestServer {
public:
    using Headers = std::vector<std::pair<QByteArray, QByteArray>>;

    // What a client sent, byte for byte.
    struct Request {
        QByteArray method;
        QByteArray target;
        Headers headers;
        QByteArray body;

        // Empty when there is none; names are compared without case.
        QByteArray header(const char* name) const;
    };

    struct Answer {
        int status = 200;
        Headers headers = {};
        QByteArray body = {};
    };

    class Exchange;
    using Script = std::function<void(Exchange&)>;

    TestServer();
    ~TestServer();

    QUrl url(const QByteArray& target = "/") const;

    // Several answers for one path are given in turn; the last one stays.
    void answer(const QByteArray& path, Answer answer);
    // For everything that is not a plain answer. The script begins when the head of a request has arrived; the
    // connection ends with it, also in the middle of a reply.
    void script(const QByteArray& path, Script script);

    std::vector<Request> requests() const;
    int connections() const;

    // Lets one `Exchange::pause` go on.
    void proceed();
    // From now on nobody can connect.
    void refuse();

private:
    struct State;
    struct Connection;
    std::unique_ptr<State> state;
};

// One request under way, as its script sees it.
class TestServer::Exchange {
public:
    virtual ~Exchange() = default;

    virtual Request request() const = 0;
    // Takes up to `size` further bytes of the body from the socket, and returns how many came.
    virtual qint64 read(qint64 size) = 0;
    virtual void send(const QByteArray& bytes) = 0;
    // Waits for the test to call `proceed`.
    virtual void pause() = 0;
    // Waits until the client has gone.
    virtual void stall() = 0;
};
