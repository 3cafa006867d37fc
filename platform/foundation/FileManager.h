#pragma once

#include "platform/foundation/Date.h"

#include <QByteArray>
#include <QString>
#include <QUrl>

#include <optional>
#include <vector>

// Files and folders. What fails throws an Error that names the file and the reason.
namespace FileManager {

// The standard folders lie below one root, which tests replace. Each exists once it has been asked for.
void useRoot(const QString& folder);
QUrl documentDirectory();
QUrl cachesDirectory();
QUrl groupContainerDirectory();
QUrl preferencesDirectory();
// This process's own, and gone after its end. On the same disk as the others, so that files move without copying.
QUrl temporaryDirectory();
// For a program that ends without taking itself apart.
void removeTemporaryDirectory();

bool fileExists(const QUrl& url);
std::optional<qint64> fileSize(const QUrl& url);
std::optional<Date> creationDate(const QUrl& url);

QByteArray read(const QUrl& url);
// The file holds either the old bytes or all of the new ones, whatever happens meanwhile.
void write(const QByteArray& bytes, const QUrl& url);
// Returns when these items of a folder, with all they hold, and what the folder lists would outlast a power cut.
// `write` sees to that by itself for its bytes; copies are only in the memory for some time.
void synchronize(const QUrl& folder, const std::vector<QString>& names);

// With all folders on the way; one that is there is fine.
void createDirectory(const QUrl& url);

// Sorted.
std::vector<QString> namesInDirectory(const QUrl& url);

struct Item {
    QUrl url;
    bool isDirectory;
};
// Without hidden ones.
std::vector<Item> itemsInDirectory(const QUrl& url);

// Folders with all they hold. Copying and moving fail when the target exists.
void copyItem(const QUrl& from, const QUrl& to);
// A file under a second name, without a second room on the disk where that can be. For files that are never written
// again.
void linkItem(const QUrl& from, const QUrl& to);
void moveItem(const QUrl& from, const QUrl& to);
void removeItem(const QUrl& url);

} // namespace FileManager

// The file or folder of that name within a folder.
QUrl appendingPathComponent(const QUrl& folder, const QString& name);
