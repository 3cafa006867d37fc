/*
 * Checks how a project archive is fetched over HTTP and kept as a file, and how a host is picked
 * by asking it. The fixture points the file manager at a temporary folder and sets up a server
 * with one good archive and several broken answers. Its tests hand lists of targets to one helper,
 * which waits for the download and gathers the progress. The tests of the checker need no files,
 * so they use servers of their own without the fixture.
 */
#include "Vantile/backend/ServerChecker.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/templates/NetworkError.h"
#include "Vantile/templates/TemplatesNetworkManager.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UserDefaults.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

struct TemplateDownload : testing::Test {
    TemplateDownload() {
        // This must come before a download, because the documents directory follows from the root.
        FileManager::useRoot(home.path());
        server.answer("/good.pellamproj", {.body = archive});
        server.answer("/empty", {});
        server.answer("/page", {.body = "<html>"});
        server.answer("/short", {.body = "PK\x03"});
        // Promises 99 bytes and sends four. The opening bytes are those of an archive, so only the
        // early end gives it away.
        server.script("/cut",
                      [](auto& exchange) { exchange.send("HTTP/1.1 200 OK\r\nContent-Length: 99\r\n\r\nPK\x03\x04"); });
        // Without a Content-Length the body ends where the connection does, so this is a whole
        // archive and not a cut one.
        server.script("/unknown", [](auto& exchange) { exchange.send("HTTP/1.1 200 OK\r\n\r\n" + archive); });
        server.script("/slow", [](auto& exchange) { exchange.stall(); });
    }
    // The body of a destructor runs before the members are destroyed, so the root is given up
    // while the temporary folder still exists.
    ~TemplateDownload() override { FileManager::useRoot({}); }

    // The order of the targets is the order in which the addresses are tried. A failure comes out
    // of here as an exception. The fractions are never cleared, so a second download in the same
    // test adds to those of the first.
    QUrl download(const std::vector<QByteArray>& targets) {
        std::vector<QUrl> addresses;
        for (const QByteArray& target : targets)
            addresses.push_back(server.url(target));
        return waitFor(manager->downloadProject(addresses, [this](double fraction) { fractions.push_back(fraction); }));
    }

