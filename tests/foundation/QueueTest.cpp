#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/MainLoop.h"
#include "platform/foundation/Semaphore.h"
#include "platform/foundation/Timer.h"
#include "platform/foundation/inParallel.h"
#include "tests/support/TestClock.h"

#include <QTimer>

#include <algorithm>
#include <atomic>
#include <numeric>
#include <thread>

using namespace Qt::StringLiterals;

namespace {

TEST(DispatchQueue, TheMainQueueRunsBlocksLaterAndInOrderAlsoAcrossNestedLoops) {
    std::vector<int> order;
    const auto note = [&](int number) { return [&order, number] { order.push_back(number); }; };
    DispatchQueue::main().async(note(1));
    DispatchQueue::main().async([&] {
        DispatchQueue::main().async(note(4));
        order.push_back(2);
        EXPECT_TRUE(runUntil([&] { return order.size() == 4; }));
    });
    DispatchQueue::main().async(note(3));
    EXPECT_TRUE(order.empty());
    EXPECT_TRUE(runUntil([&] { return order.size() == 4; }));
    EXPECT_EQ(order, (std::vector{1, 2, 3, 4}));
}

TEST(DispatchQueue, DelayedBlocksComeByTimeThenByAgeAndCanBeCalledOff) {
    TestClock clock;
    std::vector<int> order;
    const auto after = [&](double seconds, int number) {
        return DispatchQueue::main().asyncAfter(seconds, [&order, number] { order.push_back(number); });
    };
    after(0.3, 4);
    after(0.1, 2);
    after(0.1, 3);
    after(0, 1);
    const auto calledOff = after(0.2, 0);
    after(1, 5);
    EXPECT_TRUE(order.empty());
    calledOff.cancel();
    clock.advance(0.5);
    EXPECT_EQ(order, (std::vector{1, 2, 3, 4}));
    clock.advance(0.5);
    EXPECT_EQ(order.size(), 5u);
}

TEST(DispatchQueue, TheRealClockKeepsItsTime) {
    const double start = Clock::current().mediaTime();
    double end = 0;
    DispatchQueue("late").asyncAfter(0.02, [&] {
        const double now = Clock::current().mediaTime();
        DispatchQueue::main().async([&end, now] { end = now; });
    });
    ASSERT_TRUE(runUntil([&] { return end > 0; }));
    EXPECT_GE(end - start, 0.02);
    EXPECT_LT(end - start, 0.5);
}

TEST(DispatchQueue, TenThousandSerialQueuesKeepTheirOrderOnAHandfulOfThreads) {
    constexpr int queueCount = 10'000;
    constexpr int blockCount = 5;
    std::vector<std::unique_ptr<DispatchQueue>> queues;
    std::vector<std::vector<int>> orders(queueCount);
    std::atomic<int> done = 0;
    for (int queue = 0; queue < queueCount; ++queue)
        queues.push_back(std::make_unique<DispatchQueue>("one of many"));
    for (int block = 0; block < blockCount; ++block) {
        for (int queue = 0; queue < queueCount; ++queue) {
            const DispatchQueue copy = *queues[queue];
            copy.async([&, queue, block] {
                orders[queue].push_back(block);
                ++done;
            });
        }
    }
    EXPECT_TRUE(runUntil([&] { return done == queueCount * blockCount; }));
    std::vector<int> expected(blockCount);
    std::iota(expected.begin(), expected.end(), 0);
    EXPECT_TRUE(std::ranges::all_of(orders, [&](const auto& order) { return order == expected; }));
    EXPECT_LE(ThreadPool::threadCount(), std::max(2, ThreadPool::coreCount()));
}

TEST(DispatchQueue, FiftyNestedSyncCallsEndAndSparesLeaveAgain) {
    std::vector<std::unique_ptr<DispatchQueue>> queues;
    for (int index = 0; index < 50; ++index)
        queues.push_back(std::make_unique<DispatchQueue>("nested"));

    std::function<int(int)> descend = [&](int depth) {
        if (depth == 50) return 0;
        // Something is under way on each queue, so that none can be borrowed.
        Semaphore begun(0);
        Semaphore goOn(0);
        queues[depth]->async([&] {
            begun.signal();
            goOn.wait();
        });
        begun.wait();
        DispatchQueue::global().async([&] { goOn.signal(); });
        return queues[depth]->sync([&] { return descend(depth + 1) + 1; });
    };
    std::atomic<int> depth = 0;
    DispatchQueue::global().async([&] { depth = descend(0); });
    EXPECT_TRUE(runUntil([&] { return depth == 50; }));
    EXPECT_TRUE(runUntil([] { return ThreadPool::threadCount() <= std::max(2, ThreadPool::coreCount()); }));
}

TEST(DispatchQueue, SyncReturnsResultsAndThrowsErrorsFromEitherSide) {
    const DispatchQueue queue("serial");
    EXPECT_EQ(queue.sync([] { return u"idle"_s; }), u"idle"_s);
    EXPECT_THROW(queue.sync([] { throw std::runtime_error("idle"); }), std::runtime_error);

    std::vector<int> order;
    Semaphore goOn(0);
    queue.async([&] {
        goOn.wait();
        order.push_back(1);
    });
    queue.async([&] { order.push_back(2); });
    DispatchQueue::global().async([&] { goOn.signal(); });
    EXPECT_THROW(queue.sync([&] {
        order.push_back(3);
        throw std::runtime_error("busy");
    }),
                 std::runtime_error);
    EXPECT_EQ(order, (std::vector{1, 2, 3}));

    bool wasOnMain = false;
    std::atomic<bool> isDone = false;
    DispatchQueue::global().async([&] {
        wasOnMain = DispatchQueue::main().sync([] { return MainLoop::isCurrent(); });
        isDone = true;
    });
    EXPECT_TRUE(runUntil([&] { return isDone.load(); }));
    EXPECT_TRUE(wasOnMain);
}

TEST(DispatchQueue, PatientWorkNeverTakesAllThreads) {
    Semaphore hold(0);
    std::atomic<int> held = 0;
    std::atomic<bool> isUrgentDone = false;
    std::atomic<bool> mayEnd = false;
    const int count = 100;
    for (int index = 0; index < count; ++index) {
        DispatchQueue::global(QualityOfService::background).async([&] {
            while (!mayEnd)
                std::this_thread::yield();
            ++held;
        });
    }
    DispatchQueue::global(QualityOfService::userInitiated).async([&] { isUrgentDone = true; });
    EXPECT_TRUE(runUntil([&] { return isUrgentDone.load(); }));
    mayEnd = true;
    EXPECT_TRUE(runUntil([&] { return held == count; }));
}

TEST(MainLoop, BlocksThatPostBlocksLeaveRoomForOtherEvents) {
    bool isDone = false;
    std::function<void()> goOn = [&] {
        if (!isDone) DispatchQueue::main().async(goOn);
    };
    goOn();
    QTimer::singleShot(0, [&] { isDone = true; });
    EXPECT_TRUE(runUntil([&] { return isDone; }));
    EXPECT_TRUE(runUntil([] { return !MainLoop::runPosted(); }));
}

TEST(MainLoop, TimersGoOnWhileOneOfThemRunsALoopOfItsOwn) {
    bool isInnerDone = false;
    bool isOuterDone = false;
    make<Timer>(0.001, Timer::once, [&] { isOuterDone = runUntil([&] { return isInnerDone; }); });
    make<Timer>(0.005, Timer::once, [&] { isInnerDone = true; });
    EXPECT_TRUE(runUntil([&] { return isOuterDone; }));
}

TEST(MainLoop, HooksRunOnceWhenTheOutermostTurnEnds) {
    int ended = 0;
    {
        const MainLoop::Turn event;
        {
            const MainLoop::Turn nested;
            MainLoop::atEndOfTurn([&] {
                ++ended;
                MainLoop::atEndOfTurn([&] { ++ended; });
            });
        }
        EXPECT_EQ(ended, 0);
    }
    EXPECT_EQ(ended, 2);
    {
        const MainLoop::Turn next;
    }
    EXPECT_EQ(ended, 2);
}

TEST(InParallel, WhoeverIsAmongManyWorksAlone) {
    const AmongMany others;
    std::atomic<int> done = 0, elsewhere = 0;
    inParallel(64, [&, own = std::this_thread::get_id()](int) {
        // Long enough for others to join in.
        std::vector<int> numbers(100'000);
        std::iota(numbers.begin(), numbers.end(), 0);
        done += std::ranges::is_sorted(numbers);
        elsewhere += std::this_thread::get_id() != own;
    });
    EXPECT_EQ(done, 64);
    EXPECT_EQ(elsewhere, 0);
}

} // namespace
