/*
 * Lists the photos and videos in the chosen folders and saves new ones among them. Both jobs run
 * on queues of their own and post their results to the main loop; the setting for the folders and
 * the authorization are read before the work is handed over. Fetching goes through one PhotoIndex
 * that is kept between calls. Saving first writes everything under hidden names and only then
 * gives out the real ones, so a failure on the way can be undone by removing the drafts.
 */
#include "platform/photos/PHPhotoLibrary.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/MainLoop.h"
#include "platform/foundation/UUID.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/photos/PhotoIndex.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QStandardPaths>

#include <cerrno>
#include <set>

namespace {

std::vector<QString> folders() {
    const auto chosen = UserDefaults::standard().value<std::vector<QString>>("photoLibraryFolders");
    // An empty list counts as no choice. The result therefore has at least one folder, which
    // ownFolder() needs for its front().
    if (chosen && !chosen->empty()) return *chosen;
    return {QStandardPaths::writableLocation(QStandardPaths::PicturesLocation),
            QStandardPaths::writableLocation(QStandardPaths::MoviesLocation)};
}

// PhotoIndex may be used by one thread at a time, so its scans all go through this queue.
const DispatchQueue& indexQueue() {
    static const DispatchQueue queue("photos", QualityOfService::userInitiated);
    return queue;
}

// Apart from the queue of the index, so that a long copy does not hold up fetching.
const DispatchQueue& savingQueue() {
    static const DispatchQueue queue("photos.saving", QualityOfService::userInitiated);
    return queue;
}

Error photosError(PHPhotosError::Code code) {
    const char* const text = code == PHPhotosError::notEnoughSpace    ? "There is not enough room on the disk."
                             : code == PHPhotosError::missingResource ? "The file could not be found."
                                                                      : "The folder for pictures cannot be written to.";
    return {PHPhotosError::domain, code, text};
}

// Removes what is not taken over.
class Draft {
public:
    explicit Draft(const QString& path)
        : path(path) {}
    // The emptied path tells the destructor of the old draft to leave the file alone. Without it,
    // a growing vector would delete the files it has just moved over.
    Draft(Draft&& other) noexcept
        : path(std::exchange(other.path, {})) {}
    ~Draft() {
        if (!path.isEmpty()) QFile::remove(path);
    }

    // False when the name is taken.
    bool rename(const QString& target) {
        // QFile::rename does not overwrite an existing file but fails. After a success the path
        // follows the file, so the destructor still removes it when a later addition goes wrong.
        if (!QFile::rename(path, target)) return false;
        path = target;
        return true;
    }
    void keep() { path.clear(); }

    QString path;
};

// Turns the system's error numbers for a full disk or a forbidden place into the codes of
// PHPhotosError; others pass through with their own number.
[[noreturn]] void throwReason(int number, const QString& description) {
    if (number == ENOSPC || number == EDQUOT) throw photosError(PHPhotosError::notEnoughSpace);
    if (number == EACCES || number == EPERM || number == EROFS) throw photosError(PHPhotosError::accessRestricted);
    throw Error("NSPOSIXErrorDomain", number, description);
}

void copy(QIODevice& source, QFile& target) {
    constexpr qint64 blockSize = 1 << 20;
    // Copies in blocks of 1 MiB, so a long film is never in memory as a whole.
    while (!source.atEnd()) {
        const QByteArray block = source.read(blockSize);
        // Cleared so that throwReason() does not report a number left over from an earlier call.
        errno = 0;
        // Nothing read before the end is an error; going on would loop forever.
        if (block.isEmpty()) throw Error("NSPOSIXErrorDomain", EIO, source.errorString());
        // write() may only fill a buffer. The flush makes a full disk show here, while its errno
        // is fresh.
        if (target.write(block) != block.size() || !target.flush()) throwReason(errno, target.errorString());
    }
}

} // namespace

PHPhotoLibrary& PHPhotoLibrary::shared() {
    static PHPhotoLibrary library;
    return library;
}

QString PHPhotoLibrary::ownFolder() {
    return folders().front() + "/" + Bundle::main().info("CFBundleDisplayName").value_or("Saved");
}

void PHPhotoLibrary::fetchAssets(std::optional<PHAssetMediaType> type, std::function<void(const Assets&)> completion) {
    if (status != PHAuthorizationStatus::authorized)
        return MainLoop::post([completion = std::move(completion)] { completion({}); });
    // The folders are looked up now, on the caller's thread, and travel with the block.
    indexQueue().async([type, completion = std::move(completion), folders = folders()] {
        // Lives on between fetches, so the next scan looks only into files that are new or have
        // changed.
        static PhotoIndex index;
        Assets assets = index.scan(folders);
        std::erase_if(assets, [&](const Ref<PHAsset>& asset) { return type && asset->mediaType() != *type; });
        MainLoop::post([completion, assets = std::move(assets)] { completion(assets); });
    });
}

