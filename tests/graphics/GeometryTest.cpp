/*
 * Checks the geometry, path and colour types by small cases whose results can be worked out by
 * hand, and then their way through JSON and back. Transforms, rectangles and paths are compared
 * with known points and boxes, with a tolerance where sines or curves come in. Shape gathers one
 * of each type so that a single round trip covers them, and the damaged variants of its text must
 * end in a DecodingError. Colours are compared by value, so where the kind of colour matters the
 * number of components is checked too.
 */
#include "platform/foundation/Coder.h"
#include "platform/foundation/DecodingError.h"
#include "platform/graphics/CGPath.h"
#include "platform/graphics/SvgPath.h"
#include "platform/graphics/UIColor.h"

#include <numbers>

namespace {

using std::numbers::pi;

TEST(Geometry, TransformsPutTheNewStepFirstAndUndoThemselves) {
    // The step written last works first: (1, 0) is scaled to (2, 0), turned to (0, 2) and then
    // moved to (10, 2).
    const auto t = CGAffineTransform::translation(10, 0).rotatedBy(pi / 2).scaledBy(2, 1);
    const CGPoint moved = applying(CGPoint{1, 0}, t);
    EXPECT_NEAR(moved.x, 10, 1e-12);
    EXPECT_NEAR(moved.y, 2, 1e-12);
    const CGPoint back = applying(moved, t.inverted());
    EXPECT_NEAR(back.x, 1, 1e-12);
    EXPECT_NEAR(back.y, 0, 1e-12);
    // A scale by zero cannot be undone; the inverse of such a transform is the transform itself.
    const auto flat = CGAffineTransform::scale(0, 1);
    EXPECT_EQ(flat.inverted(), flat);

    const auto space = CATransform3D::translation(1, 2, 3).rotatedBy(0.7, 1, 2, 3).scaledBy(2, 3, 4);
    // A transform joined with its inverse is the identity, so entries on the diagonal are 1 and
    // the others 0. Four of them are taken as samples.
    const auto unchanged = space.concatenating(space.inverted());
    EXPECT_NEAR(unchanged.m11, 1, 1e-12);
    EXPECT_NEAR(unchanged.m23, 0, 1e-12);
    EXPECT_NEAR(unchanged.m42, 0, 1e-12);
    EXPECT_NEAR(unchanged.m44, 1, 1e-12);
    // A quarter turn about z is the same in the plane and in space.
    EXPECT_NEAR(CATransform3D::rotation(pi / 2, 0, 0, 5).affine().b, CGAffineTransform::rotation(pi / 2).b, 1e-12);
}

TEST(Geometry, RectanglesJoinMeetAndShrink) {
    const CGRect a(0, 0, 10, 10), b(5, 5, 10, 10);
    // The null rectangle adds nothing to a union, so it can be the start when many are joined.
    EXPECT_EQ(CGRect::null().union_(a), a);
    EXPECT_EQ(a.union_(b), CGRect(0, 0, 15, 15));
    EXPECT_EQ(a.intersection(b), CGRect(5, 5, 5, 5));
    // Rectangles that do not touch give null and not an empty rectangle somewhere between them.
    EXPECT_TRUE(a.intersection({20, 0, 1, 1}).isNull());
    // Taking 6 from both sides of a width of 10 would leave -2, which gives null.
    EXPECT_TRUE(a.insetBy(6, 0).isNull());
    // Negative insets let it grow on both sides: the width becomes 10 + 2 * 1, the height 10 + 2 *
    // 2.
    EXPECT_EQ(a.insetBy(-1, -2), CGRect(-1, -2, 12, 14));
    EXPECT_TRUE(a.contains(CGPoint{0, 9.9}));
    // The right edge no longer belongs to the rectangle, while the left one does, as the line
    // before shows with x = 0.
    EXPECT_FALSE(a.contains(CGPoint{10, 5}));
    // A negative size reaches back from the origin: 10 - 4 = 6 and 10 - 5 = 5 become the new
    // corner.
    EXPECT_EQ(CGRect(10, 10, -4, -5).standardized(), CGRect(6, 5, 4, 5));
    // This matrix takes (x, y) to (-y, x), so the heights from 0 to 10 become the x from -10 to 0.
    EXPECT_EQ(applying(a, {0, 1, -1, 0, 0, 0}), CGRect(-10, 0, 10, 10));
}

TEST(Path, ArcsOfAWholeTurnAreCirclesAndOthersGoTheWayTheyAreTold) {
    // Only the box of the arc is looked at. It is enough to tell a quarter from a whole turn and
    // one quarter from another.
    const auto arc = [](double start, double end, bool clockwise) {
        CGPath path;
        path.addArc({50, 50}, 10, start, end, clockwise);
        return path.boundingBox();
    };
    const auto expectBox = [](const CGRect& box, const CGRect& expected) {
        EXPECT_NEAR(box.minX(), expected.minX(), 0.01);
        EXPECT_NEAR(box.minY(), expected.minY(), 0.01);
        EXPECT_NEAR(box.maxX(), expected.maxX(), 0.01);
        EXPECT_NEAR(box.maxY(), expected.maxY(), 0.01);
    };
    // From -3/2 pi to pi/2 is a full turn. Start and end are the same place, yet the arc must not
    // shrink to nothing; the next line does the same backwards.
    expectBox(arc(-pi / 2 - pi, pi - pi / 2, true), {40, 40, 20, 20});
    expectBox(arc(pi / 2 + pi, pi / 2 - pi, false), {40, 40, 20, 20});
    // With y pointing down, clockwise means growing angles: this is the quarter to the right and
    // below the centre.
    expectBox(arc(0, pi / 2, true), {50, 50, 10, 10});
    expectBox(arc(pi / 2, 0, false), {50, 50, 10, 10});
    // The same ends as in the line before but the other way round, so three quarters are drawn,
    // and these touch all four sides of the circle's box.
    expectBox(arc(pi / 2, 0, true), {40, 40, 20, 20});
    expectBox(arc(-pi / 2, 0, true), {50, 40, 10, 10});
}

TEST(Path, RoundedRectanglesOfAnyRadiusHaveTheSameElements) {
    // Lists the kinds of the elements in order and leaves out their points, so that paths of
    // different radii can be compared by their build.
    const auto kinds = [](double radius) {
        std::vector<int> kinds;
        for (const auto& element : CGPath::roundedRect({0, 0, 100, 50}, radius).elements())
            kinds.push_back(element.kind);
        return kinds;
    };
    EXPECT_EQ(kinds(0), kinds(1000));
    EXPECT_EQ(kinds(0.01), kinds(10));
    // A radius too large for the rectangle must not push the path beyond it.
    EXPECT_EQ(CGPath::roundedRect({0, 0, 100, 50}, 1000).boundingBox(), CGRect(0, 0, 100, 50));
}

TEST(Path, KnowsItsBoundsItsInsideAndItsCopies) {
    CGPath curve;
    curve.move({0, 0});
    // The end comes first and the control point second. Halfway along, the height is 2 * 0.5 * 0.5
    // * 10 = 5, so the curve reaches only half as far as its control point.
    curve.addQuadCurve({10, 0}, {5, 10});
    EXPECT_EQ(curve.boundingBox(), CGRect(0, 0, 10, 5));
    EXPECT_EQ(curve.controlPointBox(), CGRect(0, 0, 10, 10));
    // The copy must keep its two elements when the original is closed afterwards.
    const CGPath copy = curve;
    curve.closeSubpath();
    EXPECT_EQ(copy.elements().size(), 2u);
    // Closing leads back to where the subpath began, here (0, 0).
    EXPECT_EQ(curve.currentPoint(), CGPoint());

    CGPath frame = CGPath::rect({0, 0, 30, 30});
    // Both rectangles run the same way, so (15, 15) is wound around twice: inside by the usual
    // rule, outside by even-odd. The point (5, 15) is wound around once and is inside by both.
    frame.append(CGPath::rect({10, 10, 10, 10}));
    EXPECT_TRUE(frame.contains({15, 15}));
    EXPECT_FALSE(frame.contains({15, 15}, FillRule::evenOdd));
    EXPECT_TRUE(frame.contains({5, 15}, FillRule::evenOdd));
}

TEST(Path, ReadsSvgTextAndRefusesTheRest) {
    // Numbers may follow each other without a space where a minus begins the next, may leave out
    // the leading zero and may have an exponent. A second pair after M is a line.
    const auto path = pathFromSvg("M10,20 30-40Q1 2 3 4 C1 1 2 2 3.5 3e1Z\n M 0 0 L.5 1");
    ASSERT_TRUE(path);
    EXPECT_EQ(svgText(*path), "M 10 20 L 30 -40 Q 1 2 3 4 C 1 1 2 2 3.5 30 Z M 0 0 L 0.5 1");
    // In turn: no M at the start, half a point, an arc, something that is no finite number,
    // numbers after Z that belong to no command, and an unknown letter.
    for (const char* wrong : {"L 1 1", "M 1", "M 1 1 A 3 3 0 0 1 5 5", "M nan 1", "M 1 1 Z 5 5", "x"})
        EXPECT_FALSE(pathFromSvg(wrong)) << wrong;
}

struct Shape {
    CGPoint point;
    CGRect rect;
    CGPath path;
    CATransform3D transform;
    UIColor color, gray;

