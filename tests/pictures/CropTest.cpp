/*
 * Crops a small picture of four coloured fields and compares the result as a short text: its size
 * in pixels and the colours at its corners. As each field has its own letter, moving, turning and
 * enlarging show up in the text. The last test covers the JSON form of crops, including incomplete
 * and partly wrong input.
 */
#include "PhotoEditorKit/model/CropInfo.h"
#include "PhotoEditorKit/model/CropTransformation.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

const QColor red(255, 0, 0), green(0, 255, 0), blue(0, 0, 255), white(255, 255, 255);

// Four fields of 20 × 10: red and green above blue and white.
QImage fourFields() {
    QImage picture(40, 20, QImage::Format_RGB32);
    for (int y = 0; y < 20; ++y) {
        for (int x = 0; x < 40; ++x)
            picture.setPixelColor(x, y, y < 10 ? (x < 20 ? red : green) : (x < 20 ? blue : white));
    }
    return picture;
}

// Reads one pixel inside each corner, so a blurred outermost edge does no harm: top left, top
// right, bottom left, bottom right. A dash is any other colour, also a bare place. The image must
// exist and be at least 2 pixels wide and high.
QString letters(const Ref<UIImage>& image) {
    const QImage pixels = image->cgImage()->pixels();
    const auto letter = [&](int x, int y) {
        const QColor color = pixels.pixelColor(x, y);
        return color == red ? 'r' : color == green ? 'g' : color == blue ? 'b' : color == white ? 'w' : '-';
    };
    const int right = pixels.width() - 2, bottom = pixels.height() - 2;
    return u"%1 x %2 "_s.arg(pixels.width()).arg(pixels.height()) + QLatin1Char(letter(1, 1)) +
           QLatin1Char(letter(right, 1)) + QLatin1Char(letter(1, bottom)) + QLatin1Char(letter(right, bottom));
}

} // namespace

TEST(Crops, showAPartOfThePicture) {
    const auto picture = make<UIImage>(make<CGImage>(fourFields()));
    constexpr double quarter = std::numbers::pi / 2;
    struct Case {
        const char* what;
        CropInfo crop;
        const char* expected;
    };
    // Crop sizes and translations are in points of the view, results in pixels of the picture.
    // When "enlarged and moved", the picture goes 20 to the left and 10 up at scale 2, which is 10
    // and 5 of its own pixels, so the crop covers columns 20 to 39 and rows 10 to 19, the white
    // field. A scale of -1 mirrors both ways, which is half a turn.
    const Case cases[]{
        {"all", {.cropSize = {40, 20}, .imageViewSize = {40, 20}}, "40 x 20 rgbw"},
        {"seen at twice the size", {.cropSize = {80, 40}, .imageViewSize = {80, 40}}, "40 x 20 rgbw"},
        {"the middle", {.cropSize = {20, 10}, .imageViewSize = {40, 20}}, "20 x 10 rgbw"},
        {"moved to the right and down",
         {.translation = {10, 5}, .cropSize = {20, 10}, .imageViewSize = {40, 20}},
         "20 x 10 rrrr"},
        {"enlarged", {.scale = 2, .cropSize = {40, 20}, .imageViewSize = {40, 20}}, "20 x 10 rgbw"},
        {"enlarged and moved",
         {.translation = {-20, -10}, .scale = 2, .cropSize = {40, 20}, .imageViewSize = {40, 20}},
         "20 x 10 wwww"},
        {"turned clockwise", {.rotation = quarter, .cropSize = {20, 40}, .imageViewSize = {40, 20}}, "20 x 40 brwg"},
        {"turned by half", {.scale = -1, .cropSize = {40, 20}, .imageViewSize = {40, 20}}, "40 x 20 wbgr"},
        {"more than there is", {.cropSize = {80, 20}, .imageViewSize = {40, 20}}, "80 x 20 ----"},
    };
    for (const Case& each : cases)
        EXPECT_EQ(letters(applyCropInfo(picture, each.crop)), QLatin1String(each.expected)) << each.what;
}

TEST(Crops, beginWithTheUprightPicture) {
    const CropInfo all{.cropSize = {20, 40}, .imageViewSize = {20, 40}};
    const auto lying = make<UIImage>(make<CGImage>(fourFields()), 1, UIImageOrientation::right);
    EXPECT_EQ(letters(applyCropInfo(lying, all)), u"20 x 40 brwg");
    // At scale 2 the upright 20 × 40 pixels are 10 × 20 points, and the result has one pixel for
    // each point.
    const auto dense = make<UIImage>(make<CGImage>(fourFields()), 2, UIImageOrientation::right);
    EXPECT_EQ(letters(applyCropInfo(dense, all)), u"10 x 20 brwg") << "points count, not pixels";
}

TEST(Crops, withoutAreaShowNothing) {
    const auto picture = make<UIImage>(make<CGImage>(fourFields()));
    const CGSize some{40, 20};
    // A size left out, a scale of 0 and a result of 10^18 pixels must give no image at all, not an
    // empty one.
    for (const CropInfo& crop : {CropInfo{.cropSize = some}, CropInfo{.imageViewSize = some},
                                 CropInfo{.scale = 0, .cropSize = some, .imageViewSize = some},
                                 CropInfo{.cropSize = {1e9, 1e9}, .imageViewSize = some}})
        EXPECT_FALSE(applyCropInfo(picture, crop));
}

TEST(Crops, areStoredAsArrays) {
    constexpr auto old = R"({"translation":[1,2],"rotation":0.5,"scale":2,"cropSize":[3,4],"imageViewSize":[5,6]})";
    const auto crop = decodeJSON<CropInfo>(old);
    EXPECT_EQ(
        crop,
        (CropInfo{.translation = {1, 2}, .rotation = 0.5, .scale = 2, .cropSize = {3, 4}, .imageViewSize = {5, 6}}));
    // The text has no cropRegion, which is allowed, whereas leaving out the scale and both sizes
    // throws below.
    EXPECT_EQ(crop.cropRegion.topRight, (CGPoint{0, 1}));
    EXPECT_EQ(decodeJSON<CropInfo>(encodeJSON(crop)), crop);
    EXPECT_THROW(decodeJSON<CropInfo>(R"({"translation":[1,2],"rotation":0.5})"), DecodingError);

    const CropTransformation frame({30, 20}, {40, 20});
    // The mask of 30 × 20 lies in the middle of 40 × 20, hence the offset of (40 - 30) / 2 = 5.
    // The whole text is compared, so order and spelling of the keys, "intialMaskFrame" too, belong
    // to the stored form.
    EXPECT_EQ(encodeJSON(frame),
              R"({"offset":[5,0],"rotation":0,"scale":1,"manualZoomed":true,"intialMaskFrame":[[0,0],[40,20]],)"
              R"("maskFrame":[[5,0],[30,20]],"scrollBounds":[[5,0],[30,20]],"horizontallyFlipped":false,)"
              R"("verticallyFlipped":false})");
    // A flag of the wrong type reads as false instead of making the whole text unreadable.
    const QByteArray lenient =
        encodeJSON(frame).replace(R"("horizontallyFlipped":false)", R"("horizontallyFlipped":"no")");
    EXPECT_EQ(decodeJSON<CropTransformation>(lenient), frame);
}
