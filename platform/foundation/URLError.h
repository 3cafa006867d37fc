#pragma once

#include "platform/foundation/Error.h"

// Why an address could not be loaded. `code()` is one of these:
class URLError : public Error {
public:
    enum Code {
        other,
        cancelled,
        timedOut,
        notConnectedToInternet,
        dataNotAllowed,
        cannotFindHost,
        cannotConnectToHost,
        dnsLookupFailed,
        networkConnectionLost,
        badURL,
        unsupportedURL,
    };

    // Every code has a sentence of its own; `other` is told by `description`.
    explicit URLError(Code code, const QString& description = {});
};
