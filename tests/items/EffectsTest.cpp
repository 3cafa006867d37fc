// What a person can do to the picture of an element.

#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/NoiseInfo.h"
#include "Vantile/items/PathInfo.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CABackdropLayer.h"
#include "platform/layers/CAFilter.h"
#include "platform/layers/draw.h"
#include "tests/support/Sheet.h"
#include "tests/support/difference.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

using Effects = std::vector<Ref<FilterBasicInfo>>;

// Each effect gets the default strength of its constructor, as only the type is passed.
template <class Info, class Types>
Effects one(const Types& types) {
    Effects effects;
    for (const auto type : types)
        effects.push_back(make<Info>(type));
    return effects;
}

template <class Info, class Type>
Effects all() {
    return one<Info>(casesOf<Type>());
}

// The effects are made anew on each call, so a test may change their strengths without disturbing
// another.
Effects pictureEffects() {
    Effects effects;
    for (const auto& some : {all<FilterInfo, FilterInfo::FilterType>(), all<BlurInfo, BlurInfo::BlurType>(),
                             all<NoiseInfo, NoiseInfo::NoiseType>()})
        effects.insert(effects.end(), some.begin(), some.end());
    return effects;
}

// Adds the kinds that pictureEffects leaves out: blend modes, glass materials and text paths.
// Their apply is not held to the rules for size and edges.
Effects everyEffect() {
    Effects effects = pictureEffects();
    for (const auto& some : {all<CompositionFilterInfo, CompositionFilterInfo::CompositionType>(),
                             all<GlassinessInfo, GlassinessInfo::MaterialType>(), all<PathInfo, PathInfo::PathType>()})
        effects.insert(effects.end(), some.begin(), some.end());
    return effects;
}

// Draws exactly the extent of the image, so pixel (0, 0) is its corner and the size of the result
// is that of the extent.
QImage painted(const Ref<CIImage>& image) {
    return CIContext().createCGImage(image, image->extent())->pixels();
}

// Other tests count on its 228 by 228 pixels.
Ref<CGImage> photo() {
    return UIImage::named(u"blendmodeImage"_s)->cgImage();
}

Ref<CIImage> plain(const QColor& color, int side = 300) {
    QImage picture(side, side, QImage::Format_RGB32);
    picture.fill(color);
    return make<CIImage>(make<CGImage>(picture));
}

} // namespace

TEST(Effects, keepTheSizeOfThePictureAndItsEdges) {
    const auto image = make<CIImage>(photo());
    std::vector<Named> pictures;
    for (const auto& effect : pictureEffects()) {
        const auto result = effect->apply(image);
        // The result is dereferenced in the next lines, so a missing one has to end the test here.
        ASSERT_TRUE(result);
        EXPECT_EQ(result->extent(), image->extent()) << effect->tipText().toStdString();
        pictures.push_back({effect->tipText(), painted(result)});
    }
    sheet("effects", 7, pictures);

    // A white picture stays white to its corners, unless the blur shall leave the edges.
    for (const auto& blur : one<BlurInfo>(BlurInfo::offeredTypes)) {
        // Blurring mixes in what lies beyond the border. If that were clear, the corner would lose
        // its white, so the effect has to carry the picture on past its edges.
        const auto white = plain(Qt::white);
        EXPECT_EQ(painted(blur->apply(white)).pixelColor(0, 0), QColor(Qt::white)) << blur->tipText().toStdString();
        if (as<BlurInfo>(blur)->blurType != BlurInfo::BlurType::gaussian) continue;
        // With true the edges are left as they are. A gaussian centred on a corner covers the
        // square with about a quarter of its weight, so alpha falls to about 255 / 4 = 64, well
        // below 100.
        EXPECT_LT(painted(blur->apply(white, true)).pixelColor(0, 0).alpha(), 100);
    }
}

// The red square covers 100 to 199 both ways. The first probe, (20, 150), is 80 pixels left of it,
// and no effect at its default strength may reach that far; the second is near the middle, where
// the red must stay practically opaque.
TEST(Effects, leaveClearPartsClear) {
    QImage sticker(300, 300, QImage::Format_ARGB32_Premultiplied);
    sticker.fill(Qt::transparent);
    for (int y = 100; y < 200; ++y) {
        for (int x = 100; x < 200; ++x)
            sticker.setPixelColor(x, y, Qt::red);
    }
    const auto image = make<CIImage>(make<CGImage>(sticker));
    for (const auto& effect : pictureEffects()) {
        const QImage result = painted(effect->apply(image, true));
        EXPECT_EQ(result.pixelColor(20, 150).alpha(), 0) << effect->tipText().toStdString();
        EXPECT_GT(result.pixelColor(150, 150).alpha(), 250) << effect->tipText().toStdString();
    }
}

