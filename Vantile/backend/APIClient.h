#pragma once

#include "Vantile/backend/APIRequest.h"
#include "Vantile/backend/ApiResponse.h"
#include "platform/foundation/DecodingError.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/Task.h"

#include <QUrl>

using namespace Qt::StringLiterals;

class URLSession;

// Talks to the content backend. A plain value: copies are free to make, and any number of calls may be under way.
//
//     const auto [tags, meta, leftOut] = co_await client.post<std::vector<V2Tag>>("tags/search", request);
//
// Dates travel as ISO 8601 texts. What goes wrong is a TemplatesAPIError. The request is put together at once, so its
// parts need not outlive the call.
struct APIClient {
    // The functions are asked anew for every request, so that a changed key counts at once.
    struct Configuration {
        using Provider = std::function<std::optional<QString>()>;

        QUrl baseURL;
        QString apiPrefix;
        Provider apiKeyProvider;
        Provider adminKeyProvider;
        Provider adminUserIdProvider;
        std::function<HTTPHeaders()> defaultHeadersProvider;
    };

    Configuration configuration;
    Ref<URLSession> session;

    // The whole reply, with or without data.
    template <class Data, class Body>
    Task<ApiResponse<Data>> send(const APIRequest<Body>& request) const {
        return receive<Data>(*this, outgoing(request));
    }

    // For callers that need the data: a reply without any is an error.
    template <class Data, class Body>
    Task<DataAndMeta<Data>> sendExpectingData(const APIRequest<Body>& request) const {
        return receiveData<Data>(*this, outgoing(request));
    }

    // What nearly all calls are.
    template <class Data, class Body>
    Task<DataAndMeta<Data>> post(const QString& path, const Body& body) const {
        return sendExpectingData<Data>(APIRequest<Body>{.path = path, .body = body});
    }
    template <class Data, class Body>
    Task<DataAndMeta<Data>> postAsAdmin(const QString& path, const Body& body) const {
        return sendExpectingData<Data>(APIRequest<Body>{.path = path, .requiresAdminKey = true, .body = body});
    }

private:
    struct Outgoing {
        HTTPMethod method;
        QString path;
        bool requiresAdminKey;
        HTTPHeaders additionalHeaders;
        QByteArray body;
    };
    using Read = void (*)(const JSONValue& reply, ApiEnvelope& response);

    template <class Body>
    static Outgoing outgoing(const APIRequest<Body>& request) {
        return {request.method, request.path, request.requiresAdminKey, request.additionalHeaders,
                request.method == HTTPMethod::post ? encodeJSON(request.body, JSONStyle::compact, Coder::Dates::iso8601)
                                                   : QByteArray()};
    }
    template <class Data>
    static void read(const JSONValue& reply, ApiEnvelope& response) {
        auto& whole = static_cast<ApiResponse<Data>&>(response);
        try {
            whole = Coder::read<ApiResponse<Data>>(reply, Coder::Dates::iso8601);
        } catch (const DecodingError&) {
            if (!readWithoutBadRecords(reply, whole)) throw;
        }
    }
    // One record of a list that cannot be read hides only itself, as long as there are others.
    template <class Record>
        requires requires(Record& record, Coder& c) { record.fields(c); } ||
                 requires(Record& record, Coder& c) { fields(c, record); }
    static bool readWithoutBadRecords(const JSONValue& reply, ApiResponse<std::vector<Record>>& response) {
        const auto raw = Coder::read<ApiResponse<std::vector<JSONValue>>>(reply, Coder::Dates::iso8601);
        std::vector<Record> records;
        for (const JSONValue& each : raw.data.value_or(std::vector<JSONValue>())) {
            try {
                records.push_back(Coder::read<Record>(each, Coder::Dates::iso8601));
            } catch (const DecodingError& error) {
                print(u"A record is left out: "_s + error.localizedDescription());
            }
        }
        if (records.empty()) return false;
        static_cast<ApiEnvelope&>(response) = raw;
        response.leftOut = raw.data->size() - records.size();
        response.data = std::move(records);
        return true;
    }
    template <class Data>
    static bool readWithoutBadRecords(const JSONValue&, ApiResponse<Data>&) {
        return false;
    }
    // The following calls own the client, since the caller's may be gone before the reply comes.
    template <class Data>
    static Task<ApiResponse<Data>> receive(APIClient client, Outgoing request) {
        ApiResponse<Data> response;
        co_await client.exchange(request, read<Data>, response);
        co_return response;
    }
    template <class Data>
    static Task<DataAndMeta<Data>> receiveData(APIClient client, Outgoing request) {
        ApiResponse<Data> response;
        co_await client.exchange(request, read<Data>, response);
        if (!response.data) throwMissingData();
        co_return DataAndMeta<Data>{*std::move(response.data), std::move(response.meta), response.leftOut};
    }

    Task<> exchange(const Outgoing& request, Read read, ApiEnvelope& response) const;
    HTTPHeaders headers(const Outgoing& request) const;
    [[noreturn]] static void throwMissingData();
};

// For callers that do not page.
template <class Data>
Task<Data> dataOf(Task<DataAndMeta<Data>> reply) {
    co_return (co_await std::move(reply)).data;
}
