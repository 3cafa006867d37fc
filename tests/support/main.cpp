#include <gtest/gtest.h>

#include <QCoreApplication>

// Every test program starts here.
int main(int count, char** arguments) {
    // A forked copy of a running test would lack its threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    testing::InitGoogleTest(&count, arguments);
    QCoreApplication application(count, arguments);
    return RUN_ALL_TESTS();
}
