#pragma once

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/URLError.h"
#include "platform/foundation/URLRequest.h"
#include "platform/foundation/URLTransport.h"

#include <memory>
#include <mutex>

class URLSessionTask;

// Where a task leaves what it receives.
class URLDestination {
public:
    virtual ~URLDestination() = default;

    virtual void didSend(qint64) {}
    // False when it cannot be kept, or is too large. `expected` is the size of the whole, or -1.
    virtual bool take(URLSessionTask& task, QByteArrayView piece, qint64 expected) = 0;
    // Comes once and last.
    virtual void finish(URLSessionTask& task, const std::optional<URLError>& error) = 0;
};

// One request with all the redirects on its way. It fails when nothing has moved for as long as the request allows.
//
// A redirect from https to http is not followed but is the reply. One that leads to another host takes only headers
// along that hold no secret: keys and the like stay behind.
class URLSessionTask final : public Object, public URLReceiver {
public:
    URLSessionTask(URLRequest request, URLTransport transport, std::unique_ptr<URLDestination> destination);

    const URLRequest& originalRequest() const { return original; }
    std::optional<URLResponse> response() const;

    // Ends the task with URLError::cancelled, unless it has ended. Any thread.
    void cancel();

    // `onEnd` is called when the task has ended and its destination knows: at once for one that was cancelled before.
    void begin(std::function<void()> onEnd);

    void didSend(qint64 bytes) override;
    void didReceive(const URLResponse& response) override;
    void didReceive(QByteArrayView piece) override;
    void didFinish(const std::optional<URLError>& error) override;

private:
    void send(const URLRequest& request);
    void end(std::optional<URLError> error);
    void watch(double seconds);
    void checkProgress();

    const URLRequest original;
    const URLTransport transport;
    const std::unique_ptr<URLDestination> destination;

    mutable std::mutex mutex;
    std::function<void()> onEnd;
    URLRequest current;
    int exchanges = 0;
    int finishedExchanges = 0;
    std::function<void()> stopExchange;
    std::optional<URLRequest> next;
    std::optional<URLResponse> reply;
    double lastProgress = 0;
    DispatchWorkItem progressCheck;
    bool isDone = false;
};
