/*
 * Packs, unpacks and damages small archives in a scratch folder and checks what is left on the
 * disk afterwards. A new fixture serves each test: its constructor makes the folder and its
 * destructor removes it, so leftovers do not reach the next test. Archives come from ZipArchive,
 * or from makeArchive, which goes straight to minizip and can therefore hold hostile names, links
 * and both storage methods.
 */
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/ZipArchive.h"
#include "platform/zip/Unzip.h"
#include "platform/zip/ZipError.h"

#include <minizip/zip.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

using namespace FileManager;

struct Entry {
    const char* name;
    QByteArray content;
    int method = Z_DEFLATED;
    mode_t mode = S_IFREG | 0644;
};

class Zip : public testing::Test {
protected:
    Zip() { createDirectory(folder); }
    ~Zip() override { removeItem(folder); }

    QUrl in(const QString& name) const { return appendingPathComponent(folder, name); }
    std::string path(const QString& name) const { return in(name).toLocalFile().toStdString(); }

    // An archive as other programs, kind ones or not, would make it.
    void makeArchive(const std::vector<Entry>& entries) const {
        zipFile archive = zipOpen64(path("a.zip").c_str(), APPEND_STATUS_CREATE);
        for (const Entry& entry : entries) {
            zip_fileinfo info{};
            // The upper 16 bits of the external attributes hold the Unix mode with the file type,
            // which is how an entry says that it is a symbolic link. The version argument below
            // names Unix in its upper byte, so that readers take these bits for a mode.
            info.external_fa = uLong(entry.mode) << 16;
            zipOpenNewFileInZip4(archive, entry.name, &info, nullptr, 0, nullptr, 0, nullptr, entry.method, 6, 0,
                                 -MAX_WBITS, DEF_MEM_LEVEL, Z_DEFAULT_STRATEGY, nullptr, 0, 3 << 8 | 20, 0);
            zipWriteInFileInZip(archive, entry.content.data(), unsigned(entry.content.size()));
            zipCloseFileInZip(archive);
        }
        zipClose(archive, nullptr);
    }

    // Initialised before the constructor's body runs, so createDirectory there already has the
    // path.
    const QUrl folder = appendingPathComponent(temporaryDirectory(), "zip");
};

TEST_F(Zip, WhatIsPackedComesOutAgain) {
    const QByteArray film = QByteArray("0123456789abcdef").repeated(5000);
    write(film, in("фильм.mp4"));
    write("", in("empty"));
    createDirectory(in("sub/inner"));

    ZipArchive archive(in("a.zip"));
    archive.add("фильм.mp4", in("фильм.mp4"));
    archive.add("font/empty", in("empty"));
    archive.add("sub", in("sub"));
    archive.finish();
    // The film repeats every 16 bytes and would shrink a lot if deflated. An archive larger than
    // its 80,000 bytes shows that it was stored as it is.
    EXPECT_GT(*fileSize(in("a.zip")), film.size());

    createDirectory(in("out"));
    write("old and longer", in("out/фильм.mp4"));
    unzip(in("a.zip"), in("out"));
    EXPECT_EQ(read(in("out/фильм.mp4")), film);
    EXPECT_EQ(read(in("out/font/empty")), "");
    // sub/inner existed when sub was added, yet out/sub has to be empty: add takes the directory
    // itself, not what lies in it.
    EXPECT_EQ(namesInDirectory(in("out/sub")), std::vector<QString>());
}

TEST_F(Zip, AnArchiveThatFailsIsRemovedAndNoneIsOverwritten) {
    write("file", in("file"));
    EXPECT_THROW(ZipArchive{in("file")}, Error);
    EXPECT_EQ(read(in("file")), "file");
    {
        ZipArchive archive(in("a.zip"));
        archive.add("file", in("file"));
        EXPECT_THROW(archive.add("missing", in("missing")), Error);
    }
    // The archive went out of scope without finish, and its file must be gone by then. The check
    // has to stay behind that closing brace.
    EXPECT_FALSE(fileExists(in("a.zip")));
}

TEST_F(Zip, NothingIsWrittenOutsideOfTheFolder) {
    const Entry cases[] = {
        {"../x", "x"}, {"/tmp/x", "x"}, {"a/../../x", "x"}, {"..", "x"}, {"link", "/etc", 0, S_IFLNK | 0777},
    };
    for (const Entry& entry : cases) {
        makeArchive({{"good", "good"}, entry});
        EXPECT_THROW(unzip(in("a.zip"), in("out")), Error) << entry.name;
        // The good entry precedes the bad one, so writing entries while checking them would leave
        // out/good behind. Not even the folder out may remain.
        EXPECT_EQ(namesInDirectory(folder), std::vector<QString>{"a.zip"}) << entry.name;
    }

    // A link that was there before is replaced and not followed.
    createDirectory(in("out"));
    write("precious", in("precious"));
    ASSERT_EQ(symlink(path("precious").c_str(), path("out/good").c_str()), 0);
    makeArchive({{"good", "good"}});
    unzip(in("a.zip"), in("out"));
    EXPECT_EQ(read(in("precious")), "precious");
    EXPECT_EQ(read(in("out/good")), "good");
}

TEST_F(Zip, ExtractsTheOneEntryWithThatPath) {
    const QByteArray picture = QByteArray("picture").repeated(10'000);
    for (const int method : {0, Z_DEFLATED}) {
        makeArchive({{"a/thumbnail.png", "wrong"}, {"Thumbnail.png", "wrong"}, {"thumbnail.png", picture, method}});
        extractZipEntry(path("a.zip"), "thumbnail.png", path("out.png"));
        EXPECT_EQ(read(in("out.png")), picture);
        // The file from the call before still exists, and that alone must make this call fail.
        EXPECT_THROW(extractZipEntry(path("a.zip"), "thumbnail.png", path("out.png")), ZipError);
        removeItem(in("out.png"));
        EXPECT_THROW(extractZipEntry(path("a.zip"), "thumbnail", path("out.png")), ZipError);
    }
    write("no archive", in("a.zip"));
    EXPECT_THROW(extractZipEntry(path("a.zip"), "thumbnail.png", path("out.png")), ZipError);
    EXPECT_THROW(extractZipEntry(path("missing"), "thumbnail.png", path("out.png")), ZipError);
}

TEST_F(Zip, ADamagedEntryLeavesNoFileAndSparesTheOldOne) {
    createDirectory(in("out"));
    write("old", in("out/thumbnail.png"));
    for (const int method : {0, Z_DEFLATED}) {
        makeArchive({{"thumbnail.png", "a picture, a picture, a picture", method}});
        QByteArray bytes = read(in("a.zip"));
        // The local header takes 30 bytes and the name 13, so the data starts at 43 and byte 50
        // lies within it. Stored, the r of the first "picture" becomes an s, which only the
        // checksum can tell.
        bytes[50] = char(bytes[50] ^ 1);
        write(bytes, in("a.zip"));
        EXPECT_THROW(extractZipEntry(path("a.zip"), "thumbnail.png", path("out.png")), ZipError);
        EXPECT_THROW(unzip(in("a.zip"), in("out")), Error);
        EXPECT_FALSE(fileExists(in("out.png")));
        EXPECT_EQ(read(in("out/thumbnail.png")), "old");
        EXPECT_EQ(namesInDirectory(in("out")), std::vector<QString>{"thumbnail.png"});
    }
}

} // namespace
