#include "platform/foundation/FileManager.h"

#include "platform/foundation/Error.h"

#include <QFileInfo>
#include <QSaveFile>
#include <QStandardPaths>

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <filesystem>
#include <memory>
#include <mutex>
#include <system_error>

using namespace Qt::StringLiterals;

namespace fs = std::filesystem;

namespace {

fs::path pathOf(const QUrl& url) {
    return url.toLocalFile().toStdString();
}

[[noreturn]] void fail(const char* what, const fs::path& path, std::error_code reason) {
    throw Error(u"FileError"_s, reason.value(),
                u"%1 “%2”: %3."_s.arg(QLatin1String(what), QString::fromStdString(path),
                                      QString::fromStdString(reason.message())));
}

std::error_code lastError() {
    return {errno, std::generic_category()};
}

bool isThere(const fs::path& path) {
    std::error_code ignored;
    return fs::exists(fs::symlink_status(path, ignored));
}

void waitForDisk(const fs::path& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) fail("Cannot open", path, lastError());
    // Some file systems have nothing to do for folders, and say so.
    const std::error_code reason = fsync(file) == 0 || errno == EINVAL ? std::error_code() : lastError();
    close(file);
    if (reason) fail("Cannot write", path, reason);
}

// The folder for temporary files of one process, named after it.
class TemporaryFolder {
public:
    explicit TemporaryFolder(const fs::path& all) {
        removeLeftovers(all);
        std::string pattern = all / (std::to_string(getpid()) + "-XXXXXX");
        if (!mkdtemp(pattern.data())) fail("Cannot create the folder", pattern, lastError());
        path = pattern;
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }

    fs::path path;

private:
    static void removeLeftovers(const fs::path& all) {
        std::error_code ignored;
        for (const auto& entry : fs::directory_iterator(all, ignored)) {
            const int process = std::atoi(entry.path().filename().c_str());
            if (process > 0 && kill(process, 0) != 0 && errno == ESRCH) fs::remove_all(entry.path(), ignored);
        }
    }
};

std::mutex mutex;
fs::path root;
std::unique_ptr<TemporaryFolder> temporary;

// The caller holds the lock.
fs::path folder(const char* name) {
    if (root.empty()) {
        root = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation).toStdString();
        root /= "vantile";
    }
    const fs::path path = root / name;
    std::error_code error;
    fs::create_directories(path, error);
    if (error) fail("Cannot create the folder", path, error);
    return path;
}

QUrl urlOf(const fs::path& path) {
    return QUrl::fromLocalFile(QString::fromStdString(path));
}

QUrl standardDirectory(const char* name) {
    const std::lock_guard lock(mutex);
    return urlOf(folder(name));
}

} // namespace

void FileManager::useRoot(const QString& folder) {
    const std::lock_guard lock(mutex);
    temporary.reset();
    root = folder.toStdString();
}

QUrl FileManager::documentDirectory() {
    return standardDirectory("Documents");
}

QUrl FileManager::cachesDirectory() {
    return standardDirectory("Caches");
}

QUrl FileManager::groupContainerDirectory() {
    return standardDirectory("Group");
}

QUrl FileManager::preferencesDirectory() {
    return standardDirectory("Preferences");
}

QUrl FileManager::temporaryDirectory() {
    const std::lock_guard lock(mutex);
    if (!temporary) temporary = std::make_unique<TemporaryFolder>(folder("tmp"));
    return urlOf(temporary->path);
}

void FileManager::removeTemporaryDirectory() {
    const std::lock_guard lock(mutex);
    temporary.reset();
}

bool FileManager::fileExists(const QUrl& url) {
    std::error_code ignored;
    return url.isLocalFile() && fs::exists(pathOf(url), ignored);
}

std::optional<qint64> FileManager::fileSize(const QUrl& url) {
    std::error_code error;
    const auto size = fs::file_size(pathOf(url), error);
    return error ? std::nullopt : std::optional(qint64(size));
}

std::optional<Date> FileManager::creationDate(const QUrl& url) {
    const QFileInfo info(url.toLocalFile());
    if (!info.exists()) return std::nullopt;
    // Not every file system knows it.
    const QDateTime date = info.birthTime().isValid() ? info.birthTime() : info.lastModified();
    return Date::since1970(double(date.toMSecsSinceEpoch()) / 1000);
}

