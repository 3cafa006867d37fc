/*
 * Unpacks a whole archive into a folder, or a single entry to a file. `unzip` goes through the
 * entries twice: first to check names and sizes, then to extract, so that a refused archive leaves
 * no unpacked entries behind. `Archive` holds minizip's handle, which has one current entry:
 * `forEach` or `find` chooses it, and `entry` and `extract` work on it. In `unzip` a file is
 * completed in a `Workplace` before it moves to its place.
 */
#include "platform/zip/Unzip.h"

#include "platform/zip/ZipError.h"

#include <fcntl.h>
#include <minizip/unzip.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <limits>

namespace fs = std::filesystem;

namespace {

// Whoever opens a pipe waits for somebody to write into it.
bool isFile(const std::string& path) {
    std::error_code ignored;
    return fs::is_regular_file(path, ignored);
}

class Archive {
public:
    explicit Archive(const std::string& path)
        : path(path)
        , file(isFile(path) ? unzOpen64(path.c_str()) : nullptr) {
        // The destructor does not run after this, but there is no handle to close either.
        if (!file) throw ZipError("Not an archive", path);
    }
    ~Archive() { unzClose(file); }
    Archive(const Archive&) = delete;
    Archive& operator=(const Archive&) = delete;

    struct Entry {
        std::string name;
        std::uint64_t size;
        bool isLink;
    };

    Entry entry() const {
        unz_file_info64 info{};
        // Asked twice: first for the length of the name, then for the name itself.
        check(unzGetCurrentFileInfo64(file, &info, nullptr, 0, nullptr, 0, nullptr, 0));
        std::string name(info.size_filename, '\0');
        check(unzGetCurrentFileInfo64(file, &info, name.data(), info.size_filename, nullptr, 0, nullptr, 0));
        constexpr unsigned unixHost = 3;
        // The upper byte of the version names the system that made the entry. Only for Unix do the
        // upper 16 bits of the attributes hold a file mode, which can tell a link.
        const bool isLink = info.version >> 8 == unixHost && S_ISLNK(info.external_fa >> 16);
        return {std::move(name), info.uncompressed_size, isLink};
    }

    // The visitor may extract the current entry but must not move to another, or the walk goes on
    // from there.
    void forEach(const auto& visit) const {
        int code = unzGoToFirstFile(file);
        for (; code == UNZ_OK; code = unzGoToNextFile(file))
            visit(entry());
        if (code != UNZ_END_OF_LIST_OF_FILE) check(code);
    }

    // Streams the current entry to a new file. A file that cannot be completed is removed.
    void extract(const std::string& target) const {
        check(unzOpenCurrentFile(file));
        // Fails if the name is already taken, so the target must be new.
        const int out = open(target.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        if (out < 0) {
            unzCloseCurrentFile(file);
            throw ZipError("Cannot create", target);
        }
        bool isWritten = true;
        int count = 0;
        std::array<char, 16384> buffer;
        while (isWritten && (count = unzReadCurrentFile(file, buffer.data(), buffer.size())) > 0) {
            isWritten = writeAll(out, buffer.data(), std::size_t(count));
        }
        // Closing an entry that was read to its end compares the sums.
        const bool isSound = unzCloseCurrentFile(file) == UNZ_OK && count == 0;
        // Closes in any case, even after a failed write, and counts an error that shows up only
        // now.
        isWritten = close(out) == 0 && isWritten;
        if (isSound && isWritten) return;
        unlink(target.c_str());
        // A failed write stops the reading early, so `isSound` is false then too. Only `isWritten`
        // tells the two cases apart.
        throw ZipError(isWritten ? "Damaged archive" : "Cannot write", isWritten ? path : target);
    }

    void find(const std::string& name) const {
        constexpr int caseSensitive = 1;
        if (unzLocateFile(file, name.c_str(), caseSensitive) != UNZ_OK)
            throw ZipError("No entry \"" + name + "\" in", path);
    }

    [[noreturn]] void refuse(const std::string& reason) const { throw ZipError(reason, path); }

private:
    void check(int code) const {
        if (code != UNZ_OK) refuse("Damaged archive");
    }

    static bool writeAll(int out, const char* data, std::size_t size) {
        while (size > 0) {
            const ssize_t written = write(out, data, size);
            // A signal came before anything was written, so the same bytes are tried again. A
            // write may also take just a part: after 10000 of 16384 bytes, the next round sends
            // the other 6384.
            if (written < 0 && errno == EINTR) continue;
            if (written <= 0) return false;
            data += written;
            size -= std::size_t(written);
        }
        return true;
    }

    const std::string path;
    const unzFile file;
};

// A hidden folder in which files lie until they are complete.
class Workplace {
public:
    explicit Workplace(const fs::path& parent) {
        // Lies within the target folder because a rename cannot cross file systems. `mkdtemp`
        // replaces the X's in place, so `pattern` holds the real name afterwards.
        std::string pattern = parent / ".unzip-XXXXXX";
        if (!mkdtemp(pattern.data())) throw ZipError("Cannot create a file in", parent);
        path = pattern;
    }
    ~Workplace() {
        // A destructor must not throw, least of all while another error is on its way.
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }
    Workplace(const Workplace&) = delete;
    Workplace& operator=(const Workplace&) = delete;

