#pragma once

#include "Vantile/backend/AdminAPIProvider.h"
#include "platform/foundation/URLSession.h"
#include "tests/support/TestServer.h"

using namespace Qt::StringLiterals;

// A client as the app makes them, for the server.
inline APIClient clientOf(const TestServer& server) {
    return {clientConfiguration(server.url("/"), [] { return u"key"_s; }), URLSession::shared()};
}
