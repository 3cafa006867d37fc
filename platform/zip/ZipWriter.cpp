/*
 * Claims a new file for the archive, hands it to minizip and copies each source into an entry of
 * its own. While the minizip handle is set the archive counts as unfinished, and the destructor
 * closes and deletes it. So finish comes once, after the last add.
 */
#include "platform/zip/ZipWriter.h"

#include "platform/zip/ZipError.h"

#include <fcntl.h>
#include <minizip/zip.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <ctime>
#include <fstream>
#include <utility>

namespace {

constexpr uLong madeOnUnix = 3 << 8 | 20;
constexpr uLong namesAreUTF8 = 1 << 11;
constexpr int stored = 0;

zip_fileinfo describe(const struct stat& status) {
    std::tm time{};
    localtime_r(&status.st_mtime, &time);
    zip_fileinfo info{};
    info.tmz_date = {uInt(time.tm_sec),  uInt(time.tm_min), uInt(time.tm_hour),
                     uInt(time.tm_mday), uInt(time.tm_mon), uInt(time.tm_year + 1900)};
    // The mode belongs in the upper 16 bits, where Unix tools look for it: 0100644 is 0x81A4 and
    // becomes 0x81A40000.
    info.external_fa = uLong(status.st_mode & 0xFFFF) << 16;
    return info;
}

} // namespace

ZipWriter::ZipWriter(std::string path)
    : path(std::move(path)) {
    // O_EXCL makes the check and the creation one step; minizip's own create mode would empty a
    // file that is there.
    const int file = open(this->path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (file < 0) throw ZipError("Cannot create the archive", this->path);
    close(file);
    archive = zipOpen64(this->path.c_str(), APPEND_STATUS_CREATE);
    if (archive) return;
    // The destructor does not run when a constructor throws.
    unlink(this->path.c_str());
    throw ZipError("Cannot open the archive", this->path);
}

ZipWriter::~ZipWriter() {
    if (!archive) return;
    zipClose(archive, nullptr);
    unlink(path.c_str());
}

void ZipWriter::add(const std::string& name, const std::string& source) {
    struct stat status{};
    if (stat(source.c_str(), &status) != 0) throw ZipError("Cannot find", source);
    const bool isFolder = S_ISDIR(status.st_mode);
    const std::string entry = isFolder ? name + '/' : name;

    std::ifstream content;
    if (!isFolder) content.open(source, std::ios::binary);
    // A stream that was never opened counts as good, so folders pass.
    if (!content) throw ZipError("Cannot read", source);

    const zip_fileinfo info = describe(status);
    // Sizes from 0xFFFFFFFF on need the zip64 fields, and minizip must know before the first byte.
    const int isLarge = status.st_size >= 0xFFFFFFFF;
    if (zipOpenNewFileInZip4_64(archive, entry.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, stored, 0, 0,
                                -MAX_WBITS, DEF_MEM_LEVEL, Z_DEFAULT_STRATEGY, nullptr, 0, madeOnUnix, namesAreUTF8,
                                isLarge) != ZIP_OK) {
        throw ZipError("Cannot add to the archive", source);
    }
    std::array<char, 16384> buffer;
    // 40000 bytes come as 16384, 16384 and 7232; the short read ends the loop without being bad().
    while (!isFolder && content) {
        content.read(buffer.data(), buffer.size());
        if (content.bad()) throw ZipError("Cannot read", source);
        if (zipWriteInFileInZip(archive, buffer.data(), unsigned(content.gcount())) != ZIP_OK) {
            throw ZipError("Cannot write the archive", path);
        }
    }
    if (zipCloseFileInZip(archive) != ZIP_OK) throw ZipError("Cannot write the archive", path);
}

void ZipWriter::finish() {
    // Cleared even when closing fails, so that the handle is not closed twice.
    if (zipClose(std::exchange(archive, nullptr), nullptr) == ZIP_OK) return;
    unlink(path.c_str());
    throw ZipError("Cannot complete the archive", path);
}
