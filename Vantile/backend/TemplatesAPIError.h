#pragma once

#include "platform/foundation/URLError.h"
#include "platform/foundation/Value.h"

#include <optional>
#include <variant>

// Why a call to the backend gave no result.
//
//     catch (const TemplatesAPIError& error) {
//         if (const auto* http = error.as<TemplatesAPIError::HTTP>(); http && http->statusCode == 404) …
//     }
class TemplatesAPIError : public Error {
public:
    struct InvalidURL {
        QString path;
        bool operator==(const InvalidURL&) const = default;
    };
    struct Transport {
        URLError error;
        bool operator==(const Transport&) const = default;
    };
    struct HTTP {
        int statusCode; // -1 for a reply that is not HTTP
        std::optional<QString> bodyText;
        bool operator==(const HTTP&) const = default;
    };
    struct Decoding {
        QString message;
        bool operator==(const Decoding&) const = default;
    };
    struct Envelope {
        QString code;
        QString message;
        std::optional<JSONValue> details;
        bool operator==(const Envelope&) const = default;
    };
    struct InvalidBaseURL {
        bool operator==(const InvalidBaseURL&) const = default;
    };
    struct MissingAPIKey {
        bool operator==(const MissingAPIKey&) const = default;
    };
    struct MissingAdminKey {
        bool operator==(const MissingAdminKey&) const = default;
    };
    using Reason =
        std::variant<InvalidURL, Transport, HTTP, Decoding, Envelope, InvalidBaseURL, MissingAPIKey, MissingAdminKey>;

    explicit TemplatesAPIError(Reason reason);

    const Reason& reason() const { return reason_; }
    template <class Case>
    const Case* as() const {
        return std::get_if<Case>(&reason_);
    }

    bool operator==(const TemplatesAPIError& other) const { return reason_ == other.reason_; }

private:
    Reason reason_;
};

// Whether somebody called the work off, the person or the screen that waited for it: nothing to tell anybody.
bool isCancellation(const Error& error);

// What the admin screens say about a failed call.
QString adminErrorMessage(const Error& error);
