/*
 * Tests text laid out along paths, from the geometry up to the drawn picture. The first tests ask
 * for points, directions and sections of simple paths. Then text on a straight path is compared
 * with the same text drawn as a plain line. The last ones place letters that are boxes of a set
 * size, on a path or in lines, and check the boxes against sums done by hand.
 */
#include "PathText/PathImageTextLayoutManager.h"
#include "PathText/PathTextLayoutManager.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CTLine.h"

#include <QImage>

#include <gtest/gtest.h>

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double pi = std::numbers::pi;

CGPath straight(CGPoint from, CGPoint to) {
    CGPath path;
    path.move(from);
    path.addLine(to);
    return path;
}

QImage drawn(const std::function<void(CGContext&)>& draw) {
    QImage image(400, 100, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    CGContext context(image);
    draw(context);
    return image;
}

} // namespace

TEST(TangentGenerator, WalksAlongLinesAndCurves) {
    CGPath path = straight({0, 0}, {100, 0});
    // The arc begins where the line ends and is 50π long, so 100 + 25π is its middle, at (150, 50)
    // and heading down. 1000 lies past the end and gives the last point.
    path.addArc({100, 50}, 50, -pi / 2, pi / 2, true);
    TangentGenerator places(path);
    const struct {
        double location;
        CGPoint point;
        double angle;
    } expected[] = {{0, {0, 0}, 0},
                    {50, {50, 0}, 0},
                    // Back is not possible.
                    {20, {50, 0}, 0},
                    {100 + 25 * pi, {150, 50}, pi / 2},
                    {1000, {100, 100}, pi}};
    // One generator serves all rows and keeps its place, so their order matters: 20 is asked after
    // 50 and still gives the point at 50.
    for (const auto& [location, point, angle] : expected) {
        const PathTangent found = *places.tangent(location);
        EXPECT_NEAR(distance(found.point, point), 0, 0.05) << location;
        // π and -π are the same direction.
        EXPECT_NEAR(std::abs(found.angle), angle, 0.01) << location;
    }
    CGPath empty;
    empty.move({3, 4});
    EXPECT_FALSE(TangentGenerator(empty).tangent(0));
}

TEST(PathSections, ClosingLeadsToTheFirstStart) {
    CGPath path = straight({0, 0}, {10, 0});
    path.move({20, 20});
    path.addLine({30, 20});
    path.closeSubpath();
    const auto all = sections(path);
    ASSERT_EQ(all.size(), 3u);
    EXPECT_EQ(std::get<PathLineSection>(all.back()).end, CGPoint());
}

TEST(PathText, OnALineLooksLikeALine) {
    const NSAttributedString text(u"AVAST, fjord! שלום"_s,
                                  {.font = UIFont::system(30), .kern = 2, .baselineOffset = 3});
    const QImage plain = drawn([&](CGContext& context) {
        context.translateBy(0, 60);
        for (const CTRun& run : CTLine(text).runs()) {
            for (std::size_t i = 0; i < run.glyphs.size(); ++i)
                run.drawGlyph(context, i, {run.x + run.glyphs[i].x, -3});
        }
    });
    PathTextLayoutManager line(text, straight({0, 60}, {400, 60}));
    const QImage onPath = drawn([&](CGContext& context) { line.draw(context, CGBlendMode::normal, {}); });
    // Only coverage is compared, with room for 8 of 255 for edges smoothed in another way.
    for (int y = 0; y < plain.height(); ++y) {
        for (int x = 0; x < plain.width(); ++x)
            ASSERT_NEAR(qAlpha(plain.pixel(x, y)), qAlpha(onPath.pixel(x, y)), 8) << x << ' ' << y;
    }

    EXPECT_TRUE(PathTextLayoutManager(text, CGPath()).textBounds().isNull());
    const double before = line.textBounds().width();
    line.setText(NSAttributedString(u"A"_s, {.font = UIFont::system(30)}));
    line.needsLayout = true;
    line.layoutIfNeeded();
    EXPECT_LT(line.textBounds().width(), before / 4);
}

