#include "platform/foundation/URLSession.h"

#include "platform/foundation/FileManager.h"

#include <QTemporaryFile>

#include <atomic>

using namespace Qt::StringLiterals;

namespace {

constexpr int mostRequestsToOneHost = 6;

// A server that never comes to an end must fill neither the memory nor the disk.
constexpr qint64 mostInMemory = 64LL << 20, mostOnDisk = 2LL << 30;

// A growing number on its way to a slower reader, who gets the newest and misses those between.
class Newest {
public:
    // True when the reader has to be told that there is something to take.
    bool put(qint64 number) {
        value = number;
        return !isAnnounced.exchange(true);
    }
    qint64 take() {
        isAnnounced = false;
        return value;
    }

private:
    std::atomic<qint64> value = 0;
    std::atomic<bool> isAnnounced = false;
};

qint64 sizeOf(const URLBody& body) {
    const auto* file = std::get_if<BodyFile>(&body);
    return file ? FileManager::fileSize(file->url).value_or(0) : std::get<QByteArray>(body).size();
}

class InMemory final : public URLDestination {
public:
    InMemory(const DispatchQueue& queue, URLSession::Completion completion)
        : queue(queue)
        , completion(std::move(completion)) {}

    void reportSent(qint64 size, std::function<void(double)> report) {
        total = size;
        progress = std::move(report);
    }

    void didSend(qint64 bytes) override {
        if (!progress || !sent->put(bytes)) return;
        queue.async(
            [sent = sent, total = total, progress = progress] { progress(static_cast<double>(sent->take()) / total); });
    }
    bool take(URLSessionTask&, QByteArrayView piece, qint64 expected) override {
        if (std::max(expected, data.size() + piece.size()) > mostInMemory) return false;
        data.append(piece);
        return true;
    }
    void finish(URLSessionTask& task, const std::optional<URLError>& error) override {
        // The closures go along, so that what they hold ends on the queue where it is used.
        queue.async([reply = URLReply{std::move(data), task.response().value_or(URLResponse())}, error,
                     completion = std::move(completion), progress = std::move(progress)] { completion(reply, error); });
    }

private:
    const DispatchQueue queue;
    URLSession::Completion completion;
    std::function<void(double)> progress;
    const std::shared_ptr<Newest> sent = std::make_shared<Newest>();
    double total = 0;
    QByteArray data;
};

class OnDisk final : public URLDestination {
public:
    OnDisk(const DispatchQueue& queue, Ref<URLSessionDownloadDelegate> delegate)
        : queue(queue)
        , delegate(std::move(delegate)) {
        file->open();
    }

    bool take(URLSessionTask& task, QByteArrayView piece, qint64 expected) override {
        if (std::max(expected, file->pos() + piece.size()) > mostOnDisk) return false;
        if (file->write(piece.data(), piece.size()) != piece.size() || !file->flush()) return false;
        if (written->put(file->pos())) {
            queue.async([written = written, delegate = delegate, task = Ref(&task), expected] {
                delegate->didWrite(*task, written->take(), expected);
            });
        }
        return true;
    }
    void finish(URLSessionTask& task, const std::optional<URLError>& error) override {
        queue.async([file = std::move(file), delegate = std::move(delegate), task = Ref(&task), error]() mutable {
            if (!error) delegate->didFinishDownloading(*task, QUrl::fromLocalFile(file->fileName()));
            file.reset();
            delegate->didComplete(*task, error);
            // Delegates hold closures of screens, which must not end here.
            DispatchQueue::main().async([delegate = std::move(delegate)] {});
        });
    }

private:
    const DispatchQueue queue;
    Ref<URLSessionDownloadDelegate> delegate;
    std::shared_ptr<QTemporaryFile> file =
        std::make_shared<QTemporaryFile>(FileManager::temporaryDirectory().toLocalFile() + u"/download"_s);
    const std::shared_ptr<Newest> written = std::make_shared<Newest>();
};

} // namespace

const Ref<URLSession>& URLSession::shared() {
    static const auto& only = *new Ref<URLSession>(make<URLSession>());
    return only;
}

URLSession::URLSession(URLTransport transport)
    : transport(std::move(transport)) {}

URLSession::URLSession(Ref<URLSessionDownloadDelegate> delegate, URLTransport transport)
    : transport(std::move(transport))
    , delegate(std::move(delegate)) {}

Task<URLReply> URLSession::data(URLRequest request) {
    return upload(std::move(request), nullptr);
}

Task<URLReply> URLSession::upload(URLRequest request, std::function<void(double)> progress) {
    // The task may first be awaited when the caller has dropped the session.
    return [](Ref<URLSession> self, URLRequest request, std::function<void(double)> progress) -> Task<URLReply> {
        co_return co_await continuation<URLReply>([&](const Continuation<URLReply>& answer) {
            auto destination =
                std::make_unique<InMemory>(DispatchQueue::main(), [answer](const URLReply& reply, const auto& error) {
                    if (error) {
                        answer.fail(std::make_exception_ptr(*error));
                    } else {
                        answer.resume(reply);
                    }
                });
            if (progress) destination->reportSent(sizeOf(request.body), std::move(progress));
            const auto task = self->start(std::move(request), std::move(destination));
            answer.onCancel([task] { task->cancel(); });
        });
    }(Ref(this), std::move(request), std::move(progress));
}

Ref<URLSessionTask> URLSession::dataTask(URLRequest request, const DispatchQueue& queue, Completion completion) {
    return start(std::move(request), std::make_unique<InMemory>(queue, std::move(completion)));
}

Ref<URLSessionTask> URLSession::downloadTask(URLRequest request) {
    Ref<URLSessionDownloadDelegate> listener;
    {
        const std::lock_guard guard(mutex);
        listener = delegate;
    }
    return start(std::move(request), std::make_unique<OnDisk>(queue, std::move(listener)));
}

void URLSession::finishTasksAndInvalidate() {
    const std::lock_guard guard(mutex);
    delegate = nullptr;
}

Ref<URLSessionTask> URLSession::start(URLRequest request, std::unique_ptr<URLDestination> destination) {
    const QString host = request.url().authority();
    const auto task = make<URLSessionTask>(std::move(request), transport, std::move(destination));
    {
        const std::lock_guard guard(mutex);
        Lane& lane = lanes[host];
        if (lane.running == mostRequestsToOneHost) {
            lane.waiting.push_back(task);
            return task;
        }
        ++lane.running;
    }
    begin(task, host);
    return task;
}

void URLSession::begin(const Ref<URLSessionTask>& task, const QString& host) {
    task->begin([self = Ref(this), host] { self->didEnd(host); });
}

void URLSession::didEnd(const QString& host) {
    Ref<URLSessionTask> next;
    {
        const std::lock_guard guard(mutex);
        const auto lane = lanes.find(host);
        if (lane->second.waiting.empty()) {
            if (--lane->second.running == 0) lanes.erase(lane);
            return;
        }
        next = std::move(lane->second.waiting.front());
        lane->second.waiting.pop_front();
    }
    begin(next, host);
}
