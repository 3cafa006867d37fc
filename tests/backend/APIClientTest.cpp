/*
 * Checks how a request turns into an address, headers and a body, and how a bad reply turns into
 * one kind of failure with its text. The usual path is a local server with a prepared answer, a
 * client from clientOf(), and failure(), which runs the call and returns the reason to compare.
 * Timeouts and cancelling use a fake network and a clock that is moved by hand, so nothing really
 * waits. The admin credentials come from a provider shared by the process, which SignedIn sets for
 * one scope.
 */
#include "Vantile/backend/APIClient.h"

#include "Vantile/backend/AdminCredentials.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/backend/V2Tag.h"
#include "platform/foundation/Locale.h"
#include "tests/backend/Client.h"
#include "tests/support/FakeTransport.h"
#include "tests/support/WaitFor.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

using Failure = TemplatesAPIError;

// What the call fails with; an unexpected success fails the test.
Failure::Reason failure(const APIClient& client, const APIRequest<EmptyBody>& request) {
    try {
        // Data is required, so even a successful envelope without it ends up as a reason.
        // Exceptions other than Failure pass on to the test.
        waitFor(client.sendExpectingData<JSONValue>(request));
    } catch (const Failure& error) {
        return error.reason();
    }
    ADD_FAILURE() << "No error";
    return {};
}

// Provides admin credentials until the end of the scope. The end clears the provider instead of
// bringing back an earlier one, so a second object in the same scope replaces the first for good.
struct SignedIn {
    explicit SignedIn(AdminCredentials who) {
        AdminCredentials::provide([who] { return who; });
    }
    ~SignedIn() { AdminCredentials::provide(nullptr); }
};

TEST(APIClient, PutsAddressesTogetherHoweverManySlashesTheirPartsHave) {
    struct Case {
        const char* base;
        const char* prefix;
        const char* path;
        const char* target;
    };
    // Parts are joined with exactly one slash: "/x", "/api/v2/" and "/projects/search" give
    // /x/api/v2/projects/search. An empty prefix or path leaves no double slash and none at the
    // end.
    for (const auto& each : std::initializer_list<Case>{
             {"/", "api/v2", "feed/get", "/api/v2/feed/get"},
             {"/x", "/api/v2/", "/projects/search", "/x/api/v2/projects/search"},
             {"/x/", "", "projects/search/", "/x/projects/search"},
             {"/", "api/v2", "", "/api/v2"},
         }) {
        TestServer server;
        APIClient client = clientOf(server);
        client.configuration.baseURL = server.url(each.base);
        client.configuration.apiPrefix = QString::fromLatin1(each.prefix);
        // No answer is prepared, so the call fails as failure() expects. The reason is ignored,
        // since what counts is the target that the server saw.
        failure(client, {.path = QString::fromLatin1(each.path)});
        ASSERT_EQ(server.requests().size(), 1u);
        EXPECT_EQ(server.requests()[0].target, each.target);
    }
    APIClient nowhere = clientOf(TestServer());
    // Without a base there is no address to build. The reason quotes the path as it was given,
    // with its leading slash.
    nowhere.configuration.baseURL = QUrl();
    EXPECT_EQ(failure(nowhere, {.path = u"/feed/get"_s}), Failure::Reason(Failure::InvalidURL{u"/feed/get"_s}));
}

