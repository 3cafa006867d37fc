#pragma once

#include "platform/foundation/Object.h"

#include <QByteArrayView>

#include <functional>
#include <optional>

struct URLRequest;
struct URLResponse;
class URLError;

// Hears how one exchange with a server goes. One call at a time, on whatever thread the transport likes; the last one
// is `didFinish`.
class URLReceiver {
public:
    virtual ~URLReceiver() = default;
    // `bytes` of the request's body have left, counted from its beginning.
    virtual void didSend(qint64 bytes) = 0;
    virtual void didReceive(const URLResponse& response) = 0;
    virtual void didReceive(QByteArrayView piece) = 0;
    virtual void didFinish(const std::optional<URLError>& error) = 0;
};

// Sends one request and tells the receiver what comes back; a redirect is a reply like any other. Returns a function
// that stops the exchange. Callable on any thread. Tests put one of their own in place of the network.
using URLTransport = std::function<std::function<void()>(const URLRequest& request, Ref<URLReceiver> receiver)>;

URLTransport networkTransport();
