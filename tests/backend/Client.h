#pragma once

#include "Vantile/backend/AdminAPIProvider.h"
#include "platform/foundation/URLSession.h"
#include "tests/support/TestServer.h"

// A client as the app makes them, for the server.
inline APIClient clientOf(const TestServer& server) {
    return {clientConfiguration(server.url("/"), [] { return QStringLiteral("key"); }), URLSession::shared()};
}
