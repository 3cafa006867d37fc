#pragma once

#include <condition_variable>
#include <mutex>

// Counts permits. A pool thread that waits here is replaced by a spare one.
class Semaphore {
public:
    explicit Semaphore(int permits)
        : permits(permits) {}

    void wait();
    void signal();

private:
    std::mutex lock;
    std::condition_variable free;
    int permits;
};
