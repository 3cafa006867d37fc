/*
 * Gives out one UserDefaults object for the values in `favorites.plist`. The function handed to it
 * chooses between the replacement and the file.
 */
#include "platform/foundation/KeychainWrapper.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/PropertyList.h"
#include "platform/foundation/UserDefaults.h"

#include <QFile>

#include <atomic>

using namespace Qt::StringLiterals;

namespace {

std::atomic<UserDefaults*> replacement = nullptr;

// A file keeps its permissions when it is written anew, so they are set on an empty one.
QUrl privateFile() {
    const QUrl file = appendingPathComponent(FileManager::preferencesDirectory(), u"favorites.plist"_s);
    if (!FileManager::fileExists(file)) {
        FileManager::write(encodePropertyList(std::map<QString, Value>(), PropertyListForm::binary), file);
    }
    // Done for a file that was already there too, in case its permissions were wider.
    QFile::setPermissions(file.toLocalFile(), QFile::ReadOwner | QFile::WriteOwner);
    return file;
}

} // namespace

UserDefaults& KeychainWrapper::standard() {
    static UserDefaults& only = *new UserDefaults([]() -> UserDefaults& {
        if (UserDefaults* values = replacement) return *values;
        // The file is first touched here, so a test that sets its replacement beforehand leaves
        // the disk alone.
        static UserDefaults values(privateFile());
        return values;
    });
    return only;
}

UserDefaults* KeychainWrapper::replaceStandard(UserDefaults* values) noexcept {
    return replacement.exchange(values);
}
