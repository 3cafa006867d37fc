/*
 * Checks that an operation queue keeps to its width and stays usable when operations are
 * cancelled. Both tests first block the queue with operations that wait on a semaphore, pile up
 * work behind them, cancel some of it and then open the way. The two kinds differ: a cancelled
 * plain operation is skipped, while an asynchronous one still has its block run and must call
 * `finish` itself.
 */
#include "platform/foundation/OperationQueue.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Semaphore.h"
#include "tests/support/TestClock.h"

#include <thread>

namespace {

TEST(OperationQueue, CancelledOperationsNeverBlockAQueueOfWidthOne) {
    const OperationQueue queue(1);
    Semaphore hold(0);
    std::atomic<int> results = 0;
    std::atomic<int> started = 0;
    std::vector<Ref<AsynchronousBlockOperation>> requests;

    queue.addOperation([&] { hold.wait(); });
    for (int index = 0; index < 10; ++index) {
        requests.push_back(make<AsynchronousBlockOperation>([&](const Ref<AsynchronousBlockOperation>& operation) {
            ++started;
            if (!operation->isCancelled()) ++results;
            DispatchQueue::global().async([operation] {
                operation->finish();
                // The second call must change nothing; if it freed another place, the queue's
                // count and width would be wrong.
                operation->finish();
            });
        }));
        queue.addOperation(requests.back());
    }
    for (int index = 0; index < 9; ++index)
        requests[index]->cancel();
    // The blocking operation and ten requests: cancelled ones keep their place until they have had
    // their turn.
    EXPECT_EQ(queue.operationCount(), 11);
    hold.signal();
    EXPECT_TRUE(runUntil([&] { return queue.operationCount() == 0; }));
    EXPECT_EQ(started, 10);
    EXPECT_EQ(results, 1);
    for (const auto& request : requests)
        EXPECT_TRUE(request->isFinished());

    std::atomic<bool> isUsable = false;
    queue.addOperation([&] { isUsable = true; });
    EXPECT_TRUE(runUntil([&] { return isUsable.load(); }));
}

TEST(OperationQueue, RunsNoMoreThanItsWidthAndSkipsTheMainOfCancelledOnes) {
    const OperationQueue queue(3);
    std::atomic<int> running = 0;
    std::atomic<int> most = 0;
    std::atomic<int> done = 0;
    Semaphore hold(0);
    for (int index = 0; index < 3; ++index)
        queue.addOperation([&] { hold.wait(); });
    for (int index = 0; index < 20; ++index)
        queue.addOperation([&] { ++done; });
    // The 20 increments wait behind the blocking operations and must be dropped, so `done` later
    // shows just the 50 added after this. Operations that already wait on `hold` aren't
    // interrupted and need their signal.
    queue.cancelAllOperations();
    for (int index = 0; index < 50; ++index) {
        queue.addOperation([&] {
            const int now = ++running;
            int former = most;
            // Raises `most` to `now` unless another thread has stored more; a failed exchange
            // loads the current value into `former` for the next try.
            while (now > former && !most.compare_exchange_weak(former, now)) {
            }
            std::this_thread::yield();
            --running;
            ++done;
        });
    }
    for (int index = 0; index < 3; ++index)
        hold.signal();
    EXPECT_TRUE(runUntil([&] { return queue.operationCount() == 0; }));
    EXPECT_EQ(done, 50);
    EXPECT_LE(most, 3);
}

} // namespace
