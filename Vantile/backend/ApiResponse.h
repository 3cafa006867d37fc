#pragma once

#include "platform/foundation/Coder.h"

#include <optional>

// What the server says went wrong.
struct ApiErrorPayload {
    QString code;
    QString message;
    std::optional<JSONValue> details;

    void fields(Coder& c);
    bool operator==(const ApiErrorPayload&) const = default;
};

// The experiment under which the server put a reply together.
struct ExperimentMeta {
    QString key;
    QString variant;
    QString configId;

    void fields(Coder& c);
    bool operator==(const ExperimentMeta&) const = default;
};

struct ApiMeta {
    std::optional<qint64> total;
    std::optional<qint64> limit;
    std::optional<qint64> offset;
    std::optional<bool> hasMore;
    std::optional<QString> requestId;
    std::optional<QString> timestamp;
    std::optional<ExperimentMeta> experiment;

    void fields(Coder& c);
    bool operator==(const ApiMeta&) const = default;
};

// What every reply has, whatever its data.
struct ApiEnvelope {
    bool success = false;
    std::optional<ApiErrorPayload> error;
    std::optional<ApiMeta> meta;
    // Records of a list that cannot be read. Further pages begin behind them, too.
    std::size_t leftOut = 0;
};

template <class Data>
struct ApiResponse : ApiEnvelope {
    std::optional<Data> data;

    void fields(Coder& c) {
        c.required("success", success);
        c.optional("data", data);
        c.optional("error", error);
        c.optional("meta", meta);
    }
};

// The data of a reply that had some, with what it says about further pages.
template <class Data>
struct DataAndMeta {
    Data data;
    std::optional<ApiMeta> meta;
    std::size_t leftOut = 0;
};

// What a refusal says when it is no envelope; none for an empty body and for bytes that are no text.
std::optional<QString> bodyText(const QByteArray& body);
