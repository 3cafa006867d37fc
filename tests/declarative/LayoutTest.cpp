/*
 * Checks the layout rules by showing small view trees on a Screen and asking it where the labelled
 * views ended up. One table holds the cases that can be worked out exactly from fixed sizes; each
 * gets a Screen of its own, so nothing carries over from one to the next. The tests after it
 * scroll or use real text, and for text they rather compare edges and baselines or set bounds,
 * since its size depends on the font.
 */
#include "tests/declarative/Screen.h"

using namespace Qt::StringLiterals;

namespace {

// As a greatest height it means "as high as is offered", which lets the last case ask what happens
// when the offer itself has no end.
constexpr double infinity = std::numeric_limits<double>::infinity();

// A rectangle with a name, to be found by it.
View box(const char* name, double width, double height) {
    return View(UIColor::gray(0.5)).frame(width, height).accessibilityLabel(QString::fromUtf8(name));
}
// Has no size of its own and takes what it is offered, whereas box() keeps its size whatever the
// offer.
View flexible(const char* name) {
    return View(UIColor::gray(0.3)).accessibilityLabel(QString::fromUtf8(name));
}

// The whole screen is 390 × 844.
struct Case {
    // Goes into the trace, so that a failure names its case; all cases share the same two
    // expectations.
    const char* what;
    View view;
    // Where "a" and "b" stand.
    CGRect a, b;
};

// What does not fill the screen stands in its middle. The first row is 40 + 10 + 60 = 110 wide, so
// it begins at (390 - 110) / 2 = 140, and "b" follows at 140 + 40 + 10 = 190. Fixed sizes are
// served first: next to a box of 300 a flexible view gets the remaining 90.
TEST(Layout, viewsProposeAndChoose) {
    // Insets count top, left, bottom, right: the padded view is 390 - 2 - 4 = 384 wide and 844 -
    // 44 - 1 - 3 = 796 high. An offset leaves the neighbour where it was, at 145 + 40 = 185. A
    // position sets the centre, hence 100 - 20 = 80. The ratio 2 makes a width of 390 into a
    // height of 195. With its height unlimited, the flexible view falls back to 10.
    const std::vector<Case> cases{
        {"a row in the middle",
         HStack(10, {box("a", 40, 20), box("b", 60, 40)}),
         {140, 412, 40, 20},
         {190, 402, 60, 40}},
        {"a spacer takes the rest",
         HStack(0, {box("a", 40, 20), Spacer(), box("b", 60, 20)}),
         {0, 412, 40, 20},
         {330, 412, 60, 20}},
        {"two spacers share",
         HStack(0, {Spacer(), box("a", 40, 20), Spacer(), box("b", 50, 20)}),
         {150, 412, 40, 20},
         {340, 412, 50, 20}},
        {"flexible views share equally",
         HStack(10, {flexible("a"), flexible("b")}),
         {0, 0, 190, 844},
         {200, 0, 190, 844}},
        {"the least flexible comes first",
         HStack(0, {flexible("a"), box("b", 300, 10)}),
         {0, 0, 90, 844},
         {90, 417, 300, 10}},
        {"an empty view takes no spacing",
         HStack(10, {box("a", 40, 20), View(), box("b", 60, 20)}),
         {140, 412, 40, 20},
         {190, 412, 60, 20}},
        {"a group stands in the row of its parent",
         HStack(10, {Group({box("a", 40, 20), box("b", 60, 20)})}),
         {140, 412, 40, 20},
         {190, 412, 60, 20}},
        {"views may overlap",
         HStack(-10, {box("a", 40, 20), box("b", 60, 20)}),
         {150, 412, 40, 20},
         {180, 412, 60, 20}},
        {"a column aligned at its left",
         VStack(Leading, 4, {box("a", 40, 20), box("b", 60, 40)}),
         {165, 390, 40, 20},
         {165, 414, 60, 40}},
        {"padding",
         VStack(0, {flexible("a").padding({1, 2, 3, 4}), box("b", 10, 44)}),
         {2, 1, 384, 796},
         {190, 800, 10, 44}},
        {"as wide as there is room",
         VStack(0, {box("a", 40, 20).fillWidth(Leading), box("b", 60, 20).fillWidth(Trailing)}),
         {0, 402, 40, 20},
         {330, 422, 60, 20}},
        {"never wider than the limit",
         VStack(0, {flexible("a").frame({.maxWidth = 100, .maxHeight = 50}), box("b", 10, 10)}),
         {145, 392, 100, 50},
         {190, 442, 10, 10}},
        {"an overlay gets the size of what it lies on",
         box("a", 100, 50).overlay(flexible("b")),
         {145, 397, 100, 50},
         {145, 397, 100, 50}},
        {"a badge in the corner",
         box("a", 100, 50).overlay(box("b", 10, 10), TopTrailing),
         {145, 397, 100, 50},
         {235, 397, 10, 10}},
        {"an offset moves the picture alone",
         HStack(0, {box("a", 40, 20).offset(5, -5), box("b", 60, 20)}),
         {150, 407, 40, 20},
         {185, 412, 60, 20}},
        {"a position counts from the corner",
         ZStack({box("a", 40, 20).position(100, 50), box("b", 10, 10)}),
         {80, 40, 40, 20},
         {190, 417, 10, 10}},
        {"as large as the shape fits",
         VStack(0, {flexible("a").scaledToFit(2), box("b", 10, 10)}),
         {0, 319.5, 390, 195},
         {190, 514.5, 10, 10}},
        {"a reader tells its size",
         HStack(0,
                {box("a", 190, 10), GeometryReader([](CGSize size) { return box("b", size.width / 2, size.height); })}),
         {0, 417, 190, 10},
         {190, 0, 100, 844}},
        {"infinity inside an unlimited height is the view's own",
         flexible("a").frame({.maxHeight = infinity}).fixedSize(false, true).overlay(box("b", 1, 1), TopLeading),
         {0, 417, 390, 10},
         {0, 417, 1, 1}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        Screen screen(one.view);
        EXPECT_EQ(screen.place("a"), one.a);
        EXPECT_EQ(screen.place("b"), one.b);
    }
}

// The title gives way and the value keeps its full width, ending at 390 - 16 = 374.
TEST(Layout, aLongTitleLeavesRoomForTheValueBesideIt) {
    Screen screen(HStack(8, {Text(u"A title that is far too long to stand on a single line"_s).lineLimit(1), Spacer(),
                             Text(u"1,234"_s)})
                      .padding(16, 0));
    const CGRect title = screen.place("A title that is far too long to stand on a single line");
    const CGRect value = screen.place("1,234");
    EXPECT_EQ(title.minX(), 16);
    EXPECT_EQ(value.maxX(), 374);
    EXPECT_EQ(value.minX() - title.maxX(), 24); // the spacer's least with a space on both sides
    // Two lines would be higher than this, so neither text has wrapped.
    EXPECT_LT(title.height(), 25);
    EXPECT_LT(value.height(), 25);
}

// The rows are 50 × 40 = 2000 high in the 844 - 100 = 744 left below the head.
TEST(Layout, longContentsScroll) {
    Screen screen(VStack(
        0,
        {
            box("head", 390, 100),
            ScrollView(VStack(0, {ForEach(50, [](int index) { return Text(QString::number(index)).frame(390, 40); })})),
        }));
    EXPECT_NEAR(screen.place("0").midY(), 120, 0.5);
    EXPECT_FALSE(screen.shows("49"));
    // Far more than the 2000 - 744 = 1256 there is to scroll, so it has to stop at the last row.
    screen.wheel({195, 400}, {0, 5000});
    screen.wait(2);
    EXPECT_TRUE(screen.shows("49"));
    EXPECT_EQ(screen.place("head").minY(), 0);
}

TEST(Layout, textsWrapAndStandOnOneLine) {
    Screen screen(VStack(
        0, {
               Text(u"Words that go on and on until the screen ends and they need another line"_s).padding(16, 0),
               HStack(FirstTextBaseline, 8, {Text(u"Large"_s).font(Title), Text(u"small"_s).font(Caption)}),
           }));
    EXPECT_GT(screen.place("Words that go on and on until the screen ends and they need another line").height(), 40);
    const CGRect large = screen.place("Large"), small = screen.place("small");
    // A baseline lies at the top of a text plus the ascent of its font; the tops themselves
    // differ.
    EXPECT_NEAR(large.minY() + fontOf(Title).ascent(), small.minY() + fontOf(Caption).ascent(), 0.001);
}

} // namespace
