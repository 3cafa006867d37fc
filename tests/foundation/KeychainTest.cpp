/*
 * Checks how the keychain behaves when the desktop's secret service is absent or silent, and who
 * may read the file behind `KeychainWrapper`. The first two tests run `useKeychainWithoutService`
 * in a child process, so their changed environment and the keychain's first lookup don't touch
 * other tests. The child reports its timing in words on stderr, which the parent matches.
 */
#include "platform/foundation/Keychain.h"

#include "platform/foundation/FileManager.h"
#include "platform/foundation/KeychainWrapper.h"
#include "platform/foundation/UserDefaults.h"

#include <QElapsedTimer>
#include <QFile>

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

// In a fresh process, which looks for the desktop anew.
void useKeychainWithoutService() {
    QElapsedTimer time;
    time.start();
    auto& keychain = Keychain::standard();
    const bool isLost = !keychain.save("key", "service", "account");
    // `restart` returns the time so far and begins again from zero, so the cost of looking for the
    // service falls to the first call and `laterCalls` covers just the lookup and the removal.
    const auto firstCall = time.restart();
    const bool isUnknown = !keychain.password("service", "account");
    keychain.remove("service", "account");
    const auto laterCalls = time.elapsed();
    fprintf(stderr, "first %s, later %s, %s",
            firstCall < 200    ? "at once"
            : firstCall < 3000 ? "soon"
                               : "late",
            laterCalls < 200 ? "at once" : "late", isLost && isUnknown ? "nothing kept" : "kept");
    // Ends the child without running exit handlers or static destructors, which could wait for the
    // bus themselves.
    _exit(0);
}

TEST(KeychainDeathTest, WithoutADesktopNothingIsKeptAndNobodyWaits) {
    EXPECT_EXIT(
        {
            qunsetenv("DBUS_SESSION_BUS_ADDRESS");
            qunsetenv("XDG_RUNTIME_DIR");
            useKeychainWithoutService();
        },
        testing::ExitedWithCode(0), "first at once, later at once, nothing kept");
}

TEST(KeychainDeathTest, ADesktopThatHangsHoldsUpOneCallOnly) {
    EXPECT_EXIT(
        {
            const QByteArray path = FileManager::temporaryDirectory().toLocalFile().toUtf8() + "/bus";
            sockaddr_un address{};
            address.sun_family = AF_UNIX;
            qstrncpy(address.sun_path, path.constData(), sizeof address.sun_path);
            const int silent = socket(AF_UNIX, SOCK_STREAM, 0);
            bind(silent, reinterpret_cast<sockaddr*>(&address), sizeof address);
            listen(silent, 8);
            qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=" + path);
            useKeychainWithoutService();
        },
        testing::ExitedWithCode(0), "first soon, later at once, nothing kept");
}

TEST(KeychainWrapper, KeepsItsFileFromOthers) {
    auto& values = KeychainWrapper::standard();
    values.setCodable(std::vector<QString>{"a", "b/c"}, "favorites");
    values.synchronize();
    // The file's name isn't assumed: each file in the directory is opened as defaults, and the one
    // holding the stored list is the one whose permissions count.
    for (const QString& name : FileManager::namesInDirectory(FileManager::preferencesDirectory())) {
        const QUrl file = appendingPathComponent(FileManager::preferencesDirectory(), name);
        if (UserDefaults(file).codable<std::vector<QString>>("favorites") != std::vector<QString>{"a", "b/c"}) continue;
        constexpr auto others = QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther;
        EXPECT_FALSE(QFile::permissions(file.toLocalFile()) & others);
        return;
    }
    // Without this the test would pass when the values had not been written at all.
    FAIL() << "The favourites are in no file";
}

} // namespace
