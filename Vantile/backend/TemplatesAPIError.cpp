/*
 * Turns the reason of a failed backend call into an error with a code and a text, and sorts
 * failures for those who show them. The constructor visits the reason once to make the text and
 * then keeps the reason itself, so callers can still ask for the exact case. isCancellation and
 * adminErrorMessage look into that reason and also accept errors of other types.
 */
#include "Vantile/backend/TemplatesAPIError.h"

#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Task.h"

using namespace Qt::StringLiterals;

namespace {

// One overload for each reason; a new alternative of Reason without one doesn't compile.
struct Description {
    using Failure = TemplatesAPIError;

    QString operator()(const Failure::InvalidURL& failure) const {
        return u"Invalid API URL for path: "_s + failure.path;
    }
    QString operator()(const Failure::Transport& failure) const { return failure.error.localizedDescription(); }
    QString operator()(const Failure::HTTP& failure) const {
        const QString status = u"HTTP "_s + QString::number(failure.statusCode);
        const QString body = failure.bodyText.value_or(QString());
        // A 404 with the body "gone" reads "HTTP 404: gone", and without a body just "HTTP 404".
        return body.isEmpty() ? status : status + u": "_s + body;
    }
    QString operator()(const Failure::Decoding& failure) const { return u"Decoding error: "_s + failure.message; }
    QString operator()(const Failure::Envelope& failure) const { return failure.code + u": "_s + failure.message; }
    QString operator()(const Failure::InvalidBaseURL&) const { return u"Invalid API base URL"_s; }
    QString operator()(const Failure::MissingAPIKey&) const { return u"Missing API key"_s; }
    QString operator()(const Failure::MissingAdminKey&) const { return u"Missing admin key"_s; }
};

} // namespace

// The code is the place of the reason in the variant, 0 for InvalidURL and 2 for HTTP, so
// reordering the variant changes the codes. The base is built first and reads reason before it is
// moved into reason_.
TemplatesAPIError::TemplatesAPIError(Reason reason)
    : Error(u"TemplatesAPIError"_s, int(reason.index()), std::visit(Description(), reason))
    , reason_(std::move(reason)) {}

bool isCancellation(const Error& error) {
    if (dynamic_cast<const CancellationError*>(&error)) return true;
    const auto* failure = dynamic_cast<const TemplatesAPIError*>(&error);
    const auto* transport = failure ? failure->as<TemplatesAPIError::Transport>() : nullptr;
    // A cancelled transfer arrives either wrapped in Transport or as a bare URLError, and both end
    // up in cause.
    const auto* cause = transport ? &transport->error : dynamic_cast<const URLError*>(&error);
    return cause && cause->code() == URLError::cancelled;
}

QString adminErrorMessage(const Error& error) {
    if (const auto* failure = dynamic_cast<const TemplatesAPIError*>(&error)) {
        // The status is checked before the body, so a 403 with a web page still speaks of the key.
        // Cases not picked out here, such as Envelope, fall through to their own description.
        const auto* http = failure->as<TemplatesAPIError::HTTP>();
        if (http && (http->statusCode == 401 || http->statusCode == 403))
            return localized("admin.error.invalidAdminKey");
        // A web page in place of a reply says nothing to anybody.
        const QString body = http ? http->bodyText.value_or(QString()).trimmed() : QString();
        if (body.startsWith(u'<')) return format(localized("admin.error.server"), {http->statusCode});
        if (failure->as<TemplatesAPIError::Decoding>()) return localized("admin.error.unreadable");
        if (failure->as<TemplatesAPIError::MissingAdminKey>()) return localized("admin.error.missingAdminKey");
    }
    return error.localizedDescription();
}