    // One list of keys serves both writing and reading, so the two cannot drift apart. A key that
    // is missing when reading is an error.
    void fields(Coder& c) {
        c.required("point", point);
        c.required("rect", rect);
        c.required("path", path);
        c.required("transform", transform);
        c.required("color", color);
        c.required("gray", gray);
    }
};

TEST(Coding, ShapesAndColoursSurviveToTheLastBit) {
    Shape shape{{1.5, 2}, {0.1, 2, 3, 4},         CGPath::roundedRect({0, 0, 1.0 / 3, 7}, 0.1),
                {},       {0.1, 1.0 / 3, 1, 0.7}, UIColor::gray(0.5)};
    shape.path.addQuadCurve({1, 2}, {3, 4});
    double next = 0.1;
    // Gives the entries from m11 to m44 the values 1.1, 2.1 and so on, all different, so that two
    // that change places would be noticed.
    for (double* entry = &shape.transform.m11; entry <= &shape.transform.m44; ++entry)
        *entry = next += 1;

    const QByteArray text = encodeJSON(shape);
    EXPECT_TRUE(text.startsWith(R"({"point":[1.5,2],"rect":[[0.1,2],[3,4]],"path":[")")) << text.constData();
    EXPECT_TRUE(text.contains(R"("transform":{"m11":1.1,"m12":2.1,)")) << text.constData();
    const auto read = decodeJSON<Shape>(text);
    // These are exact comparisons and not near ones: values such as 1.0 / 3 have no short decimal
    // form and must still come back the same.
    EXPECT_EQ(read.rect, shape.rect);
    EXPECT_EQ(read.path, shape.path);
    EXPECT_EQ(read.transform, shape.transform);
    EXPECT_EQ(read.color, shape.color);
    EXPECT_EQ(read.color.numberOfComponents(), 4);
    // Equality alone would not notice a gray that came back as red, green and blue, since colours
    // compare by value.
    EXPECT_EQ(read.gray.numberOfComponents(), 2);

    // Renaming one entry of the transform makes it missing. The next line instead puts extra
    // letters before the path's data, which then can no longer be read.
    EXPECT_THROW(decodeJSON<Shape>(QByteArray(text).replace("\"m34\"", "\"x\"")), DecodingError);
    EXPECT_THROW(decodeJSON<Shape>(QByteArray(text).replace("\"path\":[\"", "\"path\":[\"AAAA")), DecodingError);
}

TEST(Coding, ReadsColoursFromPhonesAndNothingElse) {
    // Phones add what they need themselves.
    const QByteArray archive = R"(<?xml version="1.0" encoding="UTF-8"?><plist version="1.0"><dict>
        <key>$version</key><integer>100000</integer><key>$archiver</key><string>NSKeyedArchiver</string>
        <key>$top</key><dict><key>root</key><dict><key>CF$UID</key><integer>1</integer></dict></dict>
        <key>$objects</key><array><string>$null</string><dict>
            <key>UIRed</key><real>1</real><key>UIGreen</key><real>0.5</real><key>UIBlue</key><real>0</real>
            <key>UIAlpha</key><real>0.25</real><key>UIColorComponentCount</key><integer>4</integer><key>NSRGB</key><data>MSAwLjUgMA==</data>
            <key>NSColorSpace</key><integer>2</integer><key>$class</key><dict><key>CF$UID</key><integer>2</integer></dict></dict>
        <dict><key>$classname</key><string>UIColor</string><key>$classes</key><array><string>UIColor</string><string>NSObject</string></array></dict>
        </array></dict></plist>)";
    // A colour stands in the JSON as an array of one string, the archive in base64.
    const auto inJSON = [](const QByteArray& data) { return "[\"" + data.toBase64() + "\"]"; };
    EXPECT_EQ(decodeJSON<UIColor>(inJSON(archive)), UIColor(1, 0.5, 0, 0.25));
    // The mark after the name limits the change to the class names; the key UIColorComponentCount
    // stays as it is. An archive of another class must be refused even if its fields look right.
    EXPECT_THROW(decodeJSON<UIColor>(inJSON(QByteArray(archive).replace("UIColor<", "NSURL<"))), DecodingError);
    EXPECT_THROW(decodeJSON<UIColor>(inJSON("nothing")), DecodingError);
    EXPECT_THROW(decodeJSON<UIColor>("[]"), DecodingError);
}

TEST(Color, ComparesByValueAndKnowsItsHue) {
    EXPECT_EQ(UIColor(), UIColor(0, 0, 0, 0));
    EXPECT_EQ(UIColor::gray(0.5), UIColor(0.5, 0.5, 0.5));
    // Equal colours must have equal hashes, or a hash table could hold the same colour twice.
    EXPECT_EQ(std::hash<UIColor>{}(UIColor::gray(0.5)), std::hash<UIColor>{}(UIColor(0.5, 0.5, 0.5)));
    // Hues from different parts of the circle, one just before the full turn, where red leads and
    // blue is greater than green, and a gray, which has no hue of its own.
    for (const auto& color :
         {UIColor(1, 0.5, 0), UIColor(0.2, 0.9, 0.3), UIColor(0.1, 0, 1), UIColor(1, 0, 0.1), UIColor(0.4, 0.4, 0.4)}) {
        const auto hsb = color.hsb();
        const auto back = UIColor::hsb(hsb->hue, hsb->saturation, hsb->brightness);
        EXPECT_NEAR(back.red(), color.red(), 1e-12);
        EXPECT_NEAR(back.green(), color.green(), 1e-12);
        EXPECT_NEAR(back.blue(), color.blue(), 1e-12);
    }
}

} // namespace
