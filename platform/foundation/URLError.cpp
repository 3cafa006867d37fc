#include "platform/foundation/URLError.h"

namespace {

const char* sentence(URLError::Code code) {
    switch (code) {
    case URLError::other:
        break;
    case URLError::cancelled:
        return "The request was cancelled.";
    case URLError::timedOut:
        return "The request timed out.";
    case URLError::notConnectedToInternet:
        return "The Internet connection appears to be offline.";
    case URLError::dataNotAllowed:
        return "The network may not be used at the moment.";
    case URLError::cannotFindHost:
        return "A server with the specified host name could not be found.";
    case URLError::cannotConnectToHost:
        return "Could not connect to the server.";
    case URLError::dnsLookupFailed:
        return "The server’s name could not be looked up.";
    case URLError::networkConnectionLost:
        return "The network connection was lost.";
    case URLError::badURL:
        return "The address is not valid.";
    case URLError::unsupportedURL:
        return "Addresses of this kind are not supported.";
    }
    return "The address could not be loaded.";
}

} // namespace

URLError::URLError(Code code, const QString& description)
    : Error(QStringLiteral("URLError"), code, description.isEmpty() ? QString::fromUtf8(sentence(code)) : description) {
}
