#include <gtest/gtest.h>

#include <QCoreApplication>

// Every test program starts here.
int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    QCoreApplication application(count, arguments);
    return RUN_ALL_TESTS();
}
