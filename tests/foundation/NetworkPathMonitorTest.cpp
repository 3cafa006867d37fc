/*
 * Drives the shared network monitor through changes of the network and of the backend's place, and
 * checks that subscribers hear real changes on their own queue.
 */
#include "platform/foundation/NetworkPathMonitor.h"

#include "platform/foundation/MainLoop.h"
#include "tests/support/TestClock.h"

namespace {

TEST(NetworkPathMonitor, TellsChangesOnAQueueAndNeedsNoNetworkForALocalBackend) {
    auto& monitor = NetworkPathMonitor::shared();
    EXPECT_TRUE(monitor.isSatisfied());
    // Runs what is already waiting in the main loop, so that it cannot change the state later in
    // the test.
    while (MainLoop::runPosted()) {
    }
    monitor.update(true);

    const DispatchQueue queue("test");
    std::vector<bool> answers;
    const auto token = monitor.updates(queue).sink([&](bool isSatisfied) {
        EXPECT_FALSE(MainLoop::isCurrent());
        answers.push_back(isSatisfied);
    });
    monitor.update(false);
    EXPECT_FALSE(monitor.isSatisfied());
    monitor.update(false);
    monitor.setBackendIsLocal(true);
    EXPECT_TRUE(monitor.isSatisfied());
    monitor.update(true);
    monitor.setBackendIsLocal(false);
    // Waits until the queue has finished the earlier deliveries; `answers` is filled on that queue
    // and may be read here only afterwards.
    queue.sync([] {});
    EXPECT_EQ(answers, (std::vector<bool>{true, false, true}));
}

} // namespace
