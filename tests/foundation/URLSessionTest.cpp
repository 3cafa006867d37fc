#include "platform/foundation/URLSession.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/MainLoop.h"
#include "platform/foundation/NetworkPathMonitor.h"
#include "platform/foundation/URL.h"
#include "tests/support/FakeTransport.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

#include <QFile>
#include <QProcess>

namespace {

URLRequest request(const QUrl& url, const QString& method = "GET", URLBody body = {}) {
    URLRequest request(url);
    request.method = method;
    request.body = std::move(body);
    return request;
}

// The code of the URLError that the request ends with; none for a reply.
std::optional<int> failure(const URLRequest& request) {
    try {
        waitFor(URLSession::shared()->data(request));
        return std::nullopt;
    } catch (const URLError& error) {
        EXPECT_FALSE(error.localizedDescription().isEmpty());
        return error.code();
    }
}

TEST(URLSession, SendsWhatItWasGivenByteForByteAndReturnsAnyReply) {
    TestServer server;
    server.answer("/a%2fb/../%7ec", {.status = 201, .headers = {{"etag", "W/\"7\""}}, .body = "made"});
    server.answer("/missing", {.status = 404, .body = R"({"success": false})"});
    server.answer("/nothing", {.status = 204});

    const QString target = "/a%2fb/../%7ec?sig=%2b%41+'(é)&x=";
    auto signedRequest = *URLRequest::prepared(absoluteString(server.url("")) + target);
    signedRequest.method = "PUT";
    signedRequest.headers = {{"x-Meta", "ä"}, {"X-META", "ü"}, {"Content-Length", "3"}, {"key", ""}};
    signedRequest.body = QByteArray("a\0\r\nb", 5);
    const auto made = waitFor(URLSession::shared()->data(signedRequest));
    EXPECT_EQ(made.data, "made");
    EXPECT_EQ(made.response.status, 201);
    EXPECT_EQ(made.response.headers.value("ETag"), "W/\"7\"");

    const auto missing = waitFor(URLSession::shared()->data(URLRequest(server.url("/missing"))));
    EXPECT_EQ(missing.response.status, 404);
    EXPECT_EQ(missing.data, R"({"success": false})");
    auto fresh = request(server.url("/nothing?a=1"), "POST");
    fresh.ignoresCaches = true;
    EXPECT_EQ(waitFor(URLSession::shared()->data(fresh)).response.status, 204);

    const auto requests = server.requests();
    EXPECT_EQ(requests[0].method, "PUT");
    EXPECT_EQ(requests[0].target, "/a%2fb/../%7ec?sig=%2b%41+'(%C3%A9)&x=");
    EXPECT_EQ(requests[0].header("x-meta"), "ü");
    EXPECT_EQ(requests[0].header("Content-Length"), "5");
    EXPECT_EQ(requests[0].body, QByteArray("a\0\r\nb", 5));
    EXPECT_EQ(requests[1].header("Cookie"), "");
    EXPECT_EQ(requests[2].header("Cache-Control"), "no-cache");
    EXPECT_EQ(requests[2].header("Content-Length"), "0");
    EXPECT_EQ(server.connections(), 1);
}

TEST(URLSession, TellsFailuresApart) {
    TestServer server;
    server.script("/cut", [](auto& exchange) { exchange.send("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf"); });
    server.script("/silent", [](auto&) {});
    server.script("/endless", [](auto& exchange) {
        exchange.send("HTTP/1.1 200 OK\r\n\r\n");
        for (int megabyte = 0; megabyte < 80; ++megabyte)
            exchange.send(QByteArray(1 << 20, 'x'));
    });
    server.script("/huge",
                  [](auto& exchange) { exchange.send("HTTP/1.1 200 OK\r\nContent-Length: 99999999999\r\n\r\nx"); });
    TestServer closed;
    closed.refuse();
    while (MainLoop::runPosted()) {
    }
    NetworkPathMonitor::shared().update(true);

    // A name longer than any is refused without asking a server, which may be silent.
    const auto nowhere = request(QUrl("http://" + QStringList(5, QString(60, u'a')).join(u'.')));
    auto smuggling = request(server.url("/"));
    smuggling.headers.set("a", "b\r\nadmin-key: c");
    const std::pair<URLRequest, std::optional<int>> cases[] = {
        {request(server.url("/cut")), URLError::networkConnectionLost},
        {request(server.url("/silent")), URLError::networkConnectionLost},
        {request(server.url("/endless")), URLError::other},
        {request(server.url("/huge")), URLError::other},
        {request(closed.url()), URLError::cannotConnectToHost},
        {nowhere, URLError::cannotFindHost},
        {request(QUrl("file:///etc/passwd")), URLError::unsupportedURL},
        {request(QUrl("relative")), URLError::badURL},
        {request(QUrl("http:///path")), URLError::badURL},
        {request(server.url("/"), "PUT", BodyFile{QUrl("file:///no/such/file")}), URLError::other},
        {request(server.url("/"), "GET / HTTP/1.1\r\nX:"), URLError::other},
        {smuggling, URLError::other},
    };
    for (const auto& [request, code] : cases)
        EXPECT_EQ(failure(request), code) << request.address.constData();
    EXPECT_EQ(server.requests().size(), 4u);
    EXPECT_FALSE(URLRequest::prepared(""));

    auto& network = NetworkPathMonitor::shared();
    network.update(false);
    EXPECT_EQ(failure(nowhere), URLError::notConnectedToInternet);
    EXPECT_EQ(failure(request(closed.url())), URLError::cannotConnectToHost);
    network.update(true);
}

// The server may have done it before the connection broke.
TEST(URLSession, AsksForNothingTwice) {
    TestServer server;
    server.answer("/open", {});
    server.script("/order", [](TestServer::Exchange& exchange) { exchange.read(100); });
    for (const char* method : {"POST", "PATCH"}) {
        // Over a connection that has served before.
        EXPECT_EQ(failure(request(server.url("/open"))), std::nullopt);
        EXPECT_EQ(failure(request(server.url("/order"), method, QByteArray("{}"))), URLError::networkConnectionLost);
    }
    EXPECT_EQ(server.requests().size(), 4u);
}

TEST(URLSession, RefusesAServerThatNobodyVouchesFor) {
    const QString folder = FileManager::temporaryDirectory().toLocalFile();
    const QString key = folder + "/key";
    const QString certificate = folder + "/certificate";
    ASSERT_EQ(QProcess::execute("sh", {"-c",
                                       "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes "
                                       "-subj /CN=127.0.0.1 -keyout \"$0\" -out \"$1\" 2>/dev/null",
                                       key, certificate}),
              0);
    QProcess server;
    server.start("openssl", {"s_server", "-www", "-accept", "127.0.0.1:0", "-key", key, "-cert", certificate});
    QByteArray greeting;
    while (!greeting.contains("ACCEPT") || !greeting.endsWith('\n')) {
        ASSERT_TRUE(server.waitForReadyRead());
        greeting += server.readAllStandardOutput();
    }
    const auto address = greeting.trimmed().split(' ').back();
    EXPECT_EQ(failure(request(QUrl::fromEncoded("https://" + address + "/"))), URLError::other);
    server.kill();
    server.waitForFinished();
}

TEST(URLSession, TimesOutOnlyWhenNothingMoves) {
    TestClock clock;
    TestServer server;
    constexpr qint64 step = 8 << 20; // more than sockets hold back
    constexpr int steps = 4;
    server.script("/slow", [](auto& exchange) {
        for (int index = 0; index < steps; ++index) {
            exchange.pause();
            exchange.read(step);
        }
        exchange.send("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nha");
        exchange.pause();
        exchange.send("lf");
    });
    server.script("/stalled", [](auto& exchange) {
        exchange.send("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nha");
        exchange.stall();
    });

    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), "film");
    FileManager::write("", file);
    QFile::resize(file.toLocalFile(), steps * step);

    std::vector<double> fractions;
    QByteArray answer;
    Task<>::start([&]() -> Task<> {
        auto upload = request(server.url("/slow"), "PUT", BodyFile{file});
        answer = (co_await URLSession::shared()->upload(upload, [&](double fraction) {
                     fractions.push_back(fraction);
                 })).data;
    });
    ASSERT_TRUE(runUntil([&] { return !fractions.empty(); }));
    for (int index = 0; index < steps; ++index) {
        clock.advance(25);
        server.proceed();
        ASSERT_TRUE(runUntil([&] { return fractions.back() >= double(index + 1) / steps; }));
    }
    server.proceed();
    ASSERT_TRUE(runUntil([&] { return !answer.isEmpty(); }));
    EXPECT_EQ(answer, "half");
    EXPECT_TRUE(std::is_sorted(fractions.begin(), fractions.end()));
    EXPECT_EQ(fractions.back(), 1);
    EXPECT_EQ(server.requests()[0].body.size(), steps * step);

    std::optional<int> code;
    Task<>::start([&]() -> Task<> {
        try {
            co_await URLSession::shared()->data(URLRequest(server.url("/stalled")));
        } catch (const URLError& error) {
            code = error.code();
        }
    });
    ASSERT_TRUE(runUntil([&] { return server.requests().size() == 2; }));
    clock.advance(59);
    EXPECT_EQ(code, std::nullopt);
    clock.advance(61);
    EXPECT_EQ(code, URLError::timedOut);
}

