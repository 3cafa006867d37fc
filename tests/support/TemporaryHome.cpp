#include "tests/support/TemporaryHome.h"

#include "platform/foundation/FileManager.h"

#include <QFileInfo>

TemporaryHome::TemporaryHome()
    : formerRoot(QFileInfo(FileManager::documentDirectory().toLocalFile()).path())
    , formerDefaults(UserDefaults::replaceStandard(&defaults)) {
    FileManager::useRoot(root.path());
}

TemporaryHome::~TemporaryHome() {
    FileManager::useRoot(formerRoot);
    UserDefaults::replaceStandard(formerDefaults);
}