QByteArray FileManager::read(const QUrl& url) {
    // Pipes and devices may have no end.
    std::error_code ignored;
    const fs::path path = pathOf(url);
    if (isThere(path) && fs::is_other(path, ignored))
        fail("Cannot read", path, std::make_error_code(std::errc::not_supported));
    QFile file(url.toLocalFile());
    if (!file.open(QFile::ReadOnly)) fail("Cannot open", pathOf(url), lastError());
    const qint64 size = file.size();
    QByteArray bytes = file.readAll();
    if (file.error() != QFile::NoError || bytes.size() < size) fail("Cannot read", pathOf(url), lastError());
    return bytes;
}

void FileManager::write(const QByteArray& bytes, const QUrl& url) {
    QSaveFile file(url.toLocalFile());
    errno = 0;
    // Committing alone takes a file that was cut off by a full disk for a whole one.
    if (file.open(QFile::WriteOnly) && file.write(bytes) == bytes.size() && file.flush() && file.commit()) return;
    // Qt has no reason for a file of which only a part could be written.
    if (errno != 0) fail("Cannot write", pathOf(url), lastError());
    throw Error(u"FileError"_s, 0, u"Cannot write “%1”: %2."_s.arg(url.toLocalFile(), file.errorString()));
}

void FileManager::synchronize(const QUrl& folder, const std::vector<QString>& names) {
    for (const QString& name : names) {
        const QUrl item = appendingPathComponent(folder, name);
        const QFileInfo info(item.toLocalFile());
        if (info.isSymLink()) continue;
        if (info.isDir()) {
            synchronize(item, namesInDirectory(item));
        } else {
            waitForDisk(pathOf(item));
        }
    }
    waitForDisk(pathOf(folder));
}

void FileManager::createDirectory(const QUrl& url) {
    std::error_code error;
    fs::create_directories(pathOf(url), error);
    if (error) fail("Cannot create the folder", pathOf(url), error);
}

std::vector<FileManager::Item> FileManager::itemsInDirectory(const QUrl& url) {
    std::vector<Item> items;
    for (const QString& name : namesInDirectory(url)) {
        if (name.startsWith(u'.')) continue;
        const QUrl item = appendingPathComponent(url, name);
        items.push_back({item, QFileInfo(item.toLocalFile()).isDir()});
    }
    return items;
}

std::vector<QString> FileManager::namesInDirectory(const QUrl& url) {
    std::error_code error;
    std::vector<QString> names;
    for (fs::directory_iterator each(pathOf(url), error), end; !error && each != end; each.increment(error)) {
        names.push_back(QString::fromStdString(each->path().filename()));
    }
    if (error) fail("Cannot list", pathOf(url), error);
    std::ranges::sort(names);
    return names;
}

void FileManager::copyItem(const QUrl& from, const QUrl& to) {
    const fs::path target = pathOf(to);
    if (isThere(target)) fail("Cannot copy to", target, std::make_error_code(std::errc::file_exists));
    // What a link leads to may go before its copy does. Links within a folder stay what they are.
    std::error_code error;
    const fs::path source = fs::canonical(pathOf(from), error);
    if (error) fail("Cannot copy", pathOf(from), error);
    errno = 0;
    fs::copy(source, target, fs::copy_options::recursive | fs::copy_options::copy_symlinks, error);
    if (!error) return;
    // The library keeps the reason to itself when only a part of a file could be written.
    if (error == std::errc::io_error && errno != 0) error = lastError();
    std::error_code ignored;
    fs::remove_all(target, ignored);
    fail("Cannot copy", pathOf(from), error);
}

void FileManager::linkItem(const QUrl& from, const QUrl& to) {
    std::error_code error;
    fs::create_hard_link(pathOf(from), pathOf(to), error);
    if (error) copyItem(from, to);
}

void FileManager::moveItem(const QUrl& from, const QUrl& to) {
    const fs::path target = pathOf(to);
    if (isThere(target)) fail("Cannot move to", target, std::make_error_code(std::errc::file_exists));
    std::error_code error;
    fs::rename(pathOf(from), target, error);
    if (error == std::errc::cross_device_link) {
        copyItem(from, to);
        removeItem(from);
        return;
    }
    if (error) fail("Cannot move", pathOf(from), error);
}

void FileManager::removeItem(const QUrl& url) {
    const fs::path path = pathOf(url);
    std::error_code error;
    if (!isThere(path)) fail("Cannot remove", path, std::make_error_code(std::errc::no_such_file_or_directory));
    fs::remove_all(path, error);
    if (error) fail("Cannot remove", path, error);
}

QUrl appendingPathComponent(const QUrl& folder, const QString& name) {
    const QString path = folder.toLocalFile();
    return QUrl::fromLocalFile(path.endsWith(u'/') ? path + name : path + u'/' + name);
}
