#include "Vantile/templates/templatesErrorMessage.h"

#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/templates/NetworkError.h"
#include "platform/foundation/DecodingError.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

namespace {

QString message(const URLError& error) {
    switch (error.code()) {
    case URLError::notConnectedToInternet:
    case URLError::dataNotAllowed:
        return localized("template.error.noInternet");
    case URLError::timedOut:
        return localized("template.error.timeout");
    case URLError::cannotFindHost:
    case URLError::cannotConnectToHost:
    case URLError::dnsLookupFailed:
    case URLError::networkConnectionLost:
        return localized("template.error.serverUnreachable");
    case URLError::cancelled:
        return localized("template.error.cancelled");
    default:
        return format(localized("template.error.networkGeneric"), {error.localizedDescription()});
    }
}

} // namespace

QString templatesErrorMessage(const Error& error) {
    if (const auto* failure = dynamic_cast<const URLError*>(&error)) return message(*failure);
    if (const auto* failure = dynamic_cast<const TemplatesAPIError*>(&error)) {
        const auto* transport = failure->as<TemplatesAPIError::Transport>();
        return transport ? message(transport->error) : localized("template.error.serverUnreachable");
    }
    // Their own words are for those who read logs.
    if (const auto* failure = dynamic_cast<const NetworkError*>(&error)) {
        return localized(failure->code() == NetworkError::invalidURL ? "template.error.invalidProjectURL"
                         : failure->code() == NetworkError::noData   ? "template.error.emptyArchive"
                                                                     : "template.error.unknown");
    }
    if (error.domain().isEmpty() || dynamic_cast<const DecodingError*>(&error))
        return localized("template.error.serverUnreachable");
    const QString description = error.localizedDescription();
    return description.isEmpty() ? localized("template.error.unknown") : description;
}
