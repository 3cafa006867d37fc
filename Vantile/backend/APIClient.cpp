/*
 * Carries out one call: puts address and headers together, sends them through the session and
 * sorts the reply into a filled envelope or a thrown TemplatesAPIError. The templates in the
 * header pass in a reader for their data type, so exchange works without knowing that type. The
 * configuration is only read here.
 */
#include "Vantile/backend/APIClient.h"

#include "Vantile/backend/TemplatesAPIError.h"
#include "platform/foundation/DecodingError.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/URLSession.h"

using namespace Qt::StringLiterals;

namespace {

using Failure = TemplatesAPIError;

constexpr qsizetype longestQuote = 1000;

// The replies of these calls bring new admin keys, which no message and no log may show.
bool bringsKeys(const QString& path) {
    return path.contains(u"admin/access/"_s);
}

// An empty body is told apart first, because bodyText gives none for it as well as for bytes that
// are no UTF-8. After that the text has at least one character, which back() needs.
QString quote(const QByteArray& body) {
    if (body.isEmpty()) return {};
    QString text = bodyText(body).value_or(u"<non-utf8>"_s).left(longestQuote);
    // The cut counts UTF-16 units: a character that takes units 1000 and 1001 would leave half a
    // pair at the end.
    if (text.back().isHighSurrogate()) text.chop(1);
    return text;
}

} // namespace

// Both references are used after the wait, so they must live until the task ends; receive and
// receiveData keep them in their own coroutine frames.
Task<> APIClient::exchange(const Outgoing& request, Read read, ApiEnvelope& response) const {
    const auto url = joined(configuration.baseURL, configuration.apiPrefix, request.path);
    if (!url || url->isRelative()) throw Failure(Failure::InvalidURL{request.path});

    URLRequest sent(*url);
    sent.method = rawValue(request.method);
    sent.headers = headers(request);
    sent.body = request.body;

    URLReply reply;
    try {
        reply = co_await session->data(std::move(sent));
    } catch (const URLError& error) {
        throw Failure(Failure::Transport{error});
    }
    // There is no status to report here, so -1 takes its place.
    if (!reply.response.isHTTP) throw Failure(Failure::HTTP{-1, std::nullopt});

    const int status = reply.response.status;
    // A 204 has no body to parse. The envelope succeeds without data, which receiveData then turns
    // into an error and receive passes on.
    if (status == 204) {
        response.success = true;
        co_return;
    }
    if (status < 200 || status > 299) {
        // The data is read as plain JSON, since a refusal need not fit the expected type. A 422
        // with an error envelope becomes Envelope with the server's code; a 502 with an HTML page
        // leaves refusal untouched and becomes HTTP with 502 and the text.
        ApiResponse<JSONValue> refusal;
        try {
            APIClient::read<JSONValue>(readJSON(reply.data), refusal);
        } catch (const DecodingError&) {
            // No envelope: the status and the bare text tell more.
        }
        if (!refusal.success && refusal.error)
            throw Failure(Failure::Envelope{refusal.error->code, refusal.error->message, refusal.error->details});
        throw Failure(Failure::HTTP{status, bringsKeys(request.path) ? std::nullopt : bodyText(reply.data)});
    }

    try {
        read(readJSON(reply.data), response);
    } catch (const DecodingError& error) {
        const QString body = bringsKeys(request.path) ? u"<not shown>"_s : quote(reply.data);
        throw Failure(Failure::Decoding{error.localizedDescription() + u". Body: "_s + body});
    }
    if (response.success) co_return;
    if (!response.error) throw Failure(Failure::Decoding{u"Envelope is not success but error payload is missing"_s});
    throw Failure(Failure::Envelope{response.error->code, response.error->message, response.error->details});
}

// Goes from the general to the particular: the client's defaults, the request's own headers, then
// the keys. Throws before anything is sent if a needed key is absent or empty.
HTTPHeaders APIClient::headers(const Outgoing& request) const {
    HTTPHeaders headers{{u"Accept"_s, u"application/json"_s}};
    for (const auto& [name, value] : configuration.defaultHeadersProvider())
        headers.set(name, value);
    for (const auto& [name, value] : request.additionalHeaders)
        headers.set(name, value);

    const QString apiKey = configuration.apiKeyProvider().value_or(QString());
    if (apiKey.isEmpty()) throw Failure(Failure::MissingAPIKey());
    headers.set(u"api-key"_s, apiKey);

    if (request.requiresAdminKey) {
        const QString adminKey = configuration.adminKeyProvider().value_or(QString());
        if (adminKey.isEmpty()) throw Failure(Failure::MissingAdminKey());
        headers.set(u"admin-key"_s, adminKey);
        // Unlike the key, the user id may be missing: blanks alone are trimmed to nothing and send
        // no header.
        const QString userId = configuration.adminUserIdProvider().value_or(QString()).trimmed();
        if (!userId.isEmpty()) headers.set(u"admin-user-id"_s, userId);
    }
    if (request.method == HTTPMethod::post) headers.set(u"Content-Type"_s, u"application/json"_s);
    return headers;
}

// Kept out of the templates, so that the header can do without TemplatesAPIError.
void APIClient::throwMissingData() {
    throw Failure(Failure::Decoding{u"Missing data in successful envelope"_s});
}
