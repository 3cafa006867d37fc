/*
 * Finds the pictures and videos in folders and turns them into assets, looking into a file only
 * when its path, size or date of change is new. A scan loads the remembered entries once, compares
 * them with what is on the disk, examines the rest in parallel, and then builds the assets from
 * the new set of entries. If anything differs, the entries are written back and the thumbnails of
 * vanished assets are removed. The entries have no lock of their own, so scans must not overlap.
 */
#include "platform/photos/PhotoIndex.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Semaphore.h"
#include "platform/foundation/UTType.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/media/AVAsset.h"
#include "platform/photos/ExifDate.h"
#include "platform/photos/Thumbnails.h"

#include <QDataStream>
#include <QDateTime>
#include <QDirIterator>
#include <QFile>

#include <algorithm>
#include <set>

namespace {

// Has to change whenever the fields or their order in save() and load() do, as the stream does not
// describe itself.
constexpr quint32 version = 1;
// Sizes and dates stand near the start of a picture.
constexpr qint64 headSize = 256 * 1024;
// Longer clips are videos of their own, whatever lies beside them.
constexpr double longestPairedVideo = 5;

QUrl indexFile() {
    return appendingPathComponent(FileManager::cachesDirectory(), "photos.index");
}

// The folder stays in the result, so a picture and a clip pair up only when they lie side by side:
// "/a/sea.jpg" and "/a/sea.mov" both give "/a/sea".
QString withoutExtension(const QString& path) {
    return path.left(path.lastIndexOf(u'.'));
}

PHAsset::Facts examinePicture(const QString& path) {
    QFile file(path);
    // Empty facts have the type `unknown`. Such an entry is still remembered, so the file is not
    // tried again until it changes, and assets() passes over it.
    if (!file.open(QFile::ReadOnly)) return {};
    const QByteArray head = file.read(headSize);
    Ref<CGImageSource> source = CGImageSource::create(head);
    // If the head is not enough to make sense of the picture, the rest is read and joined to it.
    // The date below is still looked for in the head alone.
    if (!source && !file.atEnd()) source = CGImageSource::create(head + file.readAll());
    if (!source) return {};
    // Width and height are those after turning: 4000 by 3000 with a quarter turn becomes 3000 by
    // 4000.
    const CGRect upright = applying(CGRect({}, source->size(0)), uprighting(source->orientation()));
    return {.mediaType = PHAssetMediaType::image,
            .pixelWidth = int(upright.width()),
            .pixelHeight = int(upright.height()),
            .creationDate = exifDate(head).value_or(Date())};
}

PHAsset::Facts examineVideo(const QString& path) {
    const auto film = make<AVURLAsset>(QUrl::fromLocalFile(path));
    const std::vector<Ref<AVAssetTrack>> tracks = film->tracks(AVMediaType::video);
    if (tracks.empty()) return {};
    const CGRect upright = applying(CGRect({}, tracks[0]->naturalSize()), tracks[0]->preferredTransform());
    return {.mediaType = PHAssetMediaType::video,
            .pixelWidth = int(upright.width()),
            .pixelHeight = int(upright.height()),
            .duration = film->duration().seconds(),
            .creationDate = film->creationDate().value_or(Date())};
}

} // namespace

PHAsset::Facts PhotoIndex::examine(const QString& path) {
    PHAsset::Facts facts =
        UTType::ofFile(path).parent == QLatin1String("public.movie") ? examineVideo(path) : examinePicture(path);
    // An empty Date stands for "none found"; the file's own date of change takes its place, so
    // that sorting has something to go by.
    if (facts.creationDate == Date()) {
        const QDateTime changed = QFileInfo(path).lastModified();
        facts.creationDate = Date::since1970(double(changed.toMSecsSinceEpoch()) / 1000);
    }
    return facts;
}

void PhotoIndex::load() {
    // Marked as loaded before anything can fail. A missing or unreadable file is not tried again,
    // and the folders are examined afresh instead.
    if (std::exchange(isLoaded, true)) return;
    QFile file(indexFile().toLocalFile());
    if (!file.open(QFile::ReadOnly)) return;
    QDataStream stream(&file);
    quint32 writtenVersion = 0;
    stream >> writtenVersion;
    if (writtenVersion != version) return;
    while (!stream.atEnd()) {
        QString path;
        Entry entry;
        qint32 type = 0, width = 0, height = 0;
        stream >> path >> entry.size >> entry.modified >> type >> width >> height >> entry.facts.duration >>
            entry.facts.creationDate.timeIntervalSinceReferenceDate;
        // A file that breaks off keeps the entries read before the break; the others count as new
        // in update().
        if (stream.status() != QDataStream::Ok) return;
        // Keeps a damaged number within the values of the enum, which end at 2 for video.
        entry.facts.mediaType = PHAssetMediaType(std::clamp<qint32>(type, 0, 2));
        entry.facts.pixelWidth = width;
        entry.facts.pixelHeight = height;
        entries[path] = entry;
    }
}