void PHPhotoLibrary::requestAuthorization(std::function<void(PHAuthorizationStatus)> completion) {
    MainLoop::post([this, completion = std::move(completion)] { completion(status); });
}

void PHPhotoLibrary::Changes::addAsset(PHAssetResourceType, const QUrl& file) {
    additions.push_back({.file = file, .data = {}, .name = file.fileName()});
}

void PHPhotoLibrary::Changes::addAsset(PHAssetResourceType type, const QByteArray& data) {
    // The bytes decide on the extension where they are known to be JPEG, GIF or HEIC; otherwise
    // the given type does.
    const Ref<CGImageSource> picture = CGImageSource::create(data);
    const char* extension = type == PHAssetResourceType::photo ? "png" : "mov";
    if (picture && picture->type() == CGImageSource::Type::jpeg) extension = "jpg";
    if (picture && picture->type() == CGImageSource::Type::gif) extension = "gif";
    if (picture && picture->type() == CGImageSource::Type::heic) extension = "heic";
    const double seconds = Clock::current().now().timeIntervalSince1970();
    const QDateTime now = QDateTime::fromMSecsSinceEpoch(qint64(seconds * 1000));
    // Names go down to the second only. Two additions within one second get the same name here,
    // and save() numbers them apart.
    additions.push_back({.file = {}, .data = data, .name = now.toString("yyyy-MM-dd HH.mm.ss.") + extension});
}

// Works in three rounds: write all drafts, rename all, then keep all. An exception before the last
// round destroys the drafts, and with them the files written so far, renamed or not.
void PHPhotoLibrary::save(const std::vector<Changes::Addition>& additions, const QString& folder) {
    if (!QDir().mkpath(folder)) throw photosError(PHPhotosError::accessRestricted);
    std::vector<Draft> drafts;
    for (const Changes::Addition& addition : additions) {
        QFile source(addition.file.toLocalFile());
        if (!addition.file.isEmpty() && !source.open(QFile::ReadOnly))
            throw photosError(PHPhotosError::missingResource);
        // The leading dot hides the draft on Unix, both from the listing below and from the scan
        // in PhotoIndex, since neither asks for hidden files.
        QFile target(folder + "/." + uuidString());
        errno = 0;
        if (!target.open(QFile::WriteOnly | QFile::NewOnly)) throwReason(errno, target.errorString());
        drafts.emplace_back(target.fileName());
        if (addition.file.isEmpty()) {
            if (target.write(addition.data) != addition.data.size() || !target.flush())
                throwReason(errno, target.errorString());
        } else {
            copy(source, target);
        }
    }
    // A picture and a short film of one name would count as one photo that moves.
    std::set<QString> taken;
    for (const QString& name : QDir(folder).entryList(QDir::Files))
        taken.insert(QFileInfo(name).completeBaseName());
    for (std::size_t i = 0; i < drafts.size(); ++i) {
        // Only the last extension is cut off, as names made from the time contain dots:
        // "2024-05-01 10.20.30.png" splits into "2024-05-01 10.20.30" and ".png".
        const QString wanted = QFileInfo(additions[i].name).completeBaseName();
        const QString ending = additions[i].name.mid(wanted.size());
        QString name = wanted;
        for (int number = 2;; ++number) {
            const QString target = folder + "/" + name + ending;
            // Extensions do not count. With "beach.mov" in the folder, a new "beach.jpg" becomes
            // "beach 2.jpg", and "beach 3.jpg" if that is taken too.
            const bool isFree = taken.insert(name).second;
            if (isFree && drafts[i].rename(target)) break;
            // The rename can also fail because the file exists although the list did not have it,
            // for instance when it has just appeared; then the next number is tried. If no such
            // file exists, no other name would help.
            if (isFree && !QFile::exists(target)) throw photosError(PHPhotosError::accessRestricted);
            name = QString("%1 %2").arg(wanted).arg(number);
        }
    }
    for (Draft& draft : drafts)
        draft.keep();
}

void PHPhotoLibrary::performChanges(const std::function<void(Changes&)>& block,
                                    std::function<void(bool, const std::optional<Error>&)> completion) {
    Changes changes;
    // Runs at once, on the caller's thread; only the saving itself waits for the queue.
    block(changes);
    const bool mayWrite = status == PHAuthorizationStatus::authorized;
    savingQueue().async(
        [additions = std::move(changes.additions), folder = ownFolder(), mayWrite, completion = std::move(completion)] {
            std::optional<Error> error;
            try {
                if (!mayWrite) throw photosError(PHPhotosError::accessRestricted);
                save(additions, folder);
            } catch (const Error& reason) {
                error = reason;
            }
            MainLoop::post([completion, error] { completion(!error, error); });
        });
}

void PHPhotoLibrary::finishSaving() {
    // An empty block that is waited for: it gets its turn once the savings queued before it are
    // done.
    savingQueue().sync([] {});
}
