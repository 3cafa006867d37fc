#include "platform/foundation/FileManager.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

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
    QTemporaryDir home;
    FileManager::useRoot(home.path());
    // What tests and the programs started by them leave behind goes with it.
    qputenv("TMPDIR", home.path().toUtf8());
    QCoreApplication application(count, arguments);
    const int code = RUN_ALL_TESTS();
#if !__has_feature(address_sanitizer)
    // What is still being worked on in the background must not find half of the program gone. Only a search for leaks
    // goes through the whole end.
    home.remove();
    std::fflush(nullptr);
    std::_Exit(code);
#endif
    return code;
}
