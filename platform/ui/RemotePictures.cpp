#include "platform/ui/RemotePictures.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/URLSession.h"
#include "platform/graphics/UIImage.h"

#include <QCryptographicHash>
#include <QDir>

#include <algorithm>
#include <list>

namespace {

constexpr std::size_t mostInMemory = 200;
constexpr qint64 mostBytes = 100 * 1024 * 1024;

// The latest first.
std::list<std::pair<QUrl, Ref<UIImage>>>& recentPictures() {
    static auto& pictures = *new std::list<std::pair<QUrl, Ref<UIImage>>>;
    return pictures;
}

QUrl folder() {
    return appendingPathComponent(FileManager::cachesDirectory(), QStringLiteral("pictures"));
}

QUrl fileOf(const QUrl& url) {
    const QByteArray name = QCryptographicHash::hash(absoluteString(url).toUtf8(), QCryptographicHash::Sha1).toHex();
    return appendingPathComponent(folder(), QString::fromLatin1(name));
}

// A picture that cannot be kept is loaded again some day.
void store(const QByteArray& data, const QUrl& file) {
    try {
        FileManager::createDirectory(folder());
        FileManager::write(data, file);
        qint64 bytes = 0;
        for (const QFileInfo& stored : QDir(folder().toLocalFile()).entryInfoList(QDir::Files, QDir::Time)) {
            bytes += stored.size();
            if (bytes > mostBytes) QFile::remove(stored.filePath());
        }
    } catch (const Error&) {
    }
}

} // namespace

Ref<UIImage> RemotePictures::recent(const QUrl& url) {
    auto& all = recentPictures();
    const auto known = std::ranges::find(all, url, [](const auto& entry) { return entry.first; });
    if (known == all.end()) return nullptr;
    all.splice(all.begin(), all, known);
    return known->second;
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
            if (read) store(data, file);
            return read;
        });
    }
    if (!picture) co_return nullptr;
    recentPictures().emplace_front(url, picture);
    if (recentPictures().size() > mostInMemory) recentPictures().pop_back();
    co_return picture;
}
