#include "platform/foundation/FileManager.h"

#include "platform/foundation/Error.h"
#include "platform/foundation/PlainFileName.h"
#include "tests/support/FullDisk.h"

#include <QFileInfo>
#include <QTemporaryDir>

#include <unistd.h>

namespace {

using namespace FileManager;

TEST(FileManager, CopiesAndMovesWholeFoldersButNeverOverWhatIsThere) {
    const QUrl folder = appendingPathComponent(temporaryDirectory(), "a folder #1 100%?");
    const QUrl inner = appendingPathComponent(folder, "inner");
    createDirectory(inner);
    write("new", appendingPathComponent(inner, "file"));
    write("hidden", appendingPathComponent(folder, ".hidden"));

    const QUrl copy = appendingPathComponent(temporaryDirectory(), "copy");
    copyItem(folder, copy);
    EXPECT_EQ(read(appendingPathComponent(appendingPathComponent(copy, "inner"), "file")), "new");
    EXPECT_THROW(copyItem(folder, copy), Error);
    EXPECT_THROW(moveItem(folder, copy), Error);
    EXPECT_EQ(namesInDirectory(copy), (std::vector<QString>{".hidden", "inner"}));
    ASSERT_EQ(itemsInDirectory(copy).size(), 1u);
    EXPECT_TRUE(itemsInDirectory(copy)[0].isDirectory);

    removeItem(copy);
    moveItem(folder, copy);
    EXPECT_FALSE(fileExists(folder));
    EXPECT_EQ(fileSize(appendingPathComponent(copy, ".hidden")), 6);
    EXPECT_TRUE(creationDate(copy));
}

TEST(FileManager, ACopyOfALinkHoldsWhatTheLinkLedTo) {
    const QUrl folder = appendingPathComponent(temporaryDirectory(), "linked"),
               file = appendingPathComponent(folder, "file"), link = appendingPathComponent(folder, "link"),
               device = appendingPathComponent(folder, "device"),
               copy = appendingPathComponent(temporaryDirectory(), "c");
    createDirectory(folder);
    write("photo", file);
    ASSERT_EQ(symlink("file", link.toLocalFile().toUtf8().constData()), 0);
    ASSERT_EQ(symlink("/dev/zero", device.toLocalFile().toUtf8().constData()), 0);
    copyItem(link, copy);
    EXPECT_THROW(copyItem(device, appendingPathComponent(temporaryDirectory(), "endless")), Error);
    removeItem(folder);
    EXPECT_EQ(read(copy), "photo");
}

TEST(FileManager, ErrorsNameTheFileAndTheReason) {
    const QUrl missing = appendingPathComponent(temporaryDirectory(), "missing");
    EXPECT_FALSE(fileSize(missing) || creationDate(missing) || fileExists(missing));
    EXPECT_THROW(removeItem(missing), Error);
    EXPECT_THROW(namesInDirectory(missing), Error);
    EXPECT_THROW(copyItem(missing, appendingPathComponent(temporaryDirectory(), "target")), Error);
    EXPECT_THROW(write("x", appendingPathComponent(missing, "x")), Error);
    try {
        read(missing);
        FAIL();
    } catch (const Error& error) {
        EXPECT_TRUE(error.localizedDescription().contains(missing.toLocalFile()));
        EXPECT_TRUE(error.localizedDescription().contains("No such file"));
    }
}

TEST(FileManager, AFullDiskLeavesTheFormerFileWhole) {
    const QUrl file = appendingPathComponent(temporaryDirectory(), "file"),
               copy = appendingPathComponent(temporaryDirectory(), "twin");
    write("former", file);
    // Written at once, and as it comes.
    for (const int size : {5'000, 5'000'000}) {
        const QByteArray next(size, 'x');
        std::optional<Error> reason;
        try {
            const FullDisk disk(100);
            write(next, file);
        } catch (const Error& error) {
            reason = error;
        }
        ASSERT_TRUE(reason) << size;
        EXPECT_EQ(reason->code(), EFBIG);
        EXPECT_EQ(read(file), "former");
    }
    write(QByteArray(5'000, 'x'), file);
    const FullDisk disk(100);
    EXPECT_THROW(copyItem(file, copy), Error);
    EXPECT_FALSE(fileExists(copy));
}

TEST(FileManager, TheTemporaryFolderIsTheProcesssOwnAndGoesWithIt) {
    const QString former = QFileInfo(documentDirectory().toLocalFile()).path();
    const QTemporaryDir root;
    const QUrl all = QUrl::fromLocalFile(root.filePath("tmp"));
    const QString living = QString::number(getppid()) + "-abcdef";
    createDirectory(appendingPathComponent(all, "99999999-abcdef/left behind"));
    createDirectory(appendingPathComponent(all, living));

    useRoot(root.path());
    const QString own = temporaryDirectory().fileName();
    EXPECT_TRUE(own.startsWith(QString::number(getpid())));
    EXPECT_EQ(namesInDirectory(all).size(), 2u);
    useRoot(former);
    EXPECT_EQ(namesInDirectory(all), std::vector<QString>{living});
}

TEST(PlainFileName, NamesOneFileAndNothingElse) {
    for (const char* name : {"a", "..a", "a b.png", "ж", "a\\b", " ", "~"})
        EXPECT_EQ(plainFileName(name), name);
    for (const QString& name : {QString(), QString("."), QString(".."), QString("a/b"), QString("/"), QString("../a"),
                                QString(QChar::Null)}) {
        EXPECT_FALSE(plainFileName(name)) << name.toStdString();
    }
}

} // namespace
