#include "platform/ui/UINavigationController.h"
#include "tests/declarative/Screen.h"

namespace {

Task<> stay(QStringList* log) {
    log->append(QStringLiteral("start"));
    while (!Task<>::isCancelled())
        co_await Task<>::sleepQuietly(100);
    log->append(QStringLiteral("cancel"));
}

// A screen counts as gone when another takes its place, not when something lies above it: drafts and ticks stay.
TEST(Presence, followsWhatCoversTheScreen) {
    QStringList log;
    const auto taken = [&log] { return std::exchange(log, {}).join(' '); };
    const View page = Text(QStringLiteral("page"))
                          .onAppear([&log] { log.append(QStringLiteral("appear")); })
                          .onDisappear([&log] { log.append(QStringLiteral("disappear")); })
                          .task([&log] { return stay(&log); });
    ScreenDriver screen;
    const auto hosting = make<UIHostingController>(page);
    const auto navigation = make<UINavigationController>(hosting);
    screen.window().setRootViewController(navigation);
    screen.wait(0.5);
    EXPECT_EQ(taken(), "appear start");

    const auto above = [&](UIModalPresentationStyle style) {
        const auto other = make<UIHostingController>(Text(QStringLiteral("above")));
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

    navigation->pushViewController(make<UIHostingController>(Text(QStringLiteral("next"))), true);
    screen.wait(1);
    EXPECT_EQ(taken(), "disappear cancel");
    navigation->popViewController(true);
    screen.wait(1);
    EXPECT_EQ(taken(), "appear start");
    screen.window().setRootViewController(nullptr);
    screen.wait(0);
    EXPECT_EQ(taken(), "disappear cancel");
}

} // namespace
