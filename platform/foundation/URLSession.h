#pragma once

#include "platform/foundation/Task.h"
#include "platform/foundation/URLSessionTask.h"

#include <deque>
#include <map>

struct URLReply {
    QByteArray data;
    URLResponse response;
};

// Hears of downloads, on the session's own queue and never on the main one.
class URLSessionDownloadDelegate {
public:
    virtual ~URLSessionDownloadDelegate() = default;

    // `expected` is 0 or less when the server did not say. Reports that come too fast are skipped, never the last one.
    virtual void didWrite(URLSessionTask&, qint64 /*written*/, qint64 /*expected*/) {}
    // The file is removed after the call unless it has been moved away. It may also hold the body of an error reply.
    virtual void didFinishDownloading(URLSessionTask&, const QUrl& /*file*/) {}
    virtual void didComplete(URLSessionTask&, const std::optional<URLError>&) {}
};

// Sends requests over http and https. There is no cache and there are no cookies.
//
//     URLRequest request(url);
//     request.headers.set("Accept", "application/json");
//     const URLReply reply = co_await URLSession::shared()->data(request);
//
// Any reply counts, whatever its status; when there is none, or one of more than 64 MB, a URLError is thrown. Downloads
// may have 2 GB. Cancelling the awaiting task cancels
// the request.
class URLSession final : public Object {
public:
    static const Ref<URLSession>& shared();

    explicit URLSession(URLTransport transport = networkTransport());
    // For downloads. The session keeps the delegate until `finishTasksAndInvalidate`.
    explicit URLSession(Ref<URLSessionDownloadDelegate> delegate, URLTransport transport = networkTransport());

    Task<URLReply> data(URLRequest request);
    // The same, and tells on the main loop which fraction of the body has been sent.
    Task<URLReply> upload(URLRequest request, std::function<void(double)> progress);

    using Completion = std::function<void(const URLReply& reply, const std::optional<URLError>& error)>;
    Ref<URLSessionTask> dataTask(URLRequest request, const DispatchQueue& queue, Completion completion);

    Ref<URLSessionTask> downloadTask(URLRequest request);
    void finishTasksAndInvalidate();

private:
    // The requests to one host: a few at a time, the others wait and their time does not run.
    struct Lane {
        int running = 0;
        std::deque<Ref<URLSessionTask>> waiting;
    };

    Ref<URLSessionTask> start(URLRequest request, std::unique_ptr<URLDestination> destination);
    void begin(const Ref<URLSessionTask>& task, const QString& host);
    void didEnd(const QString& host);

    const URLTransport transport;
    const DispatchQueue queue{"URLSession"};
    std::mutex mutex;
    Ref<URLSessionDownloadDelegate> delegate;
    std::map<QString, Lane> lanes;
};
