/*
 * Hosts one page in a navigation controller, covers or replaces it in several ways, and checks
 * when its handlers and its task run. All of them append to one log, which is emptied between
 * steps.
 */
#include "platform/ui/UINavigationController.h"
#include "tests/declarative/Screen.h"

using namespace Qt::StringLiterals;

namespace {

// Runs until it is cancelled. The sleep is far longer than the test's waits, so "cancel" can be
// logged in time only if cancelling ends the sleep early.
Task<> stay(QStringList* log) {
    log->append(u"start"_s);
    while (!Task<>::isCancelled())
        co_await Task<>::sleepQuietly(100);
    log->append(u"cancel"_s);
}

// A screen counts as gone when another takes its place, not when something lies above it: drafts and ticks stay.
TEST(Presence, followsWhatCoversTheScreen) {
    QStringList log;
    const auto taken = [&log] { return std::exchange(log, {}).join(' '); };
    const View page = Text(u"page"_s)
                          .onAppear([&log] { log.append(u"appear"_s); })
                          .onDisappear([&log] { log.append(u"disappear"_s); })
                          .task([&log] { return stay(&log); });
    ScreenDriver screen;
    const auto hosting = make<UIHostingController>(page);
    const auto navigation = make<UINavigationController>(hosting);
    screen.window().setRootViewController(navigation);
    screen.wait(0.5);
    EXPECT_EQ(taken(), "appear start");

    // Presents a screen in the given style and takes it away again. What was logged while covered
    // stands before the bar, what came after it behind, so "|" means that the page noticed
    // nothing.
    const auto above = [&](UIModalPresentationStyle style) {
        const auto other = make<UIHostingController>(Text(u"above"_s));
        other->setModalPresentationStyle(style);
        hosting->present(other, true);
        screen.wait(1);
        const QString covered = taken();
        other->dismiss(true);
        screen.wait(1);
        return covered + '|' + taken();
    };
    EXPECT_EQ(above(UIModalPresentationStyle::pageSheet), "|");
    EXPECT_EQ(above(UIModalPresentationStyle::overFullScreen), "|");
    EXPECT_EQ(above(UIModalPresentationStyle::fullScreen), "disappear cancel|appear start");

    navigation->pushViewController(make<UIHostingController>(Text(u"next"_s)), true);
    screen.wait(1);
    EXPECT_EQ(taken(), "disappear cancel");
    navigation->popViewController(true);
    screen.wait(1);
    EXPECT_EQ(taken(), "appear start");
    // Takes the page off the screen while the log still exists, since the handlers and the task
    // point to it.
    screen.window().setRootViewController(nullptr);
    screen.wait(0);
    EXPECT_EQ(taken(), "disappear cancel");
}

} // namespace
