#include "PellamFoundation/Setting.h"

#include "platform/foundation/FileManager.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

TEST(Setting, ComesFromTheEnvironmentElseFromTheFile) {
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    FileManager::write("# VANTILE_TEST_A=note\n VANTILE_TEST_A = one two \nVANTILE_TEST_B=x=y\r\nno setting\n",
                       appendingPathComponent(FileManager::preferencesDirectory(), u"settings.conf"_s));
    EXPECT_EQ(setting("VANTILE_TEST_A"), u"one two"_s);
    EXPECT_EQ(setting("VANTILE_TEST_B"), u"x=y"_s);
    EXPECT_EQ(setting("VANTILE_TEST_C"), QString());
    qputenv("VANTILE_TEST_A", "");
    EXPECT_EQ(setting("VANTILE_TEST_A"), QString());
    FileManager::useRoot({});
}

} // namespace
