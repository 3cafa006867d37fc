#include "platform/foundation/URLRequest.h"

#include "platform/foundation/URL.h"

#include <algorithm>
#include <cstring>

using namespace Qt::StringLiterals;

namespace {

bool isHexDigit(char character) {
    return std::isxdigit(static_cast<unsigned char>(character));
}

// Everything that an address may hold stays as it is.
QByteArray withIllegalCharactersEncoded(const QByteArray& text) {
    QByteArray encoded;
    encoded.reserve(text.size());
    for (qsizetype index = 0; index < text.size(); ++index) {
        const char character = text[index];
        const bool isLegal = character == '%'
                                 ? index + 2 < text.size() && isHexDigit(text[index + 1]) && isHexDigit(text[index + 2])
                                 : character > ' ' && character < 0x7f && !std::strchr("\"<>\\^`{|}", character);
        if (isLegal) {
            encoded += character;
        } else {
            encoded += '%' + QByteArray(1, character).toHex().toUpper();
        }
    }
    return encoded;
}

} // namespace

URLRequest::URLRequest(const QUrl& url)
    : address(url.toEncoded(QUrl::RemoveFragment)) {}

std::optional<URLRequest> URLRequest::prepared(const QString& address) {
    const auto url = urlFromText(address);
    if (!url) return std::nullopt;
    URLRequest request(*url);
    const QByteArray text = address.toUtf8();
    const auto authority = text.indexOf("://");
    if (authority < 0) return request;
    const auto isOneOf = [](const char* ends) {
        return [ends](char character) { return std::strchr(ends, character) != nullptr; };
    };
    const auto target = std::find_if(text.begin() + authority + 3, text.end(), isOneOf("/?#"));
    const auto end = std::find_if(target, text.end(), isOneOf("#"));
    request.address = url->toEncoded(QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment) +
                      withIllegalCharactersEncoded(QByteArray(target, end - target));
    return request;
}

QUrl URLRequest::url() const {
    return QUrl::fromEncoded(address);
}

qint64 URLResponse::expectedContentLength() const {
    // The length of a packed body says nothing about what arrives here.
    if (headers.value(u"Content-Encoding"_s)) return -1;
    bool isNumber = false;
    const qint64 length = headers.value(u"Content-Length"_s).value_or(QString()).toLongLong(&isNumber);
    return isNumber && length >= 0 ? length : -1;
}
