#include "platform/foundation/Semaphore.h"

#include "platform/foundation/ThreadPool.h"

#include <optional>

void Semaphore::wait() {
    std::unique_lock guard(lock);
    if (permits == 0) {
        guard.unlock();
        const ThreadPool::Blocking blocking;
        guard.lock();
        free.wait(guard, [this] { return permits > 0; });
    }
    --permits;
}

void Semaphore::signal() {
    // Under the lock, since the waiting thread may destroy the semaphore as soon as it goes on.
    const std::lock_guard guard(lock);
    ++permits;
    free.notify_one();
}
