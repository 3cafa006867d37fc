/*
 * Puts its own root folder, defaults and favourites in place of the current ones, and undoes that
 * at the end.
 */
#include "tests/support/TemporaryHome.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/KeychainWrapper.h"

#include <QFileInfo>

TemporaryHome::TemporaryHome()
    : formerRoot(QFileInfo(FileManager::documentDirectory().toLocalFile()).path())
    , formerDefaults(UserDefaults::replaceStandard(&defaults))
    , formerFavorites(KeychainWrapper::replaceStandard(&favorites)) {
    // Comes after formerRoot is read, which would otherwise name the temporary folder.
    FileManager::useRoot(root.path());
}

TemporaryHome::~TemporaryHome() {
    FileManager::useRoot(formerRoot);
    UserDefaults::replaceStandard(formerDefaults);
    KeychainWrapper::replaceStandard(formerFavorites);
}
