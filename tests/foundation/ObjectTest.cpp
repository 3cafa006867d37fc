/*
 * Checks the counted references: strong ones keep an object alive, weak ones can be locked as long
 * as it lives. `Screen` makes references to itself while it is being built and destroyed, and has
 * `Listener` as a second base, so that pointers to different parts of one object must share one
 * count.
 */
#include "platform/foundation/Object.h"

#include <thread>

using namespace Qt::StringLiterals;

namespace {

struct Listener {
    virtual ~Listener() = default;
    virtual int answer() { return 1; }
};

struct Screen : Object, Listener {
    explicit Screen(int* endings = nullptr)
        : endings(endings) {
        // This reference ends before the constructor does, and its release must not destroy the
        // half-made object.
        Ref<Screen> self(this);
        Weak<Screen> watched(self);
        EXPECT_TRUE(watched.lock());
    }
    ~Screen() override {
        // Raises the count again during destruction; when it falls back, the destructor must not
        // run a second time. `endings` would show that.
        Ref<Screen> last(this);
        if (endings) ++*endings;
    }
    void didInit() override { isReady = true; }
    int answer() override { return 42; }

    int* endings;
    bool isReady = false;
};

TEST(Object, LivesAsLongAsItsOwnersAlsoWhenItRefersToItselfWhileBeingMadeAndEnded) {
    int endings = 0;
    Weak<Listener> listener;
    {
        auto screen = make<Screen>(&endings);
        EXPECT_TRUE(screen->isReady);
        EXPECT_EQ(screen->className(), u"Screen"_s);
        listener = screen;
        Ref<Object> base = screen;
        EXPECT_EQ(as<Screen>(base), screen);
        // `base` is now the sole owner, and the weak reference through the other base must still
        // find the object.
        screen = nullptr;
        ASSERT_TRUE(listener.lock());
        EXPECT_EQ(listener.lock()->answer(), 42);
        EXPECT_EQ(endings, 0);
    }
    EXPECT_EQ(endings, 1);
    EXPECT_FALSE(listener.lock());
}

TEST(Object, AWeakReferenceNeverTakesANewObjectForAnOldOne) {
    // A new object may well get the memory of the one just freed. Repeating makes that likely, so
    // comparing bare addresses would be caught.
    for (int round = 0; round < 100; ++round) {
        auto first = make<Screen>();
        const Weak<Screen> old = first;
        first = nullptr;
        const auto second = make<Screen>();
        EXPECT_FALSE(old == Weak<Screen>(second));
        EXPECT_TRUE(old.isGone());
    }
}

TEST(Object, CanBeLockedOnOneThreadWhileAnotherDropsIt) {
    for (int round = 0; round < 200; ++round) {
        int endings = 0;
        auto screen = make<Screen>(&endings);
        const Weak<Screen> watched = screen;
        std::thread other([&] {
            // Either thread may hold the last reference, so the destructor may run on this one.
            // `endings` is a plain integer and is read after `join` for that reason.
            while (auto held = watched.lock())
                EXPECT_EQ(held->answer(), 42);
        });
        screen = nullptr;
        other.join();
        EXPECT_EQ(endings, 1);
    }
}

} // namespace