TEST(URLSession, CancellingATaskCancelsItsRequest) {
    TestServer server;
    std::atomic<bool> hasClientGone = false;
    server.script("/", [&](auto& exchange) {
        exchange.stall();
        hasClientGone = true;
    });
    std::optional<int> code;
    const auto task = Task<>::start([&]() -> Task<> {
        try {
            co_await URLSession::shared()->data(URLRequest(server.url()));
        } catch (const URLError& error) {
            code = error.code();
        }
    });
    ASSERT_TRUE(runUntil([&] { return server.requests().size() == 1; }));
    task.cancel();
    EXPECT_TRUE(runUntil([&] { return hasClientGone && code; }));
    EXPECT_EQ(code, URLError::cancelled);
}

TEST(URLSession, OneFailureAmongSeveralRequestsCancelsTheRest) {
    TestClock clock;
    FakeTransport network;
    const auto session = make<URLSession>(network.transport());
    std::optional<int> code;
    Task<>::start([&]() -> Task<> {
        const URLRequest any(QUrl("https://h/"));
        try {
            co_await all(session->data(any), session->data(any), session->data(any), session->data(any));
        } catch (const URLError& error) {
            code = error.code();
        }
    });
    clock.advance(0);
    ASSERT_EQ(network.exchanges.size(), 4u);
    network.exchanges[0]->answer(200);
    network.exchanges[1]->fail(URLError::networkConnectionLost);
    clock.advance(0);
    EXPECT_EQ(code, URLError::networkConnectionLost);
    const std::vector<bool> expected{false, false, true, true};
    for (int index = 0; index < 4; ++index)
        EXPECT_EQ(network.exchanges[index]->isStopped, expected[index]);
}

