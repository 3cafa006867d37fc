#include "platform/ui/UIScrollView.h"
#include "tests/declarative/Screen.h"

#include <map>

namespace {

View box(const char* name) {
    return View(UIColor::gray(0.2)).accessibilityLabel(QString::fromUtf8(name));
}

} // namespace

TEST(Room, ScrollViewsRunOnBeneathBars) {
    Screen screen(
        ScrollView(VStack(0, {box("first").frame(390, 100), box("long").frame(390, 1000), box("last").frame(390, 100)}))
            .background(box("ground").ignoresSafeArea())
            .safeAreaInset(Bottom, box("bar").frame({}, 60)));
    screen.controller->setAdditionalSafeAreaInsets({44, 0, 20, 0});
    screen.wait(0);
    EXPECT_EQ(screen.place("first"), CGRect(0, 44, 390, 100));
    EXPECT_EQ(screen.place("bar"), CGRect(0, 844 - 80, 390, 60));
    EXPECT_EQ(screen.place("ground"), CGRect(0, 0, 390, 844));
    screen.wheel({195, 400}, {0, 3000});
    screen.wait(1);
    EXPECT_EQ(screen.place("last").maxY(), 844 - 80);
    screen.wheel({195, 400}, {0, -100});
    screen.wait(1);
    // Beneath the bar, not cut off by it.
    EXPECT_EQ(screen.place("last").maxY(), 844 + 20);
}

TEST(Room, ViewsHearWhereTheyAre) {
    std::map<int, double> middles;
    Screen screen(
        ScrollView(Axis::horizontal, HStack(0, {ForEach(20, [&middles](int i) {
                                                return box("card").frame(200, 300).scrollTransition().onFrameChange(
                                                    [&middles, i](const CGRect& frame) { middles[i] = frame.midX(); });
                                            })})));
    EXPECT_EQ(middles[0], 100);
    screen.wheel({195, 400}, {150, 0});
    screen.wait(0.5);
    EXPECT_EQ(middles[0], -50);
    EXPECT_EQ(middles[1], 150);
}