void PhotoIndex::save() const {
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream << version;
    // The date of change as a Date is not written, because update() derives it anew from
    // `modified`.
    for (const auto& [path, entry] : entries) {
        stream << path << entry.size << entry.modified << qint32(entry.facts.mediaType)
               << qint32(entry.facts.pixelWidth) << qint32(entry.facts.pixelHeight) << entry.facts.duration
               << entry.facts.creationDate.timeIntervalSinceReferenceDate;
    }
    try {
        FileManager::write(bytes, indexFile());
    } catch (const Error&) {
        // It will be found out again next time.
    }
}

std::vector<Ref<PHAsset>> PhotoIndex::scan(const std::vector<QString>& folders) {
    load();
    // The order matters: update() compares with what load() brought, and assets() reads what
    // update() leaves behind.
    const bool hasChanged = update(folders);
    std::vector<Ref<PHAsset>> found = assets();
    if (hasChanged) {
        save();
        Thumbnails::removeOthers(found);
    }
    return found;
}

bool PhotoIndex::update(const std::vector<QString>& folders) {
    std::map<QString, Entry> found;
    // Pointers into `found` stay valid while more files are added, because a std::map does not
    // move its elements.
    std::vector<std::pair<const QString, Entry>*> unknown;
    for (const QString& folder : folders) {
        QDirIterator files(folder, QDir::Files | QDir::Readable, QDirIterator::Subdirectories);
        while (files.hasNext()) {
            const QString path = files.next();
            const QFileInfo info = files.fileInfo();
            // A link may lead to a pipe or a device, which has no end.
            if (UTType::ofFile(path).parent.isEmpty() || !info.isFile()) continue;
            const auto [place, isNew] = found.try_emplace(path);
            // Folders may lie within each other, and then the same file turns up more than once.
            if (!isNew) continue;
            place->second.size = info.size();
            place->second.modified = info.lastModified().toMSecsSinceEpoch();
            const auto known = entries.find(path);
            if (known != entries.end() && known->second.size == place->second.size &&
                known->second.modified == place->second.modified) {
                place->second.facts = known->second.facts;
            } else {
                unknown.push_back(&*place);
            }
        }
    }

    Semaphore examined(0);
    for (auto* const file : unknown) {
        // Each block writes to an entry of its own, and the map itself is not changed meanwhile,
        // so no lock is needed.
        DispatchQueue::global(QualityOfService::userInitiated).async([file, &examined] {
            file->second.facts = examine(file->first);
            examined.signal();
        });
    }
    // All blocks must be done before going on, as they refer to `found` and `examined` on this
    // stack.
    for (std::size_t i = 0; i < unknown.size(); ++i)
        examined.wait();
    for (auto& [path, entry] : found)
        entry.facts.modificationDate = Date::since1970(double(entry.modified) / 1000);
    // Without unknown files each one found was also in `entries`. Equal counts then mean the same
    // set, and a smaller count means that files have gone.
    const bool hasChanged = !unknown.empty() || found.size() != entries.size();
    entries = std::move(found);
    return hasChanged;
}

std::vector<Ref<PHAsset>> PhotoIndex::assets() const {
    std::map<QString, const std::pair<const QString, Entry>*> clips;
    for (const auto& entry : entries) {
        const PHAsset::Facts& facts = entry.second.facts;
        // Of several clips with one name the last path wins: next to "a.mov", "a.mp4" is taken and
        // the other stays a video of its own.
        if (facts.mediaType == PHAssetMediaType::video && facts.duration <= longestPairedVideo)
            clips[withoutExtension(entry.first)] = &entry;
    }
    std::vector<Ref<PHAsset>> assets;
    std::set<QString> paired;
    for (const auto& [path, entry] : entries) {
        if (entry.facts.mediaType != PHAssetMediaType::image) continue;
        const auto clip = clips.find(withoutExtension(path));
        // A clip goes to one picture only. With "a.heic", "a.jpg" and "a.mov", the first in order
        // of path, "a.heic", gets it, and "a.jpg" is a plain photo.
        if (clip == clips.end() || !paired.insert(clip->second->first).second) {
            assets.push_back(make<PHAsset>(QUrl::fromLocalFile(path), entry.facts));
            continue;
        }
        PHAsset::Facts facts = entry.facts;
        facts.duration = clip->second->second.facts.duration;
        assets.push_back(make<PHAsset>(QUrl::fromLocalFile(path), facts, QUrl::fromLocalFile(clip->second->first)));
    }
    // Clips that found a picture are left out here, or they would show up twice.
    for (const auto& [path, entry] : entries) {
        if (entry.facts.mediaType == PHAssetMediaType::video && !paired.contains(path))
            assets.push_back(make<PHAsset>(QUrl::fromLocalFile(path), entry.facts));
    }
    std::sort(assets.begin(), assets.end(), [](const auto& a, const auto& b) {
        // Equal dates fall back on the name.
        if (a->creationDate() != b->creationDate()) return a->creationDate() > b->creationDate();
        return a->filename() < b->filename();
    });
    return assets;
}
