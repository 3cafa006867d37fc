#pragma once

#include "platform/foundation/UserDefaults.h"

#include <QTemporaryDir>

// A home of its own for one test: empty folders, and settings and favourites in memory. Afterwards the former ones are
// back.
class TemporaryHome {
public:
    TemporaryHome();
    ~TemporaryHome();
    TemporaryHome(const TemporaryHome&) = delete;
    TemporaryHome& operator=(const TemporaryHome&) = delete;

private:
    const QString formerRoot;
    const QTemporaryDir root;
    UserDefaults defaults;
    UserDefaults* const formerDefaults;
    UserDefaults favorites;
    UserDefaults* const formerFavorites;
};
