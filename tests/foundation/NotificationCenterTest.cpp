/*
 * Checks who receives a posted notification, when, and how observers end. Observers made from a
 * function live until their token is cancelled or destroyed; those made from a target and a method
 * end with `removeObserver` or with the target. Delivery is immediate unless a queue was given.
 */
#include "platform/foundation/NotificationCenter.h"

#include "platform/foundation/DispatchQueue.h"
#include "tests/support/TestClock.h"

using namespace Qt::StringLiterals;

namespace {

const QString tapped = u"tapped"_s;

struct Item : Object {
    // Dereferences the result unchecked, so a message for an `Item` must carry an integer `count`.
    void note(const Notification& notification) { taps += *notification.info<int>(u"count"_s); }
    int taps = 0;
};

TEST(NotificationCenter, PicksReceiversByNameSenderAndTarget) {
    NotificationCenter center;
    const auto item = make<Item>();
    const auto other = make<Item>();
    auto screen = make<Item>();
    std::vector<QString> heard;
    const auto note = [&](const QString& who) { return [&heard, who](const Notification&) { heard.push_back(who); }; };
    Tokens tokens;
    tokens.add(center.addObserver(tapped, note(u"all"_s)));
    tokens.add(center.addObserver(tapped, note(u"item"_s), item));
    tokens.add(center.addObserver(u"else"_s, note(u"else"_s)));
    center.addObserver(screen.get(), &Item::note, tapped);
    center.addObserver(screen.get(), &Item::note, tapped, other);

    const Notification::UserInfo info{{u"count"_s, 1}};
    center.post(tapped, item, info);
    center.post(tapped, other, info);
    center.post(tapped, nullptr, info);
    // An observer tied to a sender misses messages from others and those without a sender.
    // `screen` gets all three posts through its first registration and the one from `other` again
    // through its second, hence 4.
    EXPECT_EQ(heard, (std::vector{u"all"_s, u"item"_s, u"all"_s, u"all"_s}));
    EXPECT_EQ(screen->taps, 4);
    center.removeObserver(screen.get());
    center.post(tapped, other, info);
    EXPECT_EQ(screen->taps, 4);

    center.addObserver(screen.get(), &Item::note, tapped);
    const Weak<Item> watched = screen;
    screen = nullptr;
    // Being registered must not keep the target alive, and the next post has to pass over the one
    // that is gone.
    EXPECT_FALSE(watched.lock());
    center.post(tapped, item, info);
}

// As views do it: an observer that nobody holds, which leaves at the first message after its target's end.
TEST(NotificationCenter, ObserversMayLeaveAndReplaceEachOtherWhileAMessageIsSent) {
    NotificationCenter center;
    auto item = make<Item>();
    int calls = 0;
    // Counts the living observers: one reference belongs to the test and one to each closure in
    // the center.
    const auto captured = std::make_shared<int>();
    const auto bind = [&] {
        // The closure owns the token of its own registration, so the observer stays until it
        // cancels itself. It must survive that call, since it is still running when its
        // registration goes.
        const auto token = std::make_shared<Token>();
        *token = center.addObserver(tapped, [&calls, token, captured, weak = Weak<Item>(item)](const Notification&) {
            if (weak.isGone()) return token->cancel();
            ++calls;
        });
    };
    bind();
    bind();
    center.post(tapped);
    EXPECT_EQ(calls, 2);
    item = nullptr;
    // The end of the target alone removes nothing; both closures go at the next post.
    EXPECT_EQ(captured.use_count(), 3);
    center.post(tapped);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(captured.use_count(), 1);
}

TEST(NotificationCenter, ObserversWithAQueueAreCalledThereLater) {
    TestClock clock;
    NotificationCenter center;
    int calls = 0;
    auto token = center.addObserver(tapped, DispatchQueue::main(), [&](const Notification&) { ++calls; });
    center.post(tapped);
    EXPECT_EQ(calls, 0);
    // Runs what waits on the main queue without moving the time.
    clock.advance(0);
    EXPECT_EQ(calls, 1);
    center.post(tapped);
    // The message is already on its way here; cancelling must still keep it from arriving.
    token.cancel();
    clock.advance(0);
    EXPECT_EQ(calls, 1);
}

} // namespace
