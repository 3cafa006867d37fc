/*
 * Draws views into a picture, saves it for the eye and checks single pixels. The first test takes
 * one sheet with many small tiles and finds each by the name written under it; the other two work
 * out their sample points from the layout. All read the picture at scale 1, where a point on the
 * screen is also a pixel's index, so changing a size or a padding moves what the checks hit.
 */
#include "platform/declarative/Charts.h"
#include "tests/declarative/Screen.h"

using namespace Qt::StringLiterals;

namespace {

UIColor yellow() {
    return UIColor::named(u"systemYellow"_s);
}

// Puts 56 by 56 of content above its name, 4 apart. Half of 56 plus 4 gives the 32 by which the
// drawing test goes up from a name to the middle of its tile, so these numbers must change
// together.
View tile(const View& content, const char* name) {
    return VStack(4,
                  {content.frame(56, 56), Text(QString::fromUtf8(name)).font(Caption2).foreground(UIColor::gray(0.7))})
        .frame(80, 84);
}

// One of everything that can be drawn.
struct Sheet {
    View body() const {
        const UIColor surface = UIColor::named(u"toolbarItemBackgroundColor"_s);
        // Runs from yellow to a red with little green, ending in the lower right corner. Green
        // therefore falls along the diagonal, which is what the test measures.
        const GradientFill light{.colors = {yellow(), UIColor(0.95, 0.3, 0.3)}, .end = {1, 1}};
        return VStack(Leading, 12,
                      {
                          Text(u"Declarative"_s).font(LargeTitle),
                          Text(u"A text that is long enough to need two lines, since it does not end where the first "
                               "one does, and is cut off after the second one."_s)
                              .font(Subheadline)
                              .foreground(UIColor::gray(0.7))
                              .lineLimit(2),
                          HStack(FirstTextBaseline, 8,
                                 {
                                     Symbol(u"heart.fill"_s).foreground(yellow()),
                                     Text(u"Row with a very long title that is cut"_s).lineLimit(1),
                                     Spacer(),
                                     Text(u"value"_s).font(Caption).foreground(UIColor::gray(0.7)),
                                 })
                              .padding(12)
                              .background(RoundedRectangle(12).fill(surface)),
                          HStack(4,
                                 {
                                     tile(Circle().fill(light), "gradient"),
                                     tile(RoundedRectangle(12).strokeBorder(UIColor::white(), 3), "border"),
                                     tile(Capsule().fill(yellow()).frame(56, 24), "capsule"),
                                     tile(Ellipse().stroke(yellow(), {.lineWidth = 2, .dash = {4, 3}}), "dashes"),
                                 }),
                          HStack(4,
                                 {
                                     tile(View(light).mask(Symbol(u"star.fill"_s).font(UIFont::system(44))), "mask"),
                                     tile(RoundedRectangle(12).fill(surface).shadow(8, {0, 4}, yellow()), "shadow"),
                                     tile(View(light).frame(40, 40).rotation(0.5), "rotation"),
                                     tile(View(light).clipShape(Circle()).opacity(0.4), "opacity"),
                                 }),
                          HStack(4,
                                 {
                                     tile(View(light).blur(6), "blur"),
                                     tile(Text(u"Ag"_s).font(Title).scale(-1, 1), "mirrored"),
                                     tile(View(light)
                                              .clipShape(RoundedRectangle(16))
                                              .overlay(Text(u"3"_s).font(Caption).padding(6, 2).background(
                                                           Capsule().fill(UIColor::black())),
                                                       TopTrailing),
                                          "badge"),
                                     tile(Text(u"shrinks to fit"_s).lineLimit(1).minimumScaleFactor(0.4), "scale"),
                                 }),
                          Text(u"spaced out"_s).font(Caption).upperCase().kerning(3),
                      })
            .padding(16);
    }
};

TEST(Pictures, everythingThatCanBeDrawn) {
    Screen screen(Sheet{});
    screen.save("declarative-drawing");
    const QImage picture = screen.picture(1);
    // The offset counts from the middle of the name's upper edge, so a negative y goes up into the
    // tile. {0, -32} is the middle of the content.
    const auto colorAt = [&](const char* name, CGPoint from) {
        const CGRect label = screen.place(QString::fromUtf8(name));
        return QColor(picture.pixel(int(label.midX() + from.x), int(label.minY() + from.y)));
    };
    // The middle of each tile lies 32 above its name.
    EXPECT_GT(colorAt("gradient", {-10, -42}).green(), colorAt("gradient", {10, -22}).green() + 30);
    // The content reaches 28 to each side, so -29 lies just outside it. The middle has the same
    // colour, because only the border is drawn and nothing fills it.
    EXPECT_EQ(colorAt("border", {0, -32}), colorAt("border", {-29, -32}));
    // A border 3 wide drawn inside the edge covers -28 to -25, so -26 falls within it.
    EXPECT_EQ(colorAt("border", {-26, -32}), QColor(Qt::white));
    // This point is 26 left of the middle and 24 above it, in a corner the star leaves free, so
    // the background shows through. The middle lies within the star and shows the gradient.
    EXPECT_EQ(colorAt("mask", {-26, -56}), colorAt("border", {0, -32}));
    EXPECT_GT(colorAt("mask", {0, -32}).red(), 200);
}

// A single day, days without anything, and shares.
TEST(Pictures, chartsOfLittle) {
    // The cases with little to scale an axis by: one point, two points that are both zero, bars of
    // shares, and a single bar of zero.
    const Date day{757382400};
    const UIColor blue(0, 0, 1), green(0, 1, 0);
    const View charts = VStack(
        20, {LineChart({{.color = blue, .points = {{day, 3}}, .isArea = true}}),
             LineChart({{.color = green, .points = {{day, 0}, {day.addingTimeInterval(86400), 0}}}}, 120),
             BarChart({{"Same", 0.96}, {"Near", 0.4, "0.40"}}, {green, true}), BarChart({{"None", 0}}, {green, true})});
    Screen screen(charts.padding());
    screen.save("charts-of-little");
    const QImage picture = screen.picture(1);
    const CGRect values = screen.place("3");
    // The plot lies between the padding of 16 and the axis labels, less a gap of 8. A single day
    // stands in its middle: with labels starting at 366 the column would be (16 + 358) / 2 = 187.
    const double left = 16, right = values.minX() - 8;
    // One point makes no line, so a dot has to show it. Its height is not fixed here, so the whole
    // column is searched for pure blue.
    bool hasDot = false;
    for (int y = 0; y < 260; ++y)
        hasDot |= picture.pixelColor(int((left + right) / 2), y) == QColor(0, 0, 255);
    EXPECT_TRUE(hasDot);
    // "0.5" is none of the values or labels given to the charts, so it can only come from the
    // axis.
    EXPECT_TRUE(screen.shows("0.5")) << "an axis of shares tells them apart";
}

// Words take the colour of the light in which they stand, however far up the tree that lies.
TEST(Pictures, luminousWordsTakeTheLightBehindThem) {
    // Full blocks give an even area to sample. The style is set outside the stack and the padding,
    // so it has to find its way down to the text.
    const View words = VStack({Text(u"███"_s).font(LargeTitle)}).padding().luminosityStyle();
    Screen screen(ZStack({
        HStack(0, {View(UIColor(0.45, 0.1, 0.1)), View(UIColor(0.1, 0.2, 0.45))}),
        HStack(0, {words.fillWidth(), words.fillWidth()}),
        Text(u"glass"_s).padding(40, 20).background(Material()).offset(0, 100),
    }));
    screen.save("declarative-luminous");
    const QImage picture = screen.picture(1);
    // The screen is 390 by 844, so each half is 195 wide. Their middles lie at 97 and 292, and 422
    // is half the height.
    const QColor left(picture.pixel(97, 422)), right(picture.pixel(292, 422));
    // The same words must turn reddish on the left and bluish on the right, and on the left also
    // lighter than the ground, or they could not be read.
    EXPECT_GT(left.red(), left.blue() + 20);
    EXPECT_GT(right.blue(), right.red() + 20);
    EXPECT_GT(left.lightness(), QColor::fromRgbF(0.45f, 0.1f, 0.1f).lightness());
}

} // namespace
