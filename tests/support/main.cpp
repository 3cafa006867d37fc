#include "platform/foundation/FileManager.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <gtest/gtest.h>

// These libraries keep some memory for ever: one what it learned at its start, the other, with which tests write HEIC
// files, for every picture.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libx265";
}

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