TEST(APIClient, SendsKeysOnlyWhereTheyBelongAndLetsNobodyReplaceThem) {
    TestServer server;
    server.answer("/api/v2/x", {.body = R"({"success": true, "data": 1})"});
    const APIClient client = clientOf(server);
    // The caller's headers may replace the platform but not the key: "mine" loses to the key of
    // the client.
    const HTTPHeaders additional{{u"api-key"_s, u"mine"_s}, {u"x-client-platform"_s, u"tests"_s}, {u"a"_s, u"b"_s}};
    APIRequest<EmptyBody> request{.path = u"x"_s, .additionalHeaders = additional};
    // Refers to the request, so the changes made to it further down apply to the next call.
    const auto send = [&] {
        waitFor(client.sendExpectingData<JSONValue>(request));
        return server.requests().back();
    };

    // The admin is signed in before the first call, which shows that credentials alone don't send
    // the admin headers: the request has to ask for them. The id is trimmed from " 7\n" to "7".
    const SignedIn admin({u"admin key"_s, u" 7\n"_s});
    const auto open = send();
    EXPECT_EQ(open.header("api-key"), "key");
    EXPECT_EQ(open.header("x-client-platform"), "tests");
    EXPECT_EQ(open.header("a"), "b");
    EXPECT_EQ(open.header("admin-key"), "");

    request.requiresAdminKey = true;
    const auto secured = send();
    EXPECT_EQ(secured.header("admin-key"), "admin key");
    EXPECT_EQ(secured.header("admin-user-id"), "7");

    const SignedIn nameless({u"admin key"_s, u" "_s});
    // An id of white space is left out altogether. The names are searched because an empty text
    // from header() would not tell an empty header from an absent one; case doesn't matter in
    // header names.
    const auto headers = send().headers;
    EXPECT_TRUE(
        std::ranges::none_of(headers, [](const auto& header) { return header.first.toLower() == "admin-user-id"; }));

    request.method = HTTPMethod::get;
    const auto get = send();
    EXPECT_EQ(get.method, "GET");
    EXPECT_EQ(get.body, "");
    EXPECT_EQ(get.header("content-type"), "");
}

TEST(APIClient, SendsNothingWithoutTheKeysThatItNeeds) {
    TestServer server;
    APIClient client = clientOf(server);
    // Counts on no provider being left over from another test, which is why SignedIn clears it.
    EXPECT_EQ(failure(client, {.path = u"x"_s, .requiresAdminKey = true}), Failure::Reason(Failure::MissingAdminKey()));
    client.configuration.apiKeyProvider = [] { return QString(); };
    EXPECT_EQ(failure(client, {.path = u"x"_s}), Failure::Reason(Failure::MissingAPIKey()));
    // Connections are counted, not requests: the keys are checked before the network is touched at
    // all.
    EXPECT_EQ(server.connections(), 0);
}

TEST(APIClient, TellsEachBadReplyApart) {
    struct Case {
        int status;
        QByteArray body;
        Failure::Reason reason;
        // Null where the text is not compared.
        const char* text;
    };
    const auto decoding = [](const char* message) { return Failure::Decoding{QString::fromUtf8(message)}; };
    // An error in the envelope goes before the status: 404 with not_found and 200 with busy are
    // both Envelope. Without one, 500 and 502 become HTTP with the body as text, or with none if
    // it is empty or, like \xff, not UTF-8. With a good status, whatever is missing becomes
    // Decoding, and the body of a 204 is not read.
    const std::vector<Case> cases{
        {404, R"({"success": false, "error": {"code": "not_found", "message": "No such tag", "details": [5, null]}})",
         Failure::Envelope{u"not_found"_s, u"No such tag"_s, readJSON("[5, null]")}, "not_found: No such tag"},
        {200, R"({"success": false, "error": {"code": "busy", "message": "Later"}})",
         Failure::Envelope{u"busy"_s, u"Later"_s, std::nullopt}, "busy: Later"},
        {500, "<html>Sorry</html>", Failure::HTTP{500, u"<html>Sorry</html>"_s}, "HTTP 500: <html>Sorry</html>"},
        {500, R"({"success": true})", Failure::HTTP{500, u"{\"success\": true}"_s}, "HTTP 500: {\"success\": true}"},
        {502, "", Failure::HTTP{502, std::nullopt}, "HTTP 502"},
        {502, "\xff", Failure::HTTP{502, std::nullopt}, "HTTP 502"},
        {200, R"({"success": false})", decoding("Envelope is not success but error payload is missing"),
         "Decoding error: Envelope is not success but error payload is missing"},
        {200, R"({"success": true, "data": null})", decoding("Missing data in successful envelope"),
         "Decoding error: Missing data in successful envelope"},
        {204, "ignored", decoding("Missing data in successful envelope"),
         "Decoding error: Missing data in successful envelope"},
        {200, R"({"data": 5})",
         decoding("Missing key 'success' at success: No value associated with key \"success\".. Body: {\"data\": 5}"),
         "Decoding error: Missing key 'success' at success: No value associated with key \"success\".. Body: "
         "{\"data\": 5}"},
        {200, R"({"success": true, "meta": {"experiment": {"key": "k", "variant": "a"}}})",
         decoding(
             "Missing key 'configId' at meta.experiment.configId: No value associated with key \"configId\".. Body: "
             "{\"success\": true, \"meta\": {\"experiment\": {\"key\": \"k\", \"variant\": \"a\"}}}"),
         nullptr},
    };
    for (const Case& each : cases) {
        TestServer server;
        server.answer("/api/v2/x", {.status = each.status, .body = each.body});
        const auto reason = failure(clientOf(server), {.path = u"x"_s});
        EXPECT_EQ(reason, each.reason) << each.body.data();
        if (each.text) EXPECT_EQ(Failure(reason).localizedDescription(), QString::fromUtf8(each.text));
    }
}

