#include "platform/foundation/inParallel.h"

#include "platform/foundation/ThreadPool.h"

#include <algorithm>
#include <atomic>
#include <memory>

namespace {

// Outlives the call for helpers that come too late: they find nothing left and never touch `work`.
struct Round {
    explicit Round(int count, const std::function<void(int)>& work)
        : count(count)
        , work(work) {}

    void run() {
        for (int number; (number = next.fetch_add(1, std::memory_order_relaxed)) < count;) {
            work(number);
            if (done.fetch_add(1, std::memory_order_acq_rel) + 1 == count) done.notify_all();
        }
    }

    const int count;
    const std::function<void(int)>& work;
    std::atomic<int> next = 0;
    std::atomic<int> done = 0;
};

thread_local int among = 0;

} // namespace

AmongMany::AmongMany() {
    ++among;
}

AmongMany::~AmongMany() {
    --among;
}

void inParallel(int count, const std::function<void(int)>& work) {
    if (count == 1 || among > 0) {
        for (int number = 0; number < count; ++number)
            work(number);
        return;
    }
    if (count <= 0) return;
    const auto round = std::make_shared<Round>(count, work);
    const int helpers = std::min(count, ThreadPool::coreCount()) - 1;
    for (int i = 0; i < helpers; ++i)
        ThreadPool::run(QualityOfService::userInteractive, [round] { round->run(); });
    round->run();
    for (int done; (done = round->done.load(std::memory_order_acquire)) < count;)
        round->done.wait(done, std::memory_order_acquire);
}
