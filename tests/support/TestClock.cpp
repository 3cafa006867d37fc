/*
 * Moves test time from one due timer to the next, running posted blocks in between, while
 * runUntil() waits in real time.
 */
#include "tests/support/TestClock.h"

#include "platform/foundation/MainLoop.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTimer>

#include <algorithm>
#include <stdexcept>

TestClock::TestClock()
    : former(Clock::replace(this)) {}
TestClock::~TestClock() {
    Clock::replace(former);
}

void TestClock::advance(double seconds) {
    const double end = elapsed + seconds;
    runPosted();
    while (nextDue() <= end) {
        // After stall() a timer may be overdue: at 1005, one due at 1002 runs at 1005, as time
        // never goes back here.
        elapsed = std::max<double>(elapsed, nextDue());
        runNext(elapsed);
        runPosted();
    }
    elapsed = end;
}

void TestClock::runPosted() {
    for (int round = 0; MainLoop::runPosted(); ++round) {
        if (round == 100'000) throw std::runtime_error("Blocks on the main queue post new ones without end");
    }
}

bool runUntil(const std::function<bool()>& condition, double patience) {
    QElapsedTimer waited;
    waited.start();
    QTimer pulse;
    // Wakes the event loop every millisecond, so condition and patience are checked even when
    // nothing else happens.
    pulse.start(1);
    while (!condition()) {
        if (double(waited.elapsed()) > patience * 1000) return false;
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
    return true;
}
