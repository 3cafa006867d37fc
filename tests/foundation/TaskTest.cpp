#include "platform/foundation/Task.h"

#include "platform/foundation/MainLoop.h"
#include "platform/foundation/UncaughtErrors.h"
#include "tests/support/TestClock.h"

#include <thread>

using namespace Qt::StringLiterals;

namespace {

Task<int> doubled(int number) {
    co_return number * 2;
}

Task<int> doubledLater(int number) {
    co_await Task<>::sleep(0.1);
    co_return number * 2;
}

Task<int> failing() {
    co_await Task<>::sleep(0.1);
    throw Error(u"Test"_s, 7, u"No luck"_s);
}

TEST(Task, StartsInALaterTurnAndRunsAtOnceUpToItsFirstRealWait) {
    TestClock clock;
    std::vector<QString> log;
    // The closure dies here; the task keeps what it captured.
    Task<>::start([&log, text = QString(u"captured text"_s)]() -> Task<> {
        log.push_back(QString::number(co_await doubled(4)));
        log.push_back(QString::number(co_await doubledLater(5)));
        log.push_back(text);
    });
    EXPECT_TRUE(log.empty());
    clock.advance(0);
    EXPECT_EQ(log, (std::vector{u"8"_s}));
    clock.advance(0.1);
    EXPECT_EQ(log, (std::vector{u"8"_s, u"10"_s, u"captured text"_s}));
}

TEST(Task, CancellingEndsTheWaitOfTheInnermostTaskAndTheFrameRunsOn) {
    TestClock clock;
    std::vector<int> log;
    const auto task = Task<>::start([&]() -> Task<> {
        try {
            co_await doubledLater(1);
            log.push_back(0);
        } catch (const CancellationError&) {
            log.push_back(Task<>::isCancelled() ? 1 : 0);
        }
        co_await Task<>::sleepQuietly(60);
        log.push_back(2);
    });
    clock.advance(0.05);
    EXPECT_FALSE(task.isCancelled());
    task.cancel();
    EXPECT_TRUE(log.empty());
    clock.advance(0.01);
    EXPECT_EQ(log, (std::vector{1, 2}));
    EXPECT_FALSE(Task<>::isCancelled());
}

TEST(Task, ACancelledLoopThatDoesNotCareLetsTheWindowLive) {
    int rounds = 0;
    int events = 0;
    bool mayEnd = false;
    const auto task = Task<>::start([&]() -> Task<> {
        while (true) {
            co_await Task<>::sleepQuietly(0.1);
            ++rounds;
            if (mayEnd) break;
        }
        rounds = -1;
    });
    task.cancel();
    for (int index = 0; index < 20; ++index)
        DispatchQueue::main().asyncAfter(0.001 * index, [&] { ++events; });
    EXPECT_TRUE(runUntil([&] { return events == 20 && rounds > 3; }));
    mayEnd = true;
    EXPECT_TRUE(runUntil([&] { return rounds == -1; }));
}

TEST(Task, PureWorkRunsOnThePoolAndItsCapturesEndOnTheMainLoop) {
    struct Witness {
        ~Witness() { *diedOnMain = MainLoop::isCurrent(); }
        bool* diedOnMain;
    };
    bool diedOnMain = false;
    bool ranOnMain = true;
    QString outcome;
    Task<>::start([&]() -> Task<> {
        const auto witness = std::make_shared<Witness>(&diedOnMain);
        outcome = co_await onPool([&ranOnMain, witness] {
            ranOnMain = MainLoop::isCurrent();
            return u"done"_s;
        });
        EXPECT_TRUE(MainLoop::isCurrent());
        try {
            co_await onPool([]() -> int { throw Error(u"Test"_s, 1, u"on the pool"_s); });
        } catch (const Error& error) {
            outcome += error.localizedDescription();
        }
    });
    EXPECT_TRUE(runUntil([&] { return outcome == u"doneon the pool"_s; }));
    EXPECT_FALSE(ranOnMain);
    EXPECT_TRUE(diedOnMain);
}

TEST(Task, AnAnswerCountsOnceAndItsLossIsAnError) {
    TestClock clock;
    QString outcome;
    Task<>::start([&]() -> Task<> {
        const int answer = co_await continuation<int>([](const Continuation<int>& reply) {
            std::thread([reply] {
                reply.resume(1);
                reply.resume(2);
            }).join();
        });
        outcome = QString::number(answer);
        try {
            co_await continuation<int>([](const Continuation<int>&) {});
        } catch (const Error& error) {
            outcome += error.localizedDescription();
        }
    });
    clock.advance(0);
    EXPECT_EQ(outcome, u"1The answer never came"_s);
}

// Requests of which a test decides how they end.
struct Transport {
    Task<int> request(int number) {
        co_return co_await continuation<int>([this, number](const Continuation<int>& reply) {
            open[number] = reply;
            reply.onCancel([this, number, reply] {
                cancelled.push_back(number);
                reply.fail(std::make_exception_ptr(Error(u"URL"_s, -999, u"cancelled"_s)));
            });
        });
    }
    std::map<int, std::optional<Continuation<int>>> open;
    std::vector<int> cancelled;
};

TEST(Task, TheFirstErrorInOrderCancelsTheRequestsThatAreStillUnderWay) {
    TestClock clock;
    Transport transport;
    int code = 0;
    const auto load = [&]() -> Task<> {
        try {
            co_await all(transport.request(1), transport.request(2), transport.request(3), transport.request(4));
        } catch (const Error& error) {
            code = error.code();
        }
    };
    Task<>::start(load);
    clock.advance(0);
    ASSERT_EQ(transport.open.size(), 4u);
    transport.open[2]->fail(std::make_exception_ptr(Error(u"Test"_s, 2, u"broken"_s)));
    clock.advance(1);
    EXPECT_TRUE(transport.cancelled.empty()) << "the first one is awaited first";
    transport.open[1]->resume(1);
    clock.advance(0);
    EXPECT_EQ(transport.cancelled, (std::vector{3, 4}));
    EXPECT_EQ(code, 2);

    transport.cancelled.clear();
    const auto task = Task<>::start(load);
    clock.advance(0);
    task.cancel();
    clock.advance(0);
    EXPECT_EQ(transport.cancelled, (std::vector{1, 2, 3, 4}));
    EXPECT_EQ(code, -999);
}

TEST(Task, AllReturnsEveryResult) {
    TestClock clock;
    std::tuple<int, QString> results;
    Task<>::start([&]() -> Task<> {
        const auto named = [](QString name) -> Task<QString> { co_return name; };
        results = co_await all(doubledLater(21), named(u"now"_s));
    });
    clock.advance(0.1);
    EXPECT_EQ(results, std::tuple(42, u"now"_s));
}

TEST(Task, AnErrorThatNobodyCatchesIsLoggedAndTold) {
    TestClock clock;
    QStringList told;
    tellUncaughtErrors([&](const Error& error) { told.push_back(error.localizedDescription()); });
    testing::internal::CaptureStdout();
    Task<>::start([]() -> Task<> { co_await failing(); });
    Task<>::start([]() -> Task<> {
        co_await Task<>::sleep(0.1);
        throw std::bad_alloc();
    });
    Task<>::start([]() -> Task<> {
        co_await Task<>::sleep(0);
        throw CancellationError();
    });
    const auto cancelled = Task<>::start([]() -> Task<> { co_await failing(); });
    cancelled.cancel();
    clock.advance(1);
    tellUncaughtErrors(nullptr);
    EXPECT_EQ(told, (QStringList{"No luck", "std::bad_alloc"}));
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "Nobody was there for an error: No luck\nNobody was there for an error: std::bad_alloc\n");
}

} // namespace
