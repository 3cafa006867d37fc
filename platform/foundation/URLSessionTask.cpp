#include "platform/foundation/URLSessionTask.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/URL.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int mostExchanges = 20;

HTTPHeaders filtered(const HTTPHeaders& headers, const std::function<bool(const QString& name)>& isKept) {
    HTTPHeaders kept;
    for (const auto& [name, value] : headers) {
        if (isKept(name.toLower())) kept.set(name, value);
    }
    return kept;
}

bool isHarmless(const QString& name) {
    static const QStringList names{
        u"accept"_s, u"accept-language"_s,   u"cache-control"_s, u"content-type"_s,
        u"range"_s,  u"if-modified-since"_s, u"if-none-match"_s,
    };
    return names.contains(name);
}

// Where a reply sends the request on, if it does.
std::optional<URLRequest> redirected(const URLRequest& request, const URLResponse& response) {
    static constexpr int redirects[] = {301, 302, 303, 307, 308};
    const int status = response.status;
    if (std::find(std::begin(redirects), std::end(redirects), status) == std::end(redirects)) return std::nullopt;
    const QString location = response.headers.value(u"Location"_s).value_or(QString());
    const auto place = urlFromText(location);
    if (!place) return std::nullopt;

    const QUrl from = request.url();
    const URLRequest target = place->isRelative() ? URLRequest(from.resolved(*place)) : *URLRequest::prepared(location);
    const QUrl to = target.url();
    if (to.scheme() != QLatin1String("https") &&
        (to.scheme() != QLatin1String("http") || from.scheme() != to.scheme())) {
        return std::nullopt;
    }

    URLRequest next = request;
    next.address = target.address;
    const bool wasPost = request.method == QLatin1String("POST");
    if ((status == 303 && request.method != QLatin1String("HEAD")) || (status <= 302 && wasPost)) {
        next.method = u"GET"_s;
        next.body = {};
        next.headers =
            filtered(next.headers, [](const QString& name) { return !name.startsWith(QLatin1String("content-")); });
    }
    if (from.host() != to.host() || from.port() != to.port()) next.headers = filtered(next.headers, isHarmless);
    return next;
}

std::optional<URLError> obstacle(const URLRequest& request) {
    const QUrl url = request.url();
    if (!url.isValid() || url.isRelative()) return URLError(URLError::badURL);
    if (url.scheme() != QLatin1String("http") && url.scheme() != QLatin1String("https"))
        return URLError(URLError::unsupportedURL);
    if (url.host().isEmpty()) return URLError(URLError::badURL);
    return std::nullopt;
}

} // namespace

URLSessionTask::URLSessionTask(URLRequest request, URLTransport transport, std::unique_ptr<URLDestination> destination)
    : original(std::move(request))
    , transport(std::move(transport))
    , destination(std::move(destination))
    , current(original) {}

std::optional<URLResponse> URLSessionTask::response() const {
    const std::lock_guard guard(mutex);
    return reply;
}

void URLSessionTask::cancel() {
    end(URLError(URLError::cancelled));
}

void URLSessionTask::begin(std::function<void()> afterEnd) {
    {
        const std::lock_guard guard(mutex);
        if (!isDone) onEnd.swap(afterEnd);
    }
    if (afterEnd) return afterEnd();
    if (const auto problem = obstacle(original)) return end(problem);
    watch(original.timeout);
    send(original);
}

void URLSessionTask::send(const URLRequest& request) {
    int number = 0;
    {
        const std::lock_guard guard(mutex);
        if (isDone) return;
        current = request;
        next.reset();
        number = ++exchanges;
        lastProgress = Clock::current().mediaTime();
    }
    auto stop = transport(request, Ref(this));
    // By now the exchange may be over, the one after it begun, or the task ended by somebody else.
    {
        const std::lock_guard guard(mutex);
        if (finishedExchanges >= number) return;
        if (!isDone) stopExchange.swap(stop);
    }
    if (stop) stop();
}

void URLSessionTask::didSend(qint64 bytes) {
    const std::lock_guard guard(mutex);
    if (isDone) return;
    lastProgress = Clock::current().mediaTime();
    destination->didSend(bytes);
}

void URLSessionTask::didReceive(const URLResponse& response) {
    const std::lock_guard guard(mutex);
    lastProgress = Clock::current().mediaTime();
    next = redirected(current, response);
    if (!next) reply = response;
}

void URLSessionTask::didReceive(QByteArrayView piece) {
    {
        const std::lock_guard guard(mutex);
        lastProgress = Clock::current().mediaTime();
        if (isDone || next || destination->take(*this, piece, reply->expectedContentLength())) return;
    }
    end(URLError(URLError::other, localized("network.tooLarge")));
}

void URLSessionTask::didFinish(const std::optional<URLError>& error) {
    std::optional<URLRequest> request;
    bool isLast = false;
    {
        const std::lock_guard guard(mutex);
        finishedExchanges = exchanges;
        stopExchange = nullptr;
        if (!error) request = next;
        isLast = exchanges == mostExchanges;
    }
    if (!request) return end(error);
    if (isLast) return end(URLError(URLError::other, u"There were too many redirects."_s));
    send(*request);
}

void URLSessionTask::end(std::optional<URLError> error) {
    std::function<void()> stop;
    std::function<void()> afterEnd;
    {
        const std::lock_guard guard(mutex);
        if (std::exchange(isDone, true)) return;
        stop.swap(stopExchange);
        afterEnd.swap(onEnd);
        progressCheck.cancel();
        if (!error && !reply) error = URLError(URLError::networkConnectionLost);
    }
    if (stop) stop();
    destination->finish(*this, error);
    if (afterEnd) afterEnd();
}

void URLSessionTask::watch(double seconds) {
    const std::lock_guard guard(mutex);
    if (isDone) return;
    progressCheck =
        DispatchQueue::main().asyncAfter(seconds, weakly(this, [](URLSessionTask& self) { self.checkProgress(); }));
}

void URLSessionTask::checkProgress() {
    double left = 0;
    {
        const std::lock_guard guard(mutex);
        left = lastProgress + original.timeout - Clock::current().mediaTime();
    }
    constexpr double rounding = 0.001;
    if (left > rounding) {
        watch(left);
    } else {
        end(URLError(URLError::timedOut));
    }
}
