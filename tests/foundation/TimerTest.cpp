#include "platform/foundation/Timer.h"

#include "platform/foundation/CADisplayLink.h"
#include "tests/support/TestClock.h"

namespace {

TEST(Timer, KeepsItsBeatAndFiresOnceWhenItIsLate) {
    TestClock clock;
    const double start = clock.mediaTime();
    std::vector<double> beats;
    const auto timer = make<Timer>(0.25, Timer::repeating, [&] { beats.push_back(clock.mediaTime() - start); });
    clock.advance(1);
    EXPECT_EQ(beats, (std::vector{0.25, 0.5, 0.75, 1.0}));

    clock.stall(1.1);
    clock.advance(0.5);
    ASSERT_EQ(beats.size(), 7u);
    EXPECT_NEAR(beats[4], 2.1, 1e-9);
    EXPECT_NEAR(beats[5], 2.25, 1e-9);
    EXPECT_NEAR(beats[6], 2.5, 1e-9);
    timer->invalidate();
    clock.advance(1);
    EXPECT_EQ(beats.size(), 7u);
}

TEST(Timer, LivesUntilItFiresAndMayInvalidateItselfWhileItDoes) {
    TestClock clock;
    int fired = 0;
    const auto captured = std::make_shared<int>(7);
    make<Timer>(2, Timer::once, [&fired, captured] { fired += *captured; });
    Ref<Timer> repeating;
    repeating = make<Timer>(1, Timer::repeating, [&repeating, &fired, captured] {
        repeating->invalidate();
        fired += *captured;
    });
    clock.advance(10);
    EXPECT_EQ(fired, 14);
    EXPECT_EQ(captured.use_count(), 1);
    EXPECT_FALSE(repeating->isValid());
}

TEST(CADisplayLink, TicksSixtyTimesASecondTogetherWithTheOthersAndRestsWhilePaused) {
    TestClock clock;
    std::vector<double> first;
    std::vector<double> second;
    const auto link = make<CADisplayLink>([&](const CADisplayLink& link) { first.push_back(link.timestamp()); });
    clock.advance(0.005);
    const auto other = make<CADisplayLink>([&](const CADisplayLink& link) { second.push_back(link.timestamp()); });
    clock.advance(1);
    EXPECT_EQ(first.size(), 60u);
    EXPECT_EQ(first, second);
    EXPECT_NEAR(first[1] - first[0], link->duration(), 1e-9);
    EXPECT_NEAR(link->targetTimestamp() - link->timestamp(), link->duration(), 1e-9);

    link->setPaused(true);
    link->setPaused(false);
    link->setPaused(true);
    clock.advance(1);
    EXPECT_EQ(first.size(), 60u);
    link->setPaused(false);
    clock.advance(0.5);
    EXPECT_EQ(first.size(), 90u);
    clock.stall(1);
    clock.advance(0);
    EXPECT_EQ(first.size(), 91u);
    EXPECT_NEAR(first.back(), clock.mediaTime(), link->duration());
    link->invalidate();
    other->invalidate();
    clock.advance(1);
    EXPECT_EQ(first.size(), 91u);
}

} // namespace
