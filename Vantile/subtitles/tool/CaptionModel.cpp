#include "Vantile/subtitles/tool/CaptionModel.h"

#include "PellamFoundation/Setting.h"
#include "Vantile/store/explanation.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/URLError.h"
#include "platform/foundation/URLSession.h"
#include "platform/speech/SentenceEngine.h"

#include <QCryptographicHash>
#include <QFile>
#include <QFileInfo>

#include <cerrno>

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 pieceSize = 4 << 20;

enum Fault { unsafeAddress = 1, strangeReply, otherFile };

Error fault(Fault code, const char* what) {
    return {u"CaptionModel"_s, code, QString::fromLatin1(what)};
}

QUrl unfinishedFile() {
    return QUrl(SentenceEngine::modelFile().toString() + u".part"_s);
}

// What is fetched becomes a model for a program, so nobody on the way may have changed it.
bool isSafe(const QUrl& address) {
    return address.scheme() == "https"_L1 || (address.scheme() == "http"_L1 && address.host() == "127.0.0.1"_L1);
}

void append(const QByteArray& bytes, const QUrl& to) {
    QFile file(to.toLocalFile());
    const bool isWritten = file.open(QFile::Append | QFile::Unbuffered) && file.write(bytes) == bytes.size();
    if (!isWritten) throw Error(u"FileError"_s, errno, u"The model cannot be written: "_s + file.errorString());
}

QByteArray checksum(const QUrl& url) {
    QFile file(url.toLocalFile());
    QCryptographicHash hash(QCryptographicHash::Sha256);
    return file.open(QFile::ReadOnly) && hash.addData(&file) ? hash.result().toHex() : QByteArray();
}

// A line that was kept open may have gone meanwhile, which only shows when it is used.
Task<URLReply> replyTo(URLRequest request) {
    try {
        co_return co_await URLSession::shared()->data(request);
    } catch (const URLError&) {
        if (Task<>::isCancelled()) throw;
    }
    co_return co_await URLSession::shared()->data(request);
}

QString explained(const Error& error) {
    if (isDiskFull(error)) return localized("captions.model_no_room");
    if (error.domain() == "CaptionModel"_L1 && error.code() == otherFile) return localized("captions.model_other_file");
    return localized(error.domain() == "URLError"_L1 ? u"captions.model_no_network"_s : u"captions.model_failed"_s);
}

} // namespace

const Ref<CaptionModel>& CaptionModel::shared() {
    static const Ref<CaptionModel> only = make<CaptionModel>();
    return only;
}

CaptionModel::Source CaptionModel::usualSource() {
    const auto chosen = [](const char* name, const char* usual) {
        const QString own = setting(name);
        return own.isEmpty() ? QString::fromLatin1(usual) : own;
    };
    return {QUrl(chosen("VANTILE_SPEECH_MODEL", "https://huggingface.co/ggerganov/whisper.cpp/resolve/"
                                                "5359861c739e955e79d9a303bcbc70fb988958b1/ggml-small-q5_1.bin")),
            chosen("VANTILE_SPEECH_MODEL_SIZE", "190085487").toLongLong(),
            chosen("VANTILE_SPEECH_MODEL_SHA256", "ae85e4a935d7a567bd102fe55afc16bb595bdb618e11b2fc7591bc08120411bb")
                .toLatin1()};
}

CaptionModel::CaptionModel(Source source)
    : source(std::move(source)) {}

bool CaptionModel::isWanted() const {
    return SentenceEngine::hasProgram() && !FileManager::fileExists(SentenceEngine::modelFile());
}

void CaptionModel::fetch() {
    if (progress.get()) return;
    progress = 0.0;
    failure = QString();
    run = Task<>::start([self = Ref(this)] { return self->receive(); });
}

void CaptionModel::cancel() {
    run.cancel();
}

Task<> CaptionModel::receive() {
    const Ref<CaptionModel> self(this);
    try {
        co_await receivePieces();
    } catch (const Error& error) {
        progress = std::nullopt;
        if (Task<>::isCancelled()) co_return;
        print(u"The model for captions did not come: "_s + error.localizedDescription());
        // Somebody needs the room more than a part of a file.
        if (isDiskFull(error)) FileManager::removeItem(unfinishedFile());
        failure = explained(error);
        co_return;
    }
    progress = std::nullopt;
    didArrive.send();
}

Task<> CaptionModel::receivePieces() {
    const Ref<CaptionModel> self(this);
    if (!isSafe(source.address)) throw fault(unsafeAddress, "Models come over https only.");
    const QUrl model = SentenceEngine::modelFile(), file = unfinishedFile();
    FileManager::createDirectory(QUrl::fromLocalFile(QFileInfo(model.toLocalFile()).path()));
    qint64 size = FileManager::fileSize(file).value_or(0);
    while (size < source.size) {
        progress = double(size) / double(source.size);
        const qint64 end = std::min(size + pieceSize, source.size);
        URLRequest request(source.address);
        request.headers.set(u"Range"_s, u"bytes=%1-%2"_s.arg(size).arg(end - 1));
        const URLReply reply = co_await replyTo(request);
        // A server may send all of it each time.
        const bool isWhole = reply.response.status == 200 && size == 0 && reply.data.size() == source.size;
        const QString place = reply.response.headers.value(u"Content-Range"_s).value_or(QString());
        const bool isPiece = reply.response.status == 206 && reply.data.size() == end - size &&
                             place.startsWith(u"bytes %1-"_s.arg(size));
        if (!isWhole && !isPiece) throw fault(strangeReply, "The server sent something else than the model.");
        append(reply.data, file);
        size += reply.data.size();
    }
    progress = 1.0;
    const QByteArray sum = co_await onPool([file] { return checksum(file); });
    if (sum != source.sha256) {
        FileManager::removeItem(file);
        throw fault(otherFile, "The checksum is another one.");
    }
    FileManager::moveItem(file, model);
}
