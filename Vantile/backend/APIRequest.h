#pragma once

#include "platform/foundation/HTTPHeaders.h"
#include "platform/foundation/RawValue.h"

class Coder;

enum class HTTPMethod { get, post };
constexpr auto rawTexts(HTTPMethod) {
    return std::array{"GET", "POST"};
}

// One call to the backend. The path is the part below the prefix: "galleries/search".
template <class Body>
struct APIRequest {
    HTTPMethod method = HTTPMethod::post;
    QString path;
    bool requiresAdminKey = false;
    Body body;
    HTTPHeaders additionalHeaders = {};
};

struct EmptyBody {
    void fields(Coder&) {}
};
