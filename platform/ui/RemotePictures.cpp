/*
 * Looks for a picture in memory, then in a file, and last on the net. What comes from the net is
 * decoded and stored on a pool, and load() remembers a decoded picture under its address, so the
 * next recent() finds it without waiting.
 */
#include "platform/ui/RemotePictures.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/MemoryCache.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/URLSession.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

#include <QCryptographicHash>
#include <QDir>

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 mostBytes = 100 * 1024 * 1024;

MemoryCache<Ref<UIImage>>& memory() {
    // Made at the first use and not destroyed, so it is still there for threads that run while the
    // program ends.
    static auto& pictures = *new MemoryCache<Ref<UIImage>>(100, mostBytes);
    return pictures;
}

qint64 bytesOf(const UIImage& picture) {
    if (const Ref<CGImage>& pixels = picture.cgImage()) return pixels->bytesPerRow() * pixels->height();
    const double scale = picture.scale();
    // Without pixels at hand, four bytes each are assumed: 100 by 50 at scale 2 gives 200 * 100 *
    // 4 = 80000. An empty picture counts as 4.
    return std::max(qint64(1), qint64(picture.size().width * scale * picture.size().height * scale) * 4);
}

QUrl folder() {
    return appendingPathComponent(FileManager::cachesDirectory(), u"pictures"_s);
}

QUrl fileOf(const QUrl& url) {
    // The hash turns an address of any length into 40 hex digits, which fit as a file name.
    const QByteArray name = QCryptographicHash::hash(absoluteString(url).toUtf8(), QCryptographicHash::Sha1).toHex();
    return appendingPathComponent(folder(), QString::fromLatin1(name));
}

// A picture that cannot be kept is loaded again some day.
void store(const QByteArray& data, const QUrl& file) {
    try {
        FileManager::createDirectory(folder());
        FileManager::write(data, file);
        qint64 bytes = 0;
        // QDir::Time lists the newest first, so the oldest files go. With 60, 30 and 20 MB the sum
        // passes the limit at the third, which is removed.
        for (const QFileInfo& stored : QDir(folder().toLocalFile()).entryInfoList(QDir::Files, QDir::Time)) {
            bytes += stored.size();
            if (bytes > mostBytes) QFile::remove(stored.filePath());
        }
    } catch (const Error&) {
    }
}

} // namespace

Ref<UIImage> RemotePictures::recent(const QString& key) {
    return memory().object(key).value_or(nullptr);
}

void RemotePictures::remember(const QString& key, const Ref<UIImage>& picture) {
    memory().setObject(key, picture, bytesOf(*picture));
}

Ref<UIImage> RemotePictures::recent(const QUrl& url) {
    return recent(absoluteString(url));
}

std::optional<QUrl> RemotePictures::storedFile(const QUrl& url) {
    const QUrl file = fileOf(url);
    return FileManager::fileExists(file) ? std::optional(file) : std::nullopt;
}

Task<Ref<UIImage>> RemotePictures::load(QUrl url) {
    if (const Ref<UIImage> known = recent(url)) co_return known;
    const std::optional<QUrl> near = url.isLocalFile() ? url : storedFile(url);
    Ref<UIImage> picture;
    if (near) {
        picture = co_await onPool([near] { return UIImage::fromData(FileManager::read(*near)); });
    } else {
        const QByteArray data = (co_await URLSession::shared()->data(URLRequest(url))).data;
        picture = co_await onPool([data, file = fileOf(url)] {
            const Ref<UIImage> read = UIImage::fromData(data);
            // Data that is no picture is not stored, or it would be found there the next time.
            if (read) store(data, file);
            return read;
        });
    }
    if (!picture) co_return nullptr;
    remember(absoluteString(url), picture);
    co_return picture;
}
