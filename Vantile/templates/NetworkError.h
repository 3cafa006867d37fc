#pragma once

#include "platform/foundation/Error.h"

// What is wrong with a picture or project file that did arrive.
class NetworkError : public Error {
public:
    enum Code { invalidURL, invalidResponse, noData };

    explicit NetworkError(Code code);
};
