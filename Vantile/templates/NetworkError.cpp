/*
 * Pairs each code with a fixed English sentence and passes both to Error; invalidResponse shares
 * the closing return with values outside the enum.
 */
#include "Vantile/templates/NetworkError.h"

using namespace Qt::StringLiterals;

namespace {

const char* sentence(NetworkError::Code code) {
    switch (code) {
    case NetworkError::invalidURL:
        return "Invalid URL";
    case NetworkError::invalidResponse:
        break;
    case NetworkError::noData:
        return "No data received";
    }
    return "Invalid response from server";
}

} // namespace

NetworkError::NetworkError(Code code)
    : Error(u"NetworkError"_s, code, QString::fromLatin1(sentence(code))) {}