// Or nobody could get at the others.
TEST(APIClient, LeavesOutRecordsThatItCannotRead) {
    const auto tags = [](const char* list) {
        TestServer server;
        server.answer("/api/v2/tags/search", {.body = QByteArray(R"({"success": true, "data": )") + list + "}"});
        QStringList ids;
        for (const V2Tag& tag : waitFor(clientOf(server).post<std::vector<V2Tag>>(u"tags/search"_s, EmptyBody())).data)
            ids << tag.id;
        return ids.join(u' ');
    };
    const char* const good = R"({"_id": "a", "identifier": 1, "translationsMap": {}})";
    // This one has no translationsMap and can't be read. Next to a good record it is skipped and
    // "a" remains; alone it makes the call fail, because an empty list would look like a true
    // answer.
    const char* const bad = R"({"_id": "b", "identifier": 2})";
    EXPECT_EQ(tags((std::string("[") + bad + "," + good + "]").c_str()), u"a");
    EXPECT_THROW(tags((std::string("[") + bad + "]").c_str()), TemplatesAPIError) << "nothing is no success";
}

TEST(APIClient, QuotesTheBeginningOfWhatItCannotRead) {
    struct Case {
        QByteArray body;
        QString end;
    };
    // The quote stops after 1000 characters, so 5000 of them give the first 1000. Bytes that are
    // not UTF-8 are replaced by a note, and an empty body leaves nothing after the label.
    for (const auto& each : std::initializer_list<Case>{
             {"", u". Body: "_s},
             {"\xff\xfe", u". Body: <non-utf8>"_s},
             {"<!doctype html>", u". Body: <!doctype html>"_s},
             {R"({"success": tr)", u". Body: {\"success\": tr"_s},
             {QByteArray(5000, 'x'), u". Body: "_s + QString(1000, u'x')},
         }) {
        TestServer server;
        server.answer("/api/v2/x", {.body = each.body});
        const auto reason = failure(clientOf(server), {.path = u"x"_s});
        const auto* decoding = std::get_if<Failure::Decoding>(&reason);
        ASSERT_TRUE(decoding);
        EXPECT_TRUE(decoding->message.startsWith(u"Data corrupted at <root>: ")) << decoding->message.toStdString();
        EXPECT_TRUE(decoding->message.endsWith(each.end)) << decoding->message.toStdString();
    }
}

TEST(APIClient, NeverQuotesRepliesThatBringKeys) {
    // Both ways of quoting are covered: at 200 the unreadable body would go into the decoding
    // error, at 500 into the HTTP error.
    for (const int status : {200, 500}) {
        TestServer server;
        server.answer("/api/v2/admin/access/grant", {.status = status, .body = "key: s3cret"});
        // Without credentials the call would end before it reached the server, and the check below
        // would pass without proving anything.
        const SignedIn admin({u"a"_s, {}});
        const Failure error(failure(clientOf(server), {.path = u"/admin/access/grant"_s, .requiresAdminKey = true}));
        EXPECT_FALSE(error.localizedDescription().contains(u"s3cret"));
    }
}

