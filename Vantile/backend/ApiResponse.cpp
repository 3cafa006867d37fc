/*
 * Ties the parts of the reply envelope to their JSON names and turns raw bodies into text.
 * Required fields are those a part makes no sense without; each field of ApiMeta is optional, so a
 * reply may give any share of them.
 */
#include "Vantile/backend/ApiResponse.h"

#include <QStringDecoder>

void ApiErrorPayload::fields(Coder& c) {
    c.required("code", code);
    c.required("message", message);
    c.optional("details", details);
}

void ExperimentMeta::fields(Coder& c) {
    c.required("key", key);
    c.required("variant", variant);
    c.required("configId", configId);
}

void ApiMeta::fields(Coder& c) {
    c.optional("total", total);
    c.optional("limit", limit);
    c.optional("offset", offset);
    c.optional("hasMore", hasMore);
    c.optional("requestId", requestId);
    c.optional("timestamp", timestamp);
    c.optional("experiment", experiment);
}

std::optional<QString> bodyText(const QByteArray& body) {
    QStringDecoder decoder(QStringDecoder::Utf8);
    // The conversion to QString is what runs the decoder, so hasError tells something only after
    // this line.
    const QString text = decoder(body);
    return text.isEmpty() || decoder.hasError() ? std::nullopt : std::optional(text);
}
