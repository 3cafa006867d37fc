#pragma once

#include <functional>

// How soon somebody waits for the result. The two last ones never take all threads.
enum class QualityOfService { userInteractive, userInitiated, default_, utility, background };

// The threads below all queues: as many as the computer has cores, and a spare one for each that is blocked.
namespace ThreadPool {

void run(QualityOfService quality, std::function<void()> job);

// Wrap it around whatever blocks the running thread, or the pool starves.
class Blocking {
public:
    Blocking();
    ~Blocking();
    Blocking(const Blocking&) = delete;
    Blocking& operator=(const Blocking&) = delete;
};

int threadCount();

// Those on which the program may run, which may be fewer than the computer has.
int coreCount();

} // namespace ThreadPool