TEST(APIClient, SaysWhenTheNetworkFailsAndIsSilentWhenItWasCancelled) {
    const auto codeOf = [](const Failure::Reason& reason) {
        const auto* transport = std::get_if<Failure::Transport>(&reason);
        return transport ? transport->error.code() : -1;
    };
    TestServer server;
    // Promises 90 bytes and sends 6. The cut has to count as a lost connection, not as JSON that
    // can't be read.
    server.script("/api/v2/cut",
                  [](auto& exchange) { exchange.send("HTTP/1.1 200 OK\r\nContent-Length: 90\r\n\r\n{\"succ"); });
    EXPECT_EQ(codeOf(failure(clientOf(server), {.path = u"cut"_s})), URLError::networkConnectionLost);
    server.refuse();
    EXPECT_EQ(codeOf(failure(clientOf(server), {.path = u"x"_s})), URLError::cannotConnectToHost);

    TestClock clock;
    // Nothing is told to answer here, so a request ends by running out of time or by being
    // cancelled.
    FakeTransport network;
    APIClient client = clientOf(server);
    client.session = make<URLSession>(network.transport());
    std::optional<Failure> error;
    // Forgets the last error and starts a call that runs beside the test. It writes to the local
    // error, so both calls are brought to their end before the test returns.
    const auto ask = [&] {
        error.reset();
        return Task<>::start([&]() -> Task<> {
            try {
                co_await client.sendExpectingData<JSONValue>(APIRequest<EmptyBody>{.path = u"x"_s});
            } catch (const Failure& thrown) {
                error = thrown;
            }
        });
    };
    ask();
    // No error after 59 seconds and one after 61: the time limit lies in between.
    clock.advance(59);
    EXPECT_FALSE(error);
    clock.advance(2);
    ASSERT_TRUE(error);
    EXPECT_EQ(codeOf(error->reason()), URLError::timedOut);
    EXPECT_FALSE(isCancellation(*error));

    const TaskHandle task = ask();
    clock.advance(1);
    task.cancel();
    // Gives the cancelled call a chance to finish and to store its error.
    clock.advance(1);
    ASSERT_TRUE(error);
    EXPECT_TRUE(isCancellation(*error));
}

TEST(APIClient, TellsAdminsWhichKeyIsWrong) {
    const auto message = [](Failure::Reason reason) { return adminErrorMessage(Failure(std::move(reason))); };
    // 401 and 403 share one text about the wrong key, while a missing key has its own. Other
    // reasons keep their general description.
    const QString wrongKey = message(Failure::HTTP{401, u"no"_s});
    EXPECT_EQ(message(Failure::HTTP{403, {}}), wrongKey);
    // The name of the text would appear here if its translation were not found.
    EXPECT_FALSE(wrongKey.contains(u"admin.error"));
    EXPECT_NE(message(Failure::MissingAdminKey()), wrongKey);
    EXPECT_EQ(message(Failure::HTTP{404, u"gone"_s}), u"HTTP 404: gone"_s);
    EXPECT_EQ(message(Failure::MissingAPIKey()), u"Missing API key"_s);
}

TEST(APIClient, SpeaksThePersonsLanguageAboutTheNetwork) {
    const LocaleOverride russian(u"ru_RU"_s, u"UTC"_s, {u"ru"_s});
    // Counts through the codes as numbers, so it relies on them following one another without
    // gaps.
    for (int code = URLError::other; code <= URLError::unsupportedURL; ++code) {
        const QString text = Failure(Failure::Transport{URLError(URLError::Code(code))}).localizedDescription();
        // Cyrillic letters, spaces and commas with one full stop at the end: a Latin letter or a
        // digit fails, and so does ё, which lies outside the range.
        EXPECT_TRUE(text.contains(QRegularExpression(u"^[а-яА-Я ,]+\\.$"_s))) << text.toStdString();
    }
}

} // namespace