    fs::path path;
};

bool leadsOut(const fs::path& name) {
    if (name.is_absolute()) return true;
    // Compares whole parts: "a..b" passes, while "a/../b" is refused although it would end up
    // inside.
    for (const fs::path& part : name) {
        if (part == "..") return true;
    }
    return false;
}

} // namespace

void unzip(const std::string& archivePath, const std::string& folder) {
    const Archive archive(archivePath);
    std::uint64_t size = 0;
    archive.forEach([&](const Archive::Entry& entry) {
        // System calls take a name only up to its first zero byte, so the name checked here would
        // not be the name used. That no name is empty also lets the second pass ask for its last
        // character.
        if (entry.name.empty() || entry.name.find('\0') != std::string::npos || leadsOut(entry.name) || entry.isLink) {
            archive.refuse("Refused an entry that may lead out of the folder, in");
        }
        constexpr auto largest = std::numeric_limits<std::uint64_t>::max();
        // Stops at the largest number instead of wrapping around to a small sum that would pass
        // the checks below.
        size = entry.size > largest - size ? largest : size + entry.size;
    });

    std::error_code error;
    fs::create_directories(folder, error);
    const fs::space_info space = fs::space(folder, error);
    if (error) throw ZipError("Cannot use the folder", folder);
    if (size > space.available) archive.refuse("No space left to unpack");
    // Some archives are made to fill disks: a few bytes in them stand for gigabytes.
    constexpr std::uint64_t harmless = 256 << 20;
    constexpr std::uint64_t highestRatio = 50;
    // 300 MiB from an archive of 5 MiB are refused, as 300 / 50 is 6; from 7 MiB they are
    // unpacked.
    if (size > harmless && size / highestRatio > fs::file_size(archivePath, error)) {
        archive.refuse("Refused to unpack so much from");
    }

    const Workplace workplace(folder);
    archive.forEach([&](const Archive::Entry& entry) {
        const fs::path target = fs::path(folder) / entry.name;
        const bool isFolder = entry.name.back() == '/';
        // Parent folders are made for files too, since an archive need not list its folders, or
        // may list them later.
        fs::create_directories(isFolder ? target : target.parent_path(), error);
        if (error) throw ZipError("Cannot create a folder for", target);
        if (isFolder) return;
        // A damaged entry must not cost the file that was there. A link is replaced and not followed.
        const fs::path unpacked = workplace.path / "file";
        archive.extract(unpacked);
        // Replaces a file of that name in one step. It also frees the name "file" in the
        // workplace, which `extract` needs for the next entry.
        fs::rename(unpacked, target, error);
        if (error) throw ZipError("Cannot create", target);
    });
}

// The name only serves to find the entry, with upper and lower case told apart. The file goes to
// `target`, which must not exist yet and whose folder must.
void extractZipEntry(const std::string& archivePath, const std::string& name, const std::string& target) {
    const Archive archive(archivePath);
    archive.find(name);
    archive.extract(target);
}