class ImageLetters : public testing::Test {
protected:
    // Breaks only at line breaks.
    void setText(const QString& text) {
        // The manager that breaks the lines and the layout of the boxes must hold the same text,
        // so both are set here.
        layout.textLayoutManager = make<NSLayoutManager>(make<NSTextStorage>(NSAttributedString(text)),
                                                         make<NSTextContainer>(CGSize(10000, 10000)));
        layout.setText(NSAttributedString(text));
    }
    std::vector<double> middles() {
        // Rounded to thousandths, so that tests can compare whole lists for equality.
        std::vector<double> all;
        for (const PathBoxLocation& box : layout.boxLocations())
            all.push_back(std::round(box.frame.midX() * 1000) / 1000);
        return all;
    }

    PathImageTextLayoutManager layout;
};

TEST_F(ImageLetters, StandOnAPath) {
    layout.setPath(straight({0, 0}, {1000, 0}));
    setText(u"ABC"_s);
    EXPECT_EQ(middles(), (std::vector<double>{100, 300, 500}));
    // Never past one another.
    layout.letterSpacing = -1000;
    setText(u"ABC"_s);
    // The step between middles shrinks from 200 to 100, half a letter, and no further.
    EXPECT_EQ(middles(), (std::vector<double>{100, 200, 300}));
    layout.letterSpacing = 0;
    layout.indent = {{u"B"_s, 20}};
    layout.letterSize = 100;
    setText(u"AB"_s);
    EXPECT_NEAR(distance(layout.boxLocations()[1].frame.origin, {100, -60}), 0, 0.01);
    setText({});
    EXPECT_TRUE(layout.boxLocations().empty());
    EXPECT_EQ(layout.textBounds(), CGRect());
}

TEST_F(ImageLetters, StandInLines) {
    layout.alignment = NSTextAlignment::left;
    layout.lineSpacing = 10;
    setText(u"ab\ncd"_s);
    const auto boxes = layout.boxLocations();
    // The line break has a box, too, of no width, so c is at index 3.
    ASSERT_EQ(boxes.size(), 5u);
    EXPECT_EQ(boxes[2].frame.width(), 0);
    EXPECT_EQ(boxes[3].frame.midX(), boxes[0].frame.midX());
    // A letter's height of 200 and the spacing of 10.
    EXPECT_EQ(boxes[3].frame.minY() - boxes[0].frame.minY(), 210);
    EXPECT_EQ(layout.lineRects().size(), 2u);
    EXPECT_EQ(lineStrings(*layout.textLayoutManager), (QStringList{u"ab"_s, u"\ncd"_s}));

    // Half of the room that is left.
    layout.alignment = NSTextAlignment::center;
    setText(u"abc\nde"_s);
    const auto centered = layout.boxLocations();
    // abc takes 600 and de 400, and half of the 200 between them is 100.
    EXPECT_EQ(centered[4].frame.midX() - centered[0].frame.midX(), 100);
}

TEST_F(ImageLetters, FillLines) {
    layout.alignment = NSTextAlignment::justified;
    layout.widths = {{u"a"_s, 100}, {u" "_s, 50}, {u"w"_s, 260}, {u"x"_s, 100}};
    // The first line lacks 10: a quarter goes behind the letter, the rest behind the space.
    setText(u"a a\nw\na a"_s);
    const auto all = middles();
    // Neighbouring middles are half of each width apart: 50 + 25 = 75. w sets the line width of
    // 260, and "a a" fills 250 of it.
    EXPECT_NEAR(all[1] - all[0], 75 + 2.5, 1e-9);
    EXPECT_NEAR(all[2] - all[1], 75 + 7.5, 1e-9);
    // The last line stays as it is.
    EXPECT_NEAR(all[7] - all[6], 75, 1e-9);
}