    // Just the first four bytes, the signature of a ZIP entry, are real. The rest is filler of
    // 100,000 bytes, so the check of an archive looks at its beginning and does not open it.
    inline static const QByteArray archive = "PK\x03\x04" + QByteArray(100'000, 'z');
    const QTemporaryDir home;
    TestServer server;
    UserDefaults defaults;
    const Ref<TemplatesNetworkManager> manager = make<TemplatesNetworkManager>(
        URLSession::shared(), make<TemplatesConfigStore>(defaults, std::vector<TemplatesEnvironment>()), defaults);
    std::vector<double> fractions;
};

TEST_F(TemplateDownload, BringsTheArchiveToTheDocuments) {
    const QUrl file = download({"/good.pellamproj"});
    EXPECT_EQ(FileManager::read(file), archive);
    // Both sides lose their trailing slash first, since the addresses of one folder may differ by
    // it.
    EXPECT_EQ(file.adjusted(QUrl::RemoveFilename | QUrl::StripTrailingSlash),
              FileManager::documentDirectory().adjusted(QUrl::StripTrailingSlash));
    EXPECT_TRUE(file.fileName().startsWith(u"template_"));
    EXPECT_TRUE(file.fileName().endsWith(u"_good.pellamproj"));
    // "template_" has 9 characters and "_good.pellamproj" has 16. The 36 between them are as long
    // as a UUID in text form and keep two downloads of one archive apart, as the next line shows.
    EXPECT_EQ(file.fileName().size(), 9 + 36 + 16);
    EXPECT_NE(download({"/good.pellamproj"}), file);
    // Progress may be reported after the file has been returned, so the test waits for the final 1
    // before it looks at all the fractions.
    ASSERT_TRUE(runUntil([&] { return !fractions.empty() && fractions.back() == 1; }));
    EXPECT_TRUE(std::ranges::all_of(fractions, [](double fraction) { return fraction > 0 && fraction <= 1; }));
}

// Each target fails in its own way, and the reason shown to the person is compared. /short has
// three of the four bytes of the signature, which is not enough.
TEST_F(TemplateDownload, KeepsNothingThatIsNoArchive) {
    struct Case {
        QByteArray target;
        QString reason;
    };
    for (const auto& each : std::initializer_list<Case>{
             {"/missing", u"Invalid response from server"_s},
             {"/empty", u"No data received"_s},
             {"/page", u"Invalid response from server"_s},
             {"/short", u"Invalid response from server"_s},
             {"/cut", URLError(URLError::networkConnectionLost).localizedDescription()},
         }) {
        try {
            download({each.target});
            // Reached only when the download gave a file where it had to throw.
            ADD_FAILURE() << each.target.data();
        } catch (const Error& error) {
            EXPECT_EQ(error.localizedDescription(), each.reason) << each.target.data();
        }
    }
    // An empty list of addresses is an error too, and not a quiet success.
    EXPECT_THROW(download({}), NetworkError);
    // The cut transfer had begun to bring bytes, yet no part of it may be left among the
    // documents.
    EXPECT_TRUE(FileManager::namesInDirectory(FileManager::documentDirectory()).empty());
}

TEST_F(TemplateDownload, GoesOnToTheNextAddress) {
    EXPECT_EQ(FileManager::read(download({"/missing", "/cut", "/unknown", "/slow"})), archive);
    // Three requests for four addresses: the third brought the archive, so /slow, which would
    // never finish, was not asked.
    EXPECT_EQ(server.requests().size(), 3u);
}

TEST_F(TemplateDownload, NeverLeavesTheFolderForTheSakeOfAName) {
    // %2F is an encoded slash, so the last part of the first address would read a/../../evil once
    // decoded. The second address has no last part. Both get the plain name template.pellamproj in
    // place of their own.
    for (const QByteArray target : {"/a%2F..%2F..%2Fevil", "/"}) {
        server.answer(target, {.body = archive});
        const QUrl file = download({target});
        EXPECT_EQ(FileManager::read(file), archive);
        EXPECT_TRUE(file.fileName().endsWith(u"_template.pellamproj")) << file.toString().toStdString();
    }
    // The files share the ending of their names but not the part before it, so the second did not
    // replace the first, and both lie directly in the documents.
    EXPECT_EQ(FileManager::namesInDirectory(FileManager::documentDirectory()).size(), 2u);
}

TEST_F(TemplateDownload, EndsWithTheTaskThatWaits) {
    std::optional<Error> reason;
    const TaskHandle task = Task<>::start([&]() -> Task<> {
        try {
            co_await manager->downloadProject({server.url("/slow"), server.url("/good.pellamproj")}, [](double) {});
        } catch (const Error& error) {
            reason = error;
        }
    });
    // The request must be under way before the cancel, or the test would not show that a running
    // transfer is ended.
    ASSERT_TRUE(runUntil([&] { return server.requests().size() == 1; }));
    task.cancel();
    ASSERT_TRUE(runUntil([&] { return reason.has_value(); }));
    EXPECT_EQ(*reason, URLError(URLError::cancelled));
    // Cancelling ends the whole download. It does not count as a failed address, after which the
    // good one would be tried.
    EXPECT_EQ(server.requests().size(), 1u);
}

TEST(ServerChecker, AsksThePrimaryHostWithALargeRequest) {
    TestServer server;
    const QString host = server.url("").toString();
    const auto check = [&](const QString& primary) {
        return waitFor(
            make<ServerChecker>(URLSession::shared(), BackendAddresses{.primaryHost = primary})->checkBackendHealth());
    };
    server.answer("/health_check", {.status = 500}); // is an answer
    EXPECT_TRUE(check(host));
    const auto request = server.requests().at(0);
    EXPECT_EQ(request.method, "POST");
    EXPECT_EQ(request.target, "/health_check");
    EXPECT_EQ(request.header("content-type"), "application/octet-stream");
    // The body is 24 * 1024 = 24576 zero bytes.
    EXPECT_EQ(request.body, QByteArray(24576, '\0'));
    // Without a host, and with one that refuses the connection, the check gives false and does not
    // throw.
    EXPECT_FALSE(check({}));
    TestServer closed;
    closed.refuse();
    EXPECT_FALSE(check(closed.url("").toString()));
}

TEST(ServerChecker, KeepsTheFirstHostThatAnswers) {
    TestServer first;
    TestServer second;
    TestServer third;
    first.refuse();
    const auto hostOf = [](const TestServer& server) { return server.url("").toString(); };
    const auto checker = make<ServerChecker>(
        URLSession::shared(), BackendAddresses{.contentHosts = {hostOf(first), hostOf(second), hostOf(third)}});
    waitFor(checker->resolveBaseURL());
    // The second call finds the address already resolved and asks nobody, which is why the second
    // server counts one request in all.
    waitFor(checker->resolveBaseURL());
    EXPECT_EQ(checker->baseURL, std::optional(second.url("")));
    EXPECT_EQ(second.requests().size(), 1u);
    EXPECT_EQ(third.connections(), 0);

    // No hosts for the API were given. The content hosts do not stand in for them, and the address
    // stays unset.
    waitFor(checker->resolveBaseAPIURL());
    EXPECT_EQ(checker->baseAPIURL, std::nullopt);
}

} // namespace
