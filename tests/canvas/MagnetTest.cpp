/*
 * Checks how moved and turned items catch on lines and right angles. The functions that find lines
 * and catches are fed plain numbers, while two tests drag items on a canvas and read where their
 * middles end up. A catch is given as the signed way from the start to the line, and there is none
 * if the step passes no line.
 */
#include "Vantile/canvas/Magnet.h"

#include "Vantile/canvas/MagnetLine.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "tests/canvas/CanvasScreen.h"

TEST(MagnetTest, rightAnglesCatch) {
    struct Case {
        double from, to;
        std::optional<double> way;
    };
    // The way is the part of the step up to the right angle: 88 to 91 passes 90, so 2. From 179 to
    // -179 the turn goes on over 180, so 1. A start on the angle itself, as in 0 to 2, does not
    // catch, or one could not turn away from it.
    for (const auto& [from, to, way] : std::initializer_list<Case>{{88, 91, 2},
                                                                   {92, 95, {}},
                                                                   {-1, 2, 1},
                                                                   {1, -2, -1},
                                                                   {-89, -91, -1},
                                                                   {179, -179, 1},
                                                                   {-179, 179, -1},
                                                                   {0, 2, {}},
                                                                   {45, 47, {}}}) {
        const auto caught = angleSnap(from, to);
        EXPECT_EQ(caught ? std::optional(caught->way) : std::nullopt, way) << from;
    }
}

TEST(MagnetTest, anItemHoldsAtTheMiddleOfThePage) {
    CanvasScreen screen;
    const auto item = screen.addSquare({150, 200}, 60);
    forgetHaptics();
    // The drag begins when the finger has gone ten points; the sixth step brings the item over the middle.
    screen.walk({150, 200}, {5.5, 0}, 6);
    EXPECT_AT(screen.middle(*item), (CGPoint{180, 200}));
    EXPECT_EQ(recordedHaptics().size(), 1);
    screen.save("canvas-magnet");
    const auto go = [&](double x) {
        screen.moveTo(screen.at(x, 200));
        return screen.middle(*item).x;
    };
    // The finger goes on from 183 to 223 while the item stays. At 228 the item is freed at 190,
    // still 38 behind, and has made that up at 268.
    for (int step = 1; step <= 8; ++step)
        EXPECT_NEAR(go(183 + 5 * step), 180, 0.01) << step;
    EXPECT_NEAR(go(228), 190, 0.01) << "it lets go";
    for (int step = 1; step <= 8; ++step)
        go(228 + 5 * step);
    EXPECT_NEAR(screen.middle(*item).x, 268, 0.01) << "the item is under the finger again";
    screen.touchUp();
}

TEST(MagnetTest, itemsCatchOnEachOther) {
    CanvasScreen screen;
    const auto item = screen.addSquare({60, 300}, 60), other = screen.addSquare({120, 100}, 100);
    // Twelve steps of 5.7 would end at 128.4, but the eleventh passes 120, the middle of the other
    // item.
    screen.walk({60, 300}, {5.7, 0}, 12);
    EXPECT_AT(screen.middle(*item), (CGPoint{120, 300}));
    screen.save("canvas-magnet-item");
    screen.touchUp();

    other->additionalInfo->isLocked = true;
    screen.wait(0.5);
    screen.drag(screen.at(120, 300), {-60, 0}, 0.5);
    screen.drag(screen.at(60, 300), {68.4, 0}, 0.5);
    EXPECT_AT(screen.middle(*item), (CGPoint{128.4, 300})) << "not on locked ones";
}

TEST(MagnetTest, settingsChooseWhatIsAligned) {
    const Extent other{10, 30};
    const auto parts = [&](unsigned alignment) {
        std::vector<double> places;
        for (const MagnetLine& line : elementLines(other, other, alignment))
            places.push_back(line.place);
        return places;
    };
    EXPECT_EQ(parts(2), (std::vector<double>{20}));
    EXPECT_EQ(parts(7), (std::vector<double>{20, 10, 30})) << "the middle first";

    // The cases meet lines at 10, 100 and 180. {88, 108} has its middle at 98 and lacks 2 to 100,
    // {12, 60} meets 10 with its lower edge, and {120, 179} meets 180 with its upper one.
    const auto lines = canvasLines(200, 0.05, 0.1);
    struct Case {
        Extent item;
        double step;
        std::optional<double> way;
    };
    for (const auto& [item, step, way] : std::initializer_list<Case>{
             {{88, 108}, 5, 2}, {{90, 110}, 5, {}}, {{12, 60}, -4, -2}, {{120, 179}, 3, 1}, {{120, 179}, -3, {}}}) {
        const auto caught = lineCrossed(lines, item, step);
        EXPECT_EQ(caught ? std::optional(caught->way) : std::nullopt, way) << item.min;
    }
}

TEST(MagnetTest, manyItemsHoldForLess) {
    const auto linesAt = [](int count, double distance) {
        std::vector<MagnetLine> lines = canvasLines(400, 0, 0);
        for (int i = 0; i < count; ++i)
            std::ranges::copy(elementLines({0, 0}, {distance * i, distance * i}, 2), std::back_inserter(lines));
        return lines;
    };
    EXPECT_EQ(elementHold(linesAt(5, 30), 400, 20), 20);
    EXPECT_EQ(elementHold(linesAt(40, 10), 400, 20), 5);
    EXPECT_EQ(elementHold(linesAt(40, 0), 400, 20), 20) << "they are aligned";
}