// References are compared here, not pixels: an effect with nothing to do has to return the very
// image it was given. Callers can tell from this that nothing happened, as the blending test does.
TEST(Effects, thoseWithoutAnEffectGiveThePictureItself) {
    const auto image = plain(Qt::red);
    const Ref<FilterBasicInfo> idle[]{
        make<FilterInfo>(),
        make<BlurInfo>(),
        make<BlurInfo>(BlurInfo::BlurType::disc, 1),
        make<BlurInfo>(BlurInfo::BlurType::maskedVariable, 1),
        make<BlurInfo>(BlurInfo::BlurType::zoom, 1),
        make<NoiseInfo>(),
        make<NoiseInfo>(NoiseInfo::NoiseType::crystallize, 0),
        make<CompositionFilterInfo>(),
        make<CompositionFilterInfo>(CompositionFilterInfo::CompositionType::pinLightBlendMode),
    };
    for (const auto& effect : idle)
        EXPECT_EQ(effect->apply(image), image) << effect->tipText().toStdString();
    // The base class has no picture to give and returns null, unlike an idle effect.
    EXPECT_FALSE(FilterBasicInfo().apply(image));
}

// Stored strengths may lie below or far above the range. The result is painted, so the pixels are
// really computed, and it must still have the size of the photo.
TEST(Effects, bearStrengthsThatMakeNoSense) {
    const auto image = make<CIImage>(photo());
    for (const auto& effect : pictureEffects()) {
        for (const double strength : {-3.0, 1e300}) {
            // The cast gives null for the other kinds, so one of these three lines takes hold for
            // each effect.
            if (const auto filter = as<FilterInfo>(effect)) filter->filterValue = strength;
            if (const auto blur = as<BlurInfo>(effect)) blur->blurValue = strength;
            if (const auto noise = as<NoiseInfo>(effect)) noise->noiseValue = strength;
            EXPECT_EQ(painted(effect->apply(image)).size(), QSize(228, 228)) << effect->tipText().toStdString();
        }
    }
}

