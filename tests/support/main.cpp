#include "platform/foundation/FileManager.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <gtest/gtest.h>

// Every test program starts here.
int main(int count, char** arguments) {
    // A forked copy of a running test would lack its threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    testing::InitGoogleTest(&count, arguments);
    // No test ever meets the files of the person who runs it.
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    QCoreApplication application(count, arguments);
    return RUN_ALL_TESTS();
}
