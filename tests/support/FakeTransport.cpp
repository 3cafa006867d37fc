/*
 * Records each request as an exchange and lets the test play the server by calling the receiver
 * itself.
 */
#include "tests/support/FakeTransport.h"

void FakeTransport::Exchange::answer(int status, const QByteArray& body, const HTTPHeaders& headers) {
    // An exchange can be ended only once, since its receiver is taken out before the callbacks
    // run.
    const auto listener = std::exchange(receiver, nullptr);
    listener->didReceive(URLResponse{.url = request.url(), .status = status, .headers = headers});
    if (!body.isEmpty()) listener->didReceive(QByteArrayView(body));
    listener->didFinish(std::nullopt);
}

void FakeTransport::Exchange::fail(URLError::Code code) {
    std::exchange(receiver, nullptr)->didFinish(URLError(code));
}

URLTransport FakeTransport::transport() {
    return [this](const URLRequest& request, Ref<URLReceiver> receiver) -> std::function<void()> {
        const auto exchange = std::make_shared<Exchange>(Exchange{request, std::move(receiver)});
        exchanges.push_back(exchange);
        // Held weakly, so stopping does nothing once the exchange is gone.
        return [watched = std::weak_ptr(exchange)] {
            if (const auto stopped = watched.lock()) stopped->isStopped = true;
        };
    };
}
