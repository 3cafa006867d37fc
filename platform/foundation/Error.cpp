#include "platform/foundation/Error.h"

Error::Error(QString domain, int code, QString localizedDescription)
    : domain_(std::move(domain))
    , code_(code)
    , description(std::move(localizedDescription))
    , utf8(description.toUtf8()) {}

bool Error::operator==(const Error& other) const {
    return domain_ == other.domain_ && code_ == other.code_ && description == other.description;
}
