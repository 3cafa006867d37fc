/*
 * Runs a small HTTP/1.1 server inside the test program, with one thread that accepts and one more
 * for each connection. A connection reads a request, records it in the shared State, takes the
 * next script for its path and runs it; after a plain answer it reads the next request, after
 * other scripts it ends. Tests add scripts, look at the recorded requests and release pauses from
 * their own thread, so one mutex guards what they share while the threads run. The destructor
 * first wakes what waits, then joins.
 */
#include "tests/support/TestServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <condition_variable>
#include <limits>
#include <list>
#include <map>
#include <mutex>
#include <stdexcept>
#include <thread>

QByteArray TestServer::Request::header(const char* name) const {
    const auto found = std::find_if(headers.begin(), headers.end(), [&](const auto& each) {
        return each.first.compare(name, Qt::CaseInsensitive) == 0;
    });
    return found == headers.end() ? QByteArray() : found->second;
}

struct TestServer::State {
    int listener = -1;
    quint16 port = 0;
    std::thread acceptor;

    mutable std::mutex mutex;
    std::condition_variable changed;
    bool isEnding = false;
    int permits = 0;
    int accepted = 0;
    std::map<QByteArray, std::vector<Script>> scripts;
    std::vector<Request> requests;
    std::list<Connection> connections;

    void accept();
    Script nextScript(const QByteArray& target);
};

struct TestServer::Connection final : Exchange {
    Connection(State& server, int descriptor)
        : server(server)
        , descriptor(descriptor) {}
    ~Connection() override { ::close(descriptor); }

    Request request() const override {
        const std::lock_guard lock(server.mutex);
        // Other connections may make the vector move, so the script gets a copy. The index stays
        // right because requests are only ever added.
        return server.requests[index];
    }

    qint64 read(qint64 size) override {
        // Never goes beyond the body: what follows it in the buffer already belongs to the next
        // request.
        const qint64 wanted = std::min(size, unread);
        qint64 taken = 0;
        while (taken < wanted && (!buffer.isEmpty() || fill())) {
            const QByteArray piece = buffer.left(wanted - taken);
            buffer.remove(0, piece.size());
            taken += piece.size();
            // The body of a short request was stored by readHead; adding the pieces here would
            // double it.
            if (isBodyRecorded) continue;
            const std::lock_guard lock(server.mutex);
            server.requests[index].body += piece;
        }
        unread -= taken;
        return taken;
    }

    void send(const QByteArray& bytes) override {
        for (qsizetype sent = 0; sent < bytes.size();) {
            // Without MSG_NOSIGNAL, a client that has hung up would end the whole test program
            // with SIGPIPE.
            const auto count = ::send(descriptor, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
            if (count <= 0) return;
            sent += count;
        }
    }

    void pause() override {
        std::unique_lock lock(server.mutex);
        server.changed.wait(lock, [&] { return server.permits > 0 || server.isEnding; });
        --server.permits;
    }

    void stall() override {
        while (fill())
            buffer.clear();
    }

    void serve() {
        do {
            // Each request has to earn the next one anew; a script that does not set this ends the
            // connection.
            isReusable = false;
            if (!readHead()) break;
            // The script runs without the lock, so that it can pause or stall while other
            // connections go on.
            server.nextScript(request().target)(*this);
        } while (isReusable);
        ::shutdown(descriptor, SHUT_WR);
    }

    bool fill() {
        char bytes[65536];
        const auto count = ::recv(descriptor, bytes, sizeof bytes, 0);
        if (count > 0) buffer.append(bytes, count);
        return count > 0;
    }

    bool readHead() {
        qsizetype end;
        // One recv may bring half a head or more than a head. Bytes are gathered up to the empty
        // line, and what comes after it stays in the buffer.
        while ((end = buffer.indexOf("\r\n\r\n")) < 0) {
            if (!fill()) return false;
        }
        const auto lines = buffer.left(end).split('\n');
        buffer.remove(0, end + 4);

        Request request;
        const auto first = lines.front().trimmed();
        request.method = first.left(first.indexOf(' '));
        // The target lies between the first and the last space. In "GET /feed?limit=5 HTTP/1.1"
        // these are at 3 and 17, so 17 - 3 - 1 = 13 characters are taken from position 4.
        request.target = first.mid(request.method.size() + 1, first.lastIndexOf(' ') - request.method.size() - 1);
        for (qsizetype line = 1; line < lines.size(); ++line) {
            const auto colon = lines[line].indexOf(':');
            request.headers.emplace_back(lines[line].left(colon), lines[line].mid(colon + 1).trimmed());
        }
        // A request without this header has no body here: an empty text gives 0.
        unread = request.header("Content-Length").toLongLong();
        // Whoever waits for a request wants all of it; only long bodies are left to the script.
        isBodyRecorded = unread <= 64 << 10;
        if (isBodyRecorded) {
            while (buffer.size() < unread && fill()) {
            }
            // The bytes also stay in the buffer, so that read still counts them for the script.
            request.body = buffer.left(unread);
        }

        const std::lock_guard lock(server.mutex);
        index = server.requests.size();
        server.requests.push_back(std::move(request));
        return true;
    }

    State& server;
    const int descriptor;
    std::thread thread;
    QByteArray buffer;
    std::size_t index = 0;
    qint64 unread = 0;
    bool isBodyRecorded = false;
    // Set by whoever reads the whole request and sends an answer of known length.
    bool isReusable = false;
};

void TestServer::State::accept() {
    for (;;) {
        const int descriptor = ::accept(listener, nullptr, nullptr);
        // Held until the connection is listed and its thread runs. The destructor thus either
        // finds the connection and shuts it down, or has set isEnding before and nothing new
        // begins.
        const std::lock_guard lock(mutex);
        if (descriptor < 0 || isEnding) {
            if (descriptor >= 0) ::close(descriptor);
            return;
        }
        ++accepted;
        // Small pieces must not wait for each other.
        const int isAtOnce = 1;
        ::setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &isAtOnce, sizeof isAtOnce);
        // A list never moves its elements, and the thread keeps a reference to this one.
        auto& connection = connections.emplace_back(*this, descriptor);
        connection.thread = std::thread([&connection] { connection.serve(); });
    }
}

