/*
 * Runs each listed call against two servers: the sample backend supplies a reply, and a local test
 * server replays it to the client and records what the client sent. What the call returns is
 * compared with the data of the reply, and the request with the expected one. A second send meets
 * null data, which must pass or throw, depending on what the call needs.
 */
#include "tests/admin/Calls.h"

#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/AdminCredentials.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "platform/foundation/URLSession.h"
#include "tests/support/BackendProcess.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

#include <set>

using namespace Qt::StringLiterals;

// GoogleTest picks this up to show the values of a failed comparison as JSON.
void PrintTo(const JSONValue& json, std::ostream* out) {
    *out << writeJSON(json).data();
}

namespace {

// What the sample backend answers, with dates as the program writes them.
QByteArray sampleReply(const BackendProcess& backend, const AdminCall& call) {
    URLRequest request(QUrl(backend.setting(u"VANTILE_API_GE"_s) + u"api/v2/"_s + QString::fromUtf8(call.path)));
    request.method = u"POST"_s;
    request.headers = {{u"api-key"_s, backend.setting(u"VANTILE_API_KEY"_s)}, {u"admin-key"_s, u"local"_s}};
    request.body = QByteArray(call.body);
    // Results are written without milliseconds, so 07:00:00.000Z must become 07:00:00Z for the
    // comparison in check to hold.
    return waitFor(URLSession::shared()->data(request)).data.replace(".000Z", "Z");
}

std::set<QByteArray> headersOf(const TestServer::Request& request) {
    std::set<QByteArray> headers;
    for (const auto& [name, value] : request.headers) {
        static const std::set<QByteArray> ofEveryRequest{"host", "user-agent", "accept-encoding", "content-length"};
        // Names are lowered because their case has no meaning in HTTP; values stay exact.
        if (!ofEveryRequest.contains(name.toLower())) headers.insert(name.toLower() + ": " + value);
    }
    return headers;
}

} // namespace

void check(const std::vector<AdminCall>& calls) {
    // The spaces around the user are there to be trimmed: the header expected below has none.
    AdminCredentials::provide([] { return AdminCredentials{u"vk_7Qm2"_s, u" kite-5517 "_s}; });
    const BackendProcess backend;
    for (const AdminCall& call : calls) {
        SCOPED_TRACE(call.path);
        const QByteArray reply = sampleReply(backend, call);
        const JSONValue data = readJSON(reply)["data"];

        TestServer server;
        const QByteArray target = QByteArray("/api/v2/") + call.path;
        server.answer(target, {.body = reply});
        // For the second send, after the full reply is used up.
        server.answer(target, {.body = R"({"success": true, "data": null})"});
        const APIClient client{clientConfiguration(server.url("/"), [] { return u"key"_s; }), URLSession::shared()};

        // Only calls that need "data" hand it back; the others give an empty value.
        EXPECT_EQ(call.send(client), call.needs == AdminCall::Reply::data ? data : JSONValue()) << reply.data();
        if (call.needs == AdminCall::Reply::any) {
            EXPECT_EQ(call.send(client), JSONValue());
        } else {
            EXPECT_FALSE(data.isNull()) << reply.data();
            try {
                call.send(client);
                ADD_FAILURE() << "does not miss the data";
            } catch (const TemplatesAPIError& error) {
                EXPECT_EQ(error,
                          TemplatesAPIError(TemplatesAPIError::Decoding{u"Missing data in successful envelope"_s}));
            }
        }

        const auto request = server.requests().at(0);
        EXPECT_EQ(request.method, "POST");
        EXPECT_EQ(request.target, target);
        EXPECT_EQ(readJSON(request.body), readJSON(call.body)) << request.body.data();
        EXPECT_EQ(headersOf(request),
                  (std::set<QByteArray>{"accept: application/json", "content-type: application/json", "api-key: key",
                                        "x-client-platform: ios", "admin-key: vk_7Qm2", "admin-user-id: kite-5517"}));
    }
    AdminCredentials::provide({});
}

JSONValue finished(Task<JSONValue> task) {
    return waitFor(std::move(task));
}

JSONValue written(Task<> task) {
    // An error of the task has to leave through here, since check waits for it when anyData calls
    // get no data.
    waitFor(std::move(task));
    return {};
}
