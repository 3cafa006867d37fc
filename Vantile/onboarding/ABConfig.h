#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

#include <QString>

class URLSession;
struct BackendAddresses;

// What the backend wants to try out with this person. It is asked once in a while and remembered.
namespace ABConfig {

// Which way the first run takes. Empty until the backend has said so.
QString onboardingVariant();

// Asks anew. Without an answer within five seconds, what is known stays.
Task<> fetchABConfig(Ref<URLSession> session, BackendAddresses addresses);

} // namespace ABConfig