TestServer::Script TestServer::State::nextScript(const QByteArray& target) {
    const std::lock_guard lock(mutex);
    // Scripts are kept by path alone: "/feed?limit=5" finds those of "/feed".
    const auto found = scripts.find(target.split('?').front());
    if (found == scripts.end()) {
        return [](Exchange& exchange) {
            exchange.send("HTTP/1.1 404 Not Found\r\nConnection: close\r\nContent-Length: 0\r\n\r\n");
        };
    }
    auto& waiting = found->second;
    // There is at least one, since an entry is made only when a script is added. It is copied
    // because the list may change while it runs.
    const Script script = waiting.front();
    if (waiting.size() > 1) waiting.erase(waiting.begin());
    return script;
}

TestServer::TestServer()
    : state(std::make_unique<State>()) {
    // The port stays 0, which lets the system choose a free one; getsockname then tells which.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    state->listener = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // Otherwise the system takes tens of megabytes for a script that does not read.
    const int mostHeldBack = 256 << 10;
    ::setsockopt(state->listener, SOL_SOCKET, SO_RCVBUF, &mostHeldBack, sizeof mostHeldBack);
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    if (::bind(state->listener, generic, size) || ::listen(state->listener, 64) ||
        ::getsockname(state->listener, generic, &size)) {
        throw std::runtime_error("The test server found no port");
    }
    state->port = ntohs(address.sin_port);
    state->acceptor = std::thread([this] { state->accept(); });
}

TestServer::~TestServer() {
    {
        const std::lock_guard lock(state->mutex);
        state->isEnding = true;
        for (auto& connection : state->connections)
            ::shutdown(connection.descriptor, SHUT_RDWR);
    }
    state->changed.notify_all();
    ::shutdown(state->listener, SHUT_RDWR);
    // Once the acceptor has ended, the list of connections no longer grows and can be walked
    // without the lock. Holding it here would block connection threads that still need it to
    // finish.
    state->acceptor.join();
    for (auto& connection : state->connections)
        connection.thread.join();
    ::close(state->listener);
}

QUrl TestServer::url(const QByteArray& target) const {
    return QUrl::fromEncoded("http://127.0.0.1:" + QByteArray::number(state->port) + target);
}

void TestServer::answer(const QByteArray& path, Answer answer) {
    script(path, [answer = std::move(answer)](Exchange& exchange) {
        // A rest of the body left unread would be taken for the head of the next request.
        exchange.read(std::numeric_limits<qint64>::max());
        QByteArray head = "HTTP/1.1 " + QByteArray::number(answer.status) + " Scripted\r\n";
        for (const auto& [name, value] : answer.headers)
            head += name + ": " + value + "\r\n";
        // Replies with these two codes end after their head, so no length is announced either.
        const bool hasBody = answer.status != 204 && answer.status != 304;
        if (hasBody) head += "Content-Length: " + QByteArray::number(answer.body.size()) + "\r\n";
        exchange.send(head + "\r\n");
        // HEAD is told the length of the body but does not get it.
        if (hasBody && exchange.request().method != "HEAD") exchange.send(answer.body);
        static_cast<Connection&>(exchange).isReusable = true;
    });
}

void TestServer::script(const QByteArray& path, Script script) {
    const std::lock_guard lock(state->mutex);
    state->scripts[path].push_back(std::move(script));
}

std::vector<TestServer::Request> TestServer::requests() const {
    const std::lock_guard lock(state->mutex);
    return state->requests;
}

// Counts every connection accepted so far, also those that have ended, so a test can see whether
// one was used again.
int TestServer::connections() const {
    const std::lock_guard lock(state->mutex);
    return state->accepted;
}

void TestServer::proceed() {
    {
        const std::lock_guard lock(state->mutex);
        // Permits are counted, so a call that comes before its pause is not lost.
        ++state->permits;
    }
    state->changed.notify_one();
}

// Wakes the acceptor with an error, which ends its loop. Connections that are already open go on.
void TestServer::refuse() {
    ::shutdown(state->listener, SHUT_RDWR);
}
