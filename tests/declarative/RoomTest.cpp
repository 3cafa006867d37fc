/*
 * Checks where scrolling content comes to lie, by comparing the places of labelled boxes before
 * and after wheels and drags on a screen of 390 by 844. It covers bars and safe areas, pulling to
 * reload, and the frames that views report about themselves.
 */
#include "platform/ui/UIScrollView.h"
#include "tests/declarative/Screen.h"

#include <map>

namespace {

// The label is what place() finds the box by.
View box(const char* name) {
    return View(UIColor::gray(0.2)).accessibilityLabel(QString::fromUtf8(name));
}

} // namespace

TEST(Room, ScrollViewsRunOnBeneathBars) {
    Screen screen(
        ScrollView(VStack(0, {box("first").frame(390, 100), box("long").frame(390, 1000), box("last").frame(390, 100)}))
            .background(box("ground").ignoresSafeArea())
            .safeAreaInset(Bottom, box("bar").frame({}, 60)));
    // The bar is 60 high and rests on the lower inset of 20, so it begins at 844 - 80. The ground
    // ignores the insets and fills the screen.
    screen.controller->setAdditionalSafeAreaInsets({44, 0, 20, 0});
    screen.wait(0);
    EXPECT_EQ(screen.place("first"), CGRect(0, 44, 390, 100));
    EXPECT_EQ(screen.place("bar"), CGRect(0, 844 - 80, 390, 60));
    EXPECT_EQ(screen.place("ground"), CGRect(0, 0, 390, 844));
    // Far more than the 1200 of content, so it stops at the end, with the last box resting on the
    // bar. Going back by 100 moves that box from 764 to 864, beneath the bar.
    screen.wheel({195, 400}, {0, 3000});
    screen.wait(1);
    EXPECT_EQ(screen.place("last").maxY(), 844 - 80);
    screen.wheel({195, 400}, {0, -100});
    screen.wait(1);
    // Beneath the bar, not cut off by it.
    EXPECT_EQ(screen.place("last").maxY(), 844 + 20);
}

TEST(Room, PullingDownLoadsAnew) {
    int loads = 0;
    Screen screen(ScrollView(VStack(0, {ScrollView(Axis::horizontal, box("strip").frame(2000, 100)),
                                        box("long").frame(390, 1500)}))
                      .refreshable([&loads]() -> Task<> {
                          ++loads;
                          return Task<>::sleepQuietly(1);
                      }));
    // Waits longer than the load takes, then returns the count and sets it back to 0 for the next
    // step.
    const auto taken = [&] {
        screen.wait(2);
        return std::exchange(loads, 0);
    };
    // A pull of 90 is too short to load anything; the one of 300 below is enough.
    screen.drag({195, 400}, {0, 90});
    EXPECT_EQ(taken(), 0);
    // What is pulled gives way less and less. A strip within goes along, and leaves room for the ring.
    screen.drag({195, 50}, {0, 300});
    screen.wait(0.8);
    // The load still runs at 0.8, so the content is held down by 52. Once the load is over it
    // returns to 0.
    EXPECT_EQ(screen.place("strip").minY(), 52);
    screen.save("refreshing");
    EXPECT_EQ(taken(), 1);
    EXPECT_EQ(screen.place("strip").minY(), 0);
    screen.shortcut('r');
    EXPECT_EQ(taken(), 1);
    screen.wheel({195, 400}, {0, -50});
    screen.wait(0.5);
    EXPECT_EQ(screen.place("strip").minY(), 0) << "The mouse may be about to click";
    screen.save("refreshing-by-wheel");
    EXPECT_EQ(taken(), 1);
    // On its way to the top a wheel only scrolls.
    screen.wheel({195, 400}, {0, 300});
    EXPECT_EQ(taken(), 0);
    // This goes 300 beyond the top, but the movement began further down, so it must not load.
    screen.wheel({195, 400}, {0, -600});
    EXPECT_EQ(taken(), 0);
}

TEST(Room, ViewsHearWhereTheyAre) {
    std::map<int, double> middles;
    Screen screen(
        ScrollView(Axis::horizontal, HStack(0, {ForEach(20, [&middles](int i) {
                                                return box("card").frame(200, 300).scrollTransition().onFrameChange(
                                                    [&middles, i](const CGRect& frame) { middles[i] = frame.midX(); });
                                            })})));
    // Reading a missing key would give 0, so 100 also proves that the frame was reported. Card i
    // has its middle at 100 + 200 * i, less what has been scrolled: after 150 that is -50 and 150.
    EXPECT_EQ(middles[0], 100);
    screen.wheel({195, 400}, {150, 0});
    screen.wait(0.5);
    EXPECT_EQ(middles[0], -50);
    EXPECT_EQ(middles[1], 150);
}