TEST(URLSession, FollowsRedirectsAndLeavesKeysBehindWhenTheyLeadToAnotherHost) {
    struct Case {
        int status;
        const char* location;
        const char* method;
        const char* address; // none: the redirect is the reply
        const char* nextMethod;
        bool keepsKey;
    };
    for (const auto& each : std::initializer_list<Case>{
             {301, "/b?x=%7e", "POST", "https://h/b?x=~", "GET", true},
             {302, "https://h/b?x=%7e", "PUT", "https://h/b?x=%7e", "PUT", true},
             {303, "b", "PUT", "https://h/b", "GET", true},
             {307, "https://cdn/b", "POST", "https://cdn/b", "POST", false},
             {308, "https://h:444/b", "POST", "https://h:444/b", "POST", false},
             {302, "http://h/b", "GET", nullptr, nullptr, true},
             {302, "file:///etc/passwd", "GET", nullptr, nullptr, true},
             {304, "https://h/b", "GET", nullptr, nullptr, true},
         }) {
        TestClock clock;
        FakeTransport network;
        const auto session = make<URLSession>(network.transport());
        auto first = request(QUrl("https://h/a"), QString::fromLatin1(each.method), QByteArray("body"));
        first.headers = {{"Accept", "text/html"}, {"api-key", "secret"}, {"Content-Type", "text/plain"}};
        URLReply reply;
        session->dataTask(first, DispatchQueue::main(),
                          [&](const URLReply& received, const auto&) { reply = received; });
        network.exchanges[0]->answer(each.status, "moved", {{"location", QString::fromLatin1(each.location)}});
        ASSERT_EQ(network.exchanges.size(), each.address ? 2u : 1u) << each.location;
        if (each.address) {
            const auto next = network.exchanges[1]->request;
            EXPECT_EQ(next.address, each.address);
            EXPECT_EQ(next.method, QString::fromLatin1(each.nextMethod));
            EXPECT_EQ(std::get<QByteArray>(next.body).isEmpty(), next.method == "GET");
            EXPECT_EQ(next.headers.value("Content-Type").has_value(), next.method != "GET");
            EXPECT_EQ(next.headers.value("api-key").has_value(), each.keepsKey);
            EXPECT_EQ(next.headers.value("accept"), "text/html");
            network.exchanges[1]->answer(200, "here");
        }
        clock.advance(0);
        EXPECT_EQ(reply.response.status, each.address ? 200 : each.status);
        EXPECT_EQ(reply.data, each.address ? "here" : "moved");
    }
}

