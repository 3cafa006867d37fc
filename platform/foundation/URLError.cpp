#include "platform/foundation/URLError.h"

#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

const char* keyOfSentence(URLError::Code code) {
    switch (code) {
    case URLError::other:
        break;
    case URLError::cancelled:
        return "network.cancelled";
    case URLError::timedOut:
        return "network.timedOut";
    case URLError::notConnectedToInternet:
        return "network.offline";
    case URLError::dataNotAllowed:
        return "network.notAllowed";
    case URLError::cannotFindHost:
    case URLError::dnsLookupFailed:
        return "network.noSuchServer";
    case URLError::cannotConnectToHost:
        return "network.unreachable";
    case URLError::networkConnectionLost:
        return "network.lost";
    case URLError::badURL:
        return "network.badAddress";
    case URLError::unsupportedURL:
        return "network.unsupportedAddress";
    }
    return "network.failed";
}

} // namespace

URLError::URLError(Code code, const QString& description)
    : Error(u"URLError"_s, code,
            description.isEmpty() ? localized(QString::fromLatin1(keyOfSentence(code))) : description) {}
