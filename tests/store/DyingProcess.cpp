/*
 * Lets a forked copy of the process end itself at a chosen change of the disk. Functions of the C
 * library are defined here under their own names; each counts down and then hands over to the real
 * one. Writing also notes the file as not yet forced to the disk, and `fsync` and `fdatasync`
 * strike it out again. A power cut empties the files still noted. The exit code tells the parent
 * how the copy ended.
 */
#include "tests/store/DyingProcess.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <sys/sendfile.h>
#include <sys/stat.h>
#include <sys/types.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <map>
#include <mutex>
#include <stdexcept>
#include <utility>

namespace {

constexpr int died = 77;
int deadline = 0;
Death kind = Death::killed;
std::atomic<int> changesLeft = 0; // nothing is counted at 0

// What only the memory has: files that were written since they were last forced to the disk, held open.
using File = std::pair<dev_t, ino_t>;
std::mutex mutex;
std::map<File, int> unsafeFiles;

// Device and inode together name a file, whichever descriptor it is reached by. Pipes, sockets and
// the like get inode 0, and so does a descriptor that `fstat` fails on, because `status` starts as
// zeros.
File identity(int file) {
    struct stat status{};
    fstat(file, &status);
    return {status.st_dev, S_ISREG(status.st_mode) ? status.st_ino : 0};
}

void didWrite(int file) {
    const std::lock_guard guard(mutex);
    const File written = identity(file);
    // The duplicate keeps the file within reach after the program has closed its own descriptor or
    // renamed the file. One per file is enough.
    if (changesLeft > 0 && written.second != 0 && !unsafeFiles.contains(written)) unsafeFiles[written] = dup(file);
}

void didForce(int file) {
    const std::lock_guard guard(mutex);
    const auto found = unsafeFiles.find(identity(file));
    if (found == unsafeFiles.end()) return;
    close(found->second);
    unsafeFiles.erase(found);
}

[[noreturn]] void die() {
    if (kind == Death::powerCut) {
        for (const auto& [identity, file] : unsafeFiles) {
            // Code 1 means a failure of the test itself, as opposed to the death that was ordered.
            if (ftruncate(file, 0) != 0) _exit(1);
        }
    }
    // `_exit` runs no destructors and flushes no buffers, as with a real kill.
    _exit(died);
}

bool isLastChange() {
    // From 3 the calls give false, false, true. At 0 nothing is counted any more, so it is true
    // once.
    return changesLeft > 0 && --changesLeft == 0;
}

void dieIfDue() {
    if (isLastChange()) die();
}

template <class Function>
Function next(const char* name) {
    // RTLD_NEXT looks behind this program's own definition; a plain call by name would end up in
    // the function here again.
    return reinterpret_cast<Function>(dlsym(RTLD_NEXT, name));
}

} // namespace

// These stand before the system's own, for all libraries of the program.
extern "C" {

ssize_t write(int file, const void* bytes, size_t count) {
    static const auto real = next<ssize_t (*)(int, const void*, size_t)>("write");
    // Noted before counting down, since at 0 nothing is noted: the file of the last write must be
    // lost in a power cut too. The standard streams don't count, so messages don't shift the
    // moment of death.
    if (file > STDERR_FILENO && changesLeft > 0) didWrite(file);
    if (file > STDERR_FILENO && isLastChange()) {
        // A torn write: of 5 bytes, 2 arrive.
        real(file, bytes, count / 2);
        die();
    }
    return real(file, bytes, count);
}

int fsync(int file) {
    static const auto real = next<int (*)(int)>("fsync");
    didForce(file);
    return real(file);
}

int fdatasync(int file) {
    static const auto real = next<int (*)(int)>("fdatasync");
    didForce(file);
    return real(file);
}

int rename(const char* from, const char* to) {
    static const auto real = next<int (*)(const char*, const char*)>("rename");
    dieIfDue();
    return real(from, to);
}

int renameat2(int fromFolder, const char* from, int toFolder, const char* to, unsigned flags) {
    static const auto real = next<int (*)(int, const char*, int, const char*, unsigned)>("renameat2");
    dieIfDue();
    return real(fromFolder, from, toFolder, to, flags);
}

int linkat(int fromFolder, const char* from, int toFolder, const char* to, int flags) {
    static const auto real = next<int (*)(int, const char*, int, const char*, int)>("linkat");
    dieIfDue();
    return real(fromFolder, from, toFolder, to, flags);
}

int unlink(const char* path) {
    static const auto real = next<int (*)(const char*)>("unlink");
    dieIfDue();
    return real(path);
}

int unlinkat(int folder, const char* path, int flags) {
    static const auto real = next<int (*)(int, const char*, int)>("unlinkat");
    dieIfDue();
    return real(folder, path, flags);
}

int mkdir(const char* path, mode_t mode) {
    static const auto real = next<int (*)(const char*, mode_t)>("mkdir");
    dieIfDue();
    return real(path, mode);
}

ssize_t sendfile(int to, int from, off_t* offset, size_t count) {
    static const auto real = next<ssize_t (*)(int, int, off_t*, size_t)>("sendfile");
    // Noted first for the same reason as in `write`. Here, though, death comes before the call, so
    // nothing of it is copied.
    didWrite(to);
    dieIfDue();
    return real(to, from, offset, count);
}

ssize_t copy_file_range(int from, off_t* fromOffset, int to, off_t* toOffset, size_t count, unsigned flags) {
    static const auto real = next<ssize_t (*)(int, off_t*, int, off_t*, size_t, unsigned)>("copy_file_range");
    didWrite(to);
    dieIfDue();
    return real(from, fromOffset, to, toOffset, count, flags);
}

} // extern "C"

bool diesAtChange(int count, Death death, const std::function<void()>& work) {
    const pid_t process = fork();
    if (process == 0) {
        // Set in the child alone; in the parent the deadline stays 0, so its own changes are never
        // counted.
        deadline = count;
        kind = death;
        try {
            work();
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
            _exit(1);
        }
        // The child must not return into the caller, or it would go on running the parent's tests.
        _exit(0);
    }
    int status = 0;
    // Code 0 is work that got through and 77 is the ordered death. A signal or code 1 is neither,
    // and is thrown.
    if (process < 0 || waitpid(process, &status, 0) != process || !WIFEXITED(status) || WEXITSTATUS(status) == 1)
        throw std::runtime_error("The work failed otherwise than by dying");
    return WEXITSTATUS(status) == died;
}

void beginToDie() {
    changesLeft = deadline;
}
