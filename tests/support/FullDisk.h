#pragma once

#include <sys/resource.h>

#include <csignal>

// A disk that has room for so many bytes of a file and no more, during its life.
class FullDisk {
public:
    explicit FullDisk(rlim_t room = 4096) {
        // Programs are killed otherwise.
        formerReaction = std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &former);
        const rlimit tight{room, former.rlim_max};
        setrlimit(RLIMIT_FSIZE, &tight);
    }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &former);
        std::signal(SIGXFSZ, formerReaction);
    }

private:
    rlimit former;
    void (*formerReaction)(int);
};
