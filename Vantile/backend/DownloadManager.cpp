/*
 * Downloads each set of files through a session of its own and remembers the responses by
 * identity. A FilesResponse is what callers hold; its FilesDelegate collects the tasks' reports
 * under a lock and posts progress and the end to the main loop, where the handlers run. Each file
 * is moved into place as it arrives, and the last task to complete finishes the response.
 */
#include "Vantile/backend/DownloadManager.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/URLSession.h"

#include <map>
#include <mutex>
#include <set>

using namespace Qt::StringLiterals;

namespace {

class FilesResponse final : public DownloadResponse {
public:
    explicit FilesResponse(const DownloadManager::RequestObject& request)
        : DownloadResponse(request.identity)
        , files(request.downloadingList) {}

    void start();
    // The files may have been deleted since, and it may now be about others.
    bool answers(const DownloadManager::RequestObject& request) const {
        // A download under way is joined without a look at the files. One that ended well counts
        // only while each requested file exists, and a failed one never does.
        return downloadState() == DownloadState::none ||
               (downloadState() == DownloadState::downloaded &&
                std::ranges::all_of(request.downloadingList,
                                    [](const auto& file) { return FileManager::fileExists(file.fileURL); }));
    }

    using DownloadResponse::finish;
    using DownloadResponse::report;

private:
    const std::vector<DownloadManager::Entity> files;
};

// Clears the place before the move, and makes the folder first: for /a/b/c.zip that is /a/b.
void replaceFile(const QUrl& place, const QUrl& download) {
    QUrl folder = place.adjusted(QUrl::RemoveFilename | QUrl::StripTrailingSlash);
    FileManager::createDirectory(folder);
    if (FileManager::fileExists(place)) FileManager::removeItem(place);
    FileManager::moveItem(download, place);
}

class FilesDelegate final : public Object, public URLSessionDownloadDelegate {
public:
    explicit FilesDelegate(const Ref<FilesResponse>& response)
        : response(response) {}

    void start(const Ref<URLSession>& session, const std::vector<DownloadManager::Entity>& files) {
        const std::lock_guard guard(lock); // the first reports wait until all tasks are known
        std::set<QUrl> places;
        for (const auto& [link, place] : files) {
            // Two entries with the same place make one task, and the first link wins. The task's
            // address serves only as a key to its part.
            if (places.insert(place).second) parts[session->downloadTask(URLRequest(link)).get()].place = place;
        }
        // Counts tasks, not entries: three entries for two places give 2.
        unfinished = parts.size();
    }

    void didWrite(URLSessionTask& task, qint64 written, qint64 expected) override {
        // Without a known length there is no fraction to tell; the part stays as it is until
        // didComplete sets it to 1.
        if (expected <= 0) return;
        const std::lock_guard guard(lock);
        parts[&task].fraction = std::clamp(double(written) / double(expected), 0.0, 1.0);
        report();
    }

    // A reply such as 404 also arrives as a file, so the status is checked before the move;
    // otherwise an error page would take the file's place. Errors are kept for didComplete instead
    // of leaving the callback.
    void didFinishDownloading(URLSessionTask& task, const QUrl& file) override {
        const std::lock_guard guard(lock);
        try {
            const auto reply = task.response();
            if (reply && (reply->status < 200 || reply->status > 299)) {
                throw Error(u"DownloadManager"_s, reply->status,
                            u"The server has no “%1” (%2)."_s.arg(parts[&task].place.fileName()).arg(reply->status));
            }
            replaceFile(parts[&task].place, file);
        } catch (const Error& error) {
            if (!failure) failure = error;
        }
    }

    // Comes once for each task, after its file if there was one. The first failure is the one
    // reported, but the others go on and finish waits for them all, so files that did arrive stay
    // in place.
    void didComplete(URLSessionTask& task, const std::optional<URLError>& error) override {
        const std::lock_guard guard(lock);
        if (error && !failure) failure = *error;
        // A failed part counts as done too, so the progress can reach 100 % before the failure is
        // told.
        parts[&task].fraction = 1;
        report();
        if (--unfinished > 0) return;
        // Queued behind the last report, so handlers hear of the full progress before the end.
        DispatchQueue::main().async([response = response, failure = failure] { response->finish(failure); });
    }

private:
    struct Part {
        QUrl place;
        double fraction = 0;
    };

    // Call with the lock held. Files weigh the same whatever their size: fractions of 1, 0.5 and 0
    // give 0.5. There is at least one part, since only tasks lead here.
    void report() {
        double sum = 0;
        for (const auto& [task, part] : parts)
            sum += part.fraction;
        DispatchQueue::main().async(
            [response = response, fraction = sum / double(parts.size())] { response->report(fraction); });
    }

    const Ref<FilesResponse> response;
    std::mutex lock;
    std::map<const URLSessionTask*, Part> parts;
    std::size_t unfinished = 0;
    std::optional<Error> failure;
};

void FilesResponse::start() {
    if (files.empty()) {
        // Posted rather than called, so that the caller can attach its handlers first. The
        // captured Ref keeps the response alive until then.
        DispatchQueue::main().async([self = Ref(this)] { self->finish(std::nullopt); });
        return;
    }
    // The delegate holds the response, so a running download survives even when everyone else has
    // let go of it.
    const auto delegate = make<FilesDelegate>(this);
    const auto session = make<URLSession>(delegate);
    delegate->start(session, files);
    // Lets the tasks already made run to their end, then releases the delegate.
    session->finishTasksAndInvalidate();
}

// Made on first use and never destroyed, so no response is torn down among other statics at exit.
// It has no lock, hence the main loop rule.
std::map<QString, Ref<FilesResponse>>& responses() {
    static auto& all = *new std::map<QString, Ref<FilesResponse>>();
    return all;
}

} // namespace

Ref<DownloadResponse> DownloadManager::download(const RequestObject& request) {
    // A new identity gets an empty entry here. The reference points into the map, so assigning to
    // it below replaces the remembered response.
    Ref<FilesResponse>& known = responses()[request.identity];
    if (known && known->answers(request)) return known;
    known = make<FilesResponse>(request);
    known->start();
    return known;
}

// A running download goes on and still calls its handlers; an unknown identity changes nothing.
void DownloadManager::forget(const QString& identity) {
    responses().erase(identity);
}