TEST(URLSession, GivesUpOnRedirectsWithoutEnd) {
    TestServer server;
    server.answer("/", {.status = 302, .headers = {{"Location", "/"}}});
    EXPECT_EQ(failure(URLRequest(server.url())), URLError::other);
}

TEST(URLSession, AsksOneHostForAFewThingsAtATime) {
    TestClock clock;
    FakeTransport network;
    const auto session = make<URLSession>(network.transport());
    std::vector<std::optional<int>> codes(10);
    std::vector<Ref<URLSessionTask>> tasks;
    for (int index = 0; index < 10; ++index) {
        tasks.push_back(session->dataTask(
            URLRequest(QUrl("https://h/")), DispatchQueue::main(),
            [&codes, index](const auto&, const auto& error) { codes[index] = error ? error->code() : -1; }));
    }
    session->dataTask(URLRequest(QUrl("https://other/")), DispatchQueue::main(), [](const auto&, const auto&) {});
    EXPECT_EQ(network.exchanges.size(), 7u);
    tasks[7]->cancel();
    clock.advance(59);
    network.exchanges[0]->answer(200);
    network.exchanges[1]->answer(200);
    EXPECT_EQ(network.exchanges.size(), 9u);
    // Whoever had to wait has its full time before it.
    clock.advance(2);
    EXPECT_EQ(codes, (std::vector<std::optional<int>>{-1, -1, URLError::timedOut, URLError::timedOut,
                                                      URLError::timedOut, URLError::timedOut, std::nullopt,
                                                      URLError::cancelled, std::nullopt, std::nullopt}));
}

struct Download : Object, URLSessionDownloadDelegate {
    explicit Download(QUrl target)
        : target(std::move(target)) {}
    ~Download() override { EXPECT_TRUE(MainLoop::isCurrent()); }

    void didWrite(URLSessionTask&, qint64 written, qint64 expected) override {
        EXPECT_FALSE(MainLoop::isCurrent());
        lastWritten = written;
        lastExpected = expected;
    }
    void didFinishDownloading(URLSessionTask& task, const QUrl& file) override {
        status = task.response()->status;
        temporary = file;
        if (!target.isEmpty()) FileManager::moveItem(file, target);
    }
    void didComplete(URLSessionTask&, const std::optional<URLError>& error) override {
        EXPECT_FALSE(FileManager::fileExists(temporary));
        code = error ? error->code() : -1;
        isDone = true;
    }

    const QUrl target;
    QUrl temporary;
    qint64 lastWritten = 0;
    qint64 lastExpected = 0;
    int status = 0;
    int code = 0;
    std::atomic<bool> isDone = false;
};

TEST(URLSession, DownloadsToAFileThatIsGoneUnlessItWasMovedAway) {
    TestServer server;
    const QByteArray film(10 << 20, 'f');
    server.answer("/film", {.body = film});
    server.answer("/missing", {.status = 404, .body = "sorry"});
    server.script("/cut", [](auto& exchange) { exchange.send("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf"); });
    server.script("/unknown", [](auto& exchange) { exchange.send("HTTP/1.1 200 OK\r\n\r\nall"); });
    server.script("/huge",
                  [](auto& exchange) { exchange.send("HTTP/1.1 200 OK\r\nContent-Length: 99999999999\r\n\r\nx"); });
    const TemporaryHome home;
    const QUrl target = appendingPathComponent(FileManager::documentDirectory(), "film");

    struct Case {
        const char* path;
        bool isMoved;
        int status;
        int code;
        qint64 written;
        qint64 expected;
    };
    for (const auto& each : std::initializer_list<Case>{
             {"/film", true, 200, -1, film.size(), film.size()},
             {"/missing", false, 404, -1, 5, 5},
             {"/cut", false, 0, URLError::networkConnectionLost, 4, 9},
             {"/unknown", false, 200, -1, 3, -1},
             {"/huge", false, 0, URLError::other, 0, 0},
         }) {
        auto download = make<Download>(each.isMoved ? target : QUrl());
        const auto session = make<URLSession>(download);
        session->downloadTask(URLRequest(server.url(each.path)));
        session->finishTasksAndInvalidate();
        ASSERT_TRUE(runUntil([&] { return download->isDone.load(); }));
        EXPECT_EQ(download->status, each.status) << each.path;
        EXPECT_EQ(download->code, each.code);
        EXPECT_EQ(download->lastWritten, each.written);
        EXPECT_EQ(download->lastExpected, each.expected);
        const Weak<Download> watched = download;
        download = nullptr;
        EXPECT_TRUE(runUntil([&] { return watched.isGone(); }));
    }
    EXPECT_TRUE(FileManager::read(target) == film);
}

} // namespace