TEST(Effects, growWithThePicture) {
    // A stripe keeps its look when picture and stripe are three times as large.
    const auto stripe = [](int side) {
        // White fills the middle third: columns 40 to 79 at side 120, and 120 to 239 at side 360.
        QImage picture(side, side, QImage::Format_RGB32);
        picture.fill(Qt::black);
        for (int y = 0; y < side; ++y) {
            for (int x = side / 3; x < side * 2 / 3; ++x)
                picture.setPixelColor(x, y, Qt::white);
        }
        return painted(BlurInfo(BlurInfo::BlurType::gaussian, 1).apply(make<CIImage>(make<CGImage>(picture))));
    };
    const QImage small = stripe(120), large = stripe(360);
    // Pixel x of the small picture covers 3x to 3x + 2 of the large one, so 3x + 1 is its middle:
    // 38 is compared with 115. The points 38 and 41 lie on either side of the stripe's edge at 40,
    // where a blur with a fixed radius would differ most.
    for (const int x : {20, 30, 38, 41, 50, 60})
        EXPECT_NEAR(small.pixelColor(x, 60).red(), large.pixelColor(3 * x + 1, 180).red(), 6) << x;

    // Where they are as fine as pixels, they have to know how many more of these there are.
    const QImage whole = photo()->pixels().convertToFormat(QImage::Format_RGB32);
    // Stands for the same picture saved with three times the pixels in each direction. The 3
    // passed to apply below tells the effect of this, and the result is scaled down again to be
    // compared pixel by pixel.
    const QImage enlarged = whole.scaled(whole.size() * 3, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    for (const auto& effect : pictureEffects()) {
        const QImage seen = painted(effect->apply(make<CIImage>(make<CGImage>(whole))));
        const QImage saved = painted(effect->apply(make<CIImage>(make<CGImage>(enlarged)), false, 3))
                                 .scaled(whole.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        // The tolerance grows with what the effect does to the picture: if it changes it by 20,
        // the two sizes may differ by less than 0.35 * 20 + 2 = 9. The fixed 2 leaves room for
        // what scaling up and down alters by itself.
        const double change = difference(seen, whole);
        EXPECT_LT(difference(saved, seen), 0.35 * change + 2) << effect->tipText().toStdString();
    }
}

TEST(Effects, haveANameAndACopyOfTheirOwn) {
    for (const auto& effect : everyEffect()) {
        const std::string name = effect->tipText().toStdString();
        EXPECT_FALSE(effect->tipText().isEmpty() || effect->tipText().contains(QLatin1Char('.'))) << name;

        // Temporary values are not part of an effect's identity. The copy drops them and yet has
        // to equal its source and share its hash, so comparison and hash must both pass over them.
        effect->tempValue = 0.3;
        effect->tempColor = UIColor::black();
        const auto copy = effect->copy();
        EXPECT_NE(copy, effect);
        EXPECT_EQ(*copy, *effect) << name;
        EXPECT_EQ(copy->hash(), effect->hash()) << name;
        EXPECT_FALSE(copy->tempValue || copy->tempColor) << name;

        // Compares with a fresh set of all kinds, so effects of different classes meet as well and
        // must simply be unequal. Exactly one match means that the effect equals its own twin and
        // no two entries are alike.
        int same = 0;
        for (const auto& other : everyEffect())
            same += *other == *effect;
        EXPECT_EQ(same, 1) << name;
    }
    const BlurInfo weak(BlurInfo::BlurType::box, 0.2), strong(BlurInfo::BlurType::box, 0.7);
    EXPECT_FALSE(weak == strong);
    // Strength counts for equality but not for the kind.
    EXPECT_TRUE(weak.isSameKind(strong));
}

TEST(Effects, areRefusedWhenIncompleteOrUnknown) {
    // These strings are the format of saved projects: blurs and paths are stored by number, blend
    // modes by name. Changing the number of a case would change the look of projects that exist.
    EXPECT_EQ(encodeJSON(BlurInfo(BlurInfo::BlurType::bokeh2, 0.25)), R"({"blurType":8,"blurValue":0.25})");
    EXPECT_EQ(encodeJSON(CompositionFilterInfo(CompositionFilterInfo::CompositionType::screenBlendMode)),
              R"({"compositionType":"screenBlendMode"})");
    EXPECT_EQ(encodeJSON(PathInfo(PathInfo::PathType::heart, 0.5)), R"({"pathType":3,"pathValue":0.5})");

    // Bokeh2 is stored as 8, while 9 stands for no blur and has to throw rather than become some
    // other type.
    EXPECT_THROW(decodeJSON<Ref<BlurInfo>>(R"({"blurType":9,"blurValue":0.5})"), DecodingError);
    EXPECT_THROW(decodeJSON<Ref<FilterInfo>>(R"({"filterType":13})"), DecodingError);
    EXPECT_THROW(decodeJSON<Ref<NoiseInfo>>(R"({"noiseType":6,"noiseValue":0.5})"), DecodingError);
    EXPECT_THROW(decodeJSON<Ref<PathInfo>>(R"({"pathType":21,"pathValue":0})"), DecodingError);
    EXPECT_THROW(decodeJSON<Ref<PathInfo>>(R"({"pathType":1,"pathValue":0,"path":["bm8="]})"), DecodingError);
    EXPECT_THROW(decodeJSON<Ref<CompositionFilterInfo>>(R"({"compositionType":"dissolve"})"), DecodingError);
}

TEST(Glass, readsTheFormOfOldProjects) {
    using enum GlassinessInfo::MaterialType;
    struct Case {
        const char* json;
        GlassinessInfo::MaterialType material;
        double value;
    };
    // The old keys are style and radius, and their numbers are not those of materialType: style 2
    // and materialType 5 both mean materialDark. A missing strength becomes 0.5. Where both forms
    // are present the new one wins, so the last case gives 17 and 0.25 and not 14 and 0.3.
    const Case cases[]{
        {R"({"style":14,"radius":0.3})", materialLight, 0.3},
        {R"({"style":2})", materialDark, 0.5},
        {R"({"materialType":5})", materialDark, 0.5},
        {R"({"materialType":17,"materialValue":0.25,"radius":0.3,"style":14})", materialInvertedGlassBlurFilter, 0.25},
    };
    for (const Case& each : cases) {
        const auto glass = decodeJSON<Ref<GlassinessInfo>>(each.json);
        EXPECT_EQ(*glass, GlassinessInfo(each.material, each.value)) << each.json;
        // Only the new form is written, so an old project is converted the next time it is saved.
        const QByteArray written = encodeJSON(glass);
        EXPECT_FALSE(written.contains("style") || written.contains("radius")) << written.constData();
    }
}

// The pane is a backdrop layer inset by 40 on each side, so 148 by 148 points of the photo are
// seen through the filters and the rest stays untouched for comparison. The pictures go to a sheet
// to be looked at; what is checked by number follows after the loop.
TEST(Glass, showsWhatLiesBehindIt) {
    const CGRect bounds{0, 0, 228, 228};
    std::vector<Named> pictures;
    for (const auto material : casesOf<GlassinessInfo::MaterialType>()) {
        const GlassinessInfo info(material);
        const auto page = make<CALayer>();
        const auto pane = make<CABackdropLayer>();
        page->setFrame(bounds);
        page->setContents(photo());
        pane->setFrame(bounds.insetBy(40, 40));
        pane->setCornerRadius(20);
        pane->setMasksToBounds(true);
        // The filters go on the backdrop layer and not on the page, so they act on what is behind
        // the pane.
        pane->setFilters(info.backdropFilters());
        page->addSublayer(pane);
        QImage picture(228, 228, QImage::Format_ARGB32_Premultiplied);
        draw(snapshot(*page), 0, picture, 1, bounds);
        pictures.push_back({info.tipText(), picture});
    }
    sheet("glass", 5, pictures);

    using enum GlassinessInfo::MaterialType;
    // The fifth column of a colour matrix is added to a channel: row 0 is red, row 2 is blue. The
    // matrix has to be the last filter in the list, as back() is read here.
    EXPECT_DOUBLE_EQ(GlassinessInfo(materialLight).backdropFilters().back().matrix[0][4], 0.45);
    EXPECT_DOUBLE_EQ(GlassinessInfo(materialDark).backdropFilters().back().matrix[2][4], 0.225);
    const GlassinessInfo clear(materialClearGlass);
    // Clear glass has a default strength and steps of its own, with 0.14 as the last step, where
    // materialDark starts from 0.5.
    EXPECT_EQ(clear.materialValue, 0.075);
    EXPECT_EQ(clear.stepValues().size(), 14U);
    EXPECT_EQ(clear.stepValues().back(), 0.14);
    // Strength 0 turns even a real material off.
    EXPECT_FALSE(GlassinessInfo(materialDark, 0).isActive());
}

TEST(Blending, hasASampleForEachModeOfThePicker) {
    const auto image = plain(Qt::red);
    std::vector<Named> pictures;
    for (const auto& mode : all<CompositionFilterInfo, CompositionFilterInfo::CompositionType>()) {
        const auto sample = mode->apply(image);
        ASSERT_TRUE(sample);
        // Modes without a sample return the image itself and are passed over. The count below
        // therefore has to be changed when a mode with a sample is added or taken away.
        if (sample != image) pictures.push_back({mode->tipText(), painted(sample)});
    }
    EXPECT_EQ(pictures.size(), 17U);
    sheet("blending", 6, pictures);

    using enum CompositionFilterInfo::CompositionType;
    // Normal blending maps to the type none, while a mode with no counterpart gives no type at
    // all, so the two must not be treated alike.
    EXPECT_EQ(CompositionFilterInfo::from(CGBlendMode::normal), none);
    EXPECT_EQ(CompositionFilterInfo::from(CGBlendMode::plusLighter), maximumCompositing);
    EXPECT_EQ(CompositionFilterInfo::from(CGBlendMode::xor_), std::nullopt);
}

// Text runs along the path, so the path has to be as long as the line is wide, whatever the shape
// and its value. The test adds up the length of many short chords and compares it with the width
// of 1000.
TEST(TextShapes, areAsLongAsTheTextIsWide) {
    const CGRect line{0, 0, 1000, 80};
    std::vector<Named> pictures;
    for (const auto type : casesOf<PathInfo::PathType>()) {
        for (const double value : {0.0, 0.4, 1.0, -0.7}) {
            const PathInfo info(type, value);
            const auto path = info.pathIn(line);
            // Asked before the type none is left out, because that type needs a picture too,
            // though it has no path.
            EXPECT_TRUE(info.typeImage()) << info.tipText().toStdString();
            if (type == PathInfo::PathType::none) {
                EXPECT_FALSE(path);
                continue;
            }
            double length = 0;
            // The first element only moves the pen. Its start is taken to be its own end, so it
            // adds nothing to the length, and no element before it is looked up.
            CGPoint last = path->elements().front().end();
            for (const auto& element : path->elements()) {
                // Many short lines in place of each curve.
                const auto& [a, b, end] = element.points;
                for (int i = 1; i <= 1000; ++i) {
                    const double t = i / 1000.0, u = 1 - t;
                    // Each element starts where the one before it ends. Comparing addresses and
                    // stepping back by one works only because the loop goes by reference over
                    // elements stored in a row; a copy in the loop would break it.
                    const CGPoint start = &element == &path->elements().front() ? last : (&element - 1)->end();
                    // A curve is a cubic Bézier with the control points a and b: halfway, at t =
                    // 0.5, the weights are 1/8, 3/8, 3/8 and 1/8. Other elements are taken as
                    // straight and need only their end.
                    const CGPoint next =
                        element.kind == CGPath::Element::curve
                            ? start * (u * u * u) + a * (3 * t * u * u) + b * (3 * t * t * u) + end * (t * t * t)
                            : start * u + element.end() * t;
                    length += distance(last, next);
                    last = next;
                }
            }
            // Chords are never longer than the curve, but with 1000 to each element the loss is
            // far smaller than the 1 allowed here.
            EXPECT_NEAR(length, 1000, 1) << info.tipText().toStdString() << " " << value;
            // All values are measured, but one picture of each shape is enough for the sheet.
            if (value != 0.4) continue;
            QImage picture(150, 150, QImage::Format_ARGB32_Premultiplied);
            picture.fill(0);
            CGContext context(picture);
            const CGRect box = path->boundingBox();
            // The longer side of the shape becomes 130 of the 150 pixels, which leaves 10 on
            // either side for the stroke.
            const double scale = 130 / std::max(box.width(), box.height());
            context.translateBy(10 - box.minX() * scale, 10 - box.minY() * scale);
            context.scaleBy(scale, scale);
            // The context is scaled already, so the width is divided by the scale: for a shape 650
            // wide the scale is 0.2, and a width of 15 comes out as 3 pixels.
            context.stroke(*path, UIColor::black(), {.lineWidth = 3 / scale});
            pictures.push_back({info.tipText(), picture});
        }
    }
    sheet("text-shapes", 7, pictures);
}

TEST(TextShapes, beginWhereTheValueSays) {
    // The width is 100 times pi, so a whole circle of this length has a radius of 50 and half a
    // circle a radius of 100.
    const CGRect line{0, 0, 314.159265, 20};
    constexpr auto circle = PathInfo::PathType::circle, triangle = PathInfo::PathType::triangle;
    const auto near = [](CGPoint point, double x, double y) {
        EXPECT_NEAR(point.x, x, 0.1);
        EXPECT_NEAR(point.y, y, 0.1);
    };
    // A whole circle begins and ends at its lowest point, half of one from underneath hangs from its ends.
    const auto whole = *PathInfo(circle, 1).pathIn(line);
    // The circle is centred on half the width, 157.08, and reaches from 0 down to its diameter of
    // 100, as y grows downwards.
    near(whole.elements().front().end(), 157.08, 100);
    near(whole.currentPoint(), 157.08, 100);
    const auto bowl = *PathInfo(circle, -0.5).pathIn(line);
    // With a radius of 100 the ends lie at 157.08 - 100 and 157.08 + 100. The negative value turns
    // the arc over, so the ends are 100 above its lowest point at 0.
    near(bowl.elements().front().end(), 57.08, -100);
    near(bowl.currentPoint(), 257.08, -100);
    // A bend this slight would need a radius of 50 / 0.0005 = 100000. It is laid as a straight
    // line at half the height, 20 / 2 = 10.
    const auto straight = *PathInfo(circle, 0.0005).pathIn(line);
    near(straight.elements().front().end(), 0, 10);
    near(straight.currentPoint(), 314.16, 10);

    // Also where stored data makes no sense.
    const CGPoint first = PathInfo(triangle, 0).pathIn(line)->elements().front().end();
    const CGPoint last = PathInfo(triangle, 1).pathIn(line)->elements().front().end();
    EXPECT_NEAR(first.y, last.y, 1e-9);
    EXPECT_LT(first.x, last.x);
    EXPECT_EQ(PathInfo(triangle, 7).pathIn(line)->elements().front().end(), last);
    EXPECT_EQ(PathInfo(triangle).stepValues(), (std::vector{1 / 3.0, 2 / 3.0}));
}
