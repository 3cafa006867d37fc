#include "Vantile/templates/TemplateDownload.h"

#include "Vantile/templates/NetworkError.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UUID.h"

#include <QFile>

using namespace Qt::StringLiterals;

namespace {

// Every download gets a name of its own. What the server calls the file only ends it, and never leads out of the
// folder.
QUrl placeFor(const QUrl& address) {
    const QString name = plainFileName(lastPathComponent(address)).value_or(u"template.pellamproj"_s);
    return appendingPathComponent(FileManager::documentDirectory(), u"template_"_s + uuidString() + u'_' + name);
}

void check(const QUrl& download) {
    QFile file(download.toLocalFile());
    if (!file.open(QIODevice::ReadOnly)) throw Error(u"FileManager"_s, int(file.error()), file.errorString());
    const QByteArray start = file.read(4);
    if (start.isEmpty()) throw NetworkError(NetworkError::noData);
    if (start != "PK\x03\x04") throw NetworkError(NetworkError::invalidResponse);
}

class TemplateDownloadDelegate final : public Object, public URLSessionDownloadDelegate {
public:
    TemplateDownloadDelegate(std::function<void(double)> progress, const Continuation<QUrl>& completion)
        : progress(std::move(progress))
        , completion(completion) {}

    void didWrite(URLSessionTask&, qint64 written, qint64 expected) override {
        if (expected <= 0) return;
        const double fraction = std::clamp(double(written) / double(expected), 0.0, 1.0);
        DispatchQueue::main().async([progress = progress, fraction] { progress(fraction); });
    }

    void didFinishDownloading(URLSessionTask& task, const QUrl& file) override {
        try {
            const auto response = task.response();
            if (response && (response->status < 200 || response->status > 299))
                throw NetworkError(NetworkError::invalidResponse);
            check(file);
            const QUrl place = placeFor(task.originalRequest().url());
            FileManager::moveItem(file, place);
            completion.resume(place);
        } catch (const Error&) {
            completion.fail(std::current_exception());
        }
    }

    void didComplete(URLSessionTask&, const std::optional<URLError>& error) override {
        if (error) completion.fail(std::make_exception_ptr(*error));
    }

private:
    const std::function<void(double)> progress;
    const Continuation<QUrl> completion; // only the first answer counts
};

} // namespace

Task<QUrl> downloadTemplate(QUrl url, std::function<void(double)> progress) {
    co_return co_await continuation<QUrl>([&](const Continuation<QUrl>& completion) {
        const auto session = make<URLSession>(make<TemplateDownloadDelegate>(std::move(progress), completion));
        const auto task = session->downloadTask(URLRequest(url));
        session->finishTasksAndInvalidate();
        completion.onCancel([task] { task->cancel(); });
    });
}
