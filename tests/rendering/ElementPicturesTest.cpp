/*
 * Renders elements twice, as the canvas shows them and as an export draws them, and compares the
 * two pixel by pixel. Settings are changed on an element's additionalInfo, then onCanvas() and
 * exported() paint it on the same striped page and difference() gives the share of pixels that
 * deviate. Other tests follow a style copied between elements, the pixel size of exported
 * drawings, work prepared ahead of an export, and texts. The order of calls matters in several of
 * them, because regenerateImage() changes what an element already has at hand.
 */
#include "PellamFoundation/Transforms.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/NoiseInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/ElementExport.h"
#include "Vantile/rendering/ElementLayers.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "platform/graphics/ImageData.h"
#include "platform/layers/draw.h"
#include "tests/rendering/Elements.h"
#include "tests/rendering/Lettering.h"
#include "tests/support/Sheet.h"

#include <QPainter>

using namespace Qt::StringLiterals;

namespace {

using Composition = CompositionFilterInfo::CompositionType;
using Material = GlassinessInfo::MaterialType;

class ElementPicturesTest : public testing::Test, protected Elements {
protected:
    // Encodes the star as a file in the project folder, since a mask is a sticker and is read like
    // one.
    Ref<Sticker> starMask() { return stickerItem(pngData(make<CGImage>(star()))); }
};

TEST_F(ElementPicturesTest, LookTheSameOnTheCanvasAndInExports) {
    // Tilted out of the page as well as enlarged, so the export has to reproduce perspective and
    // the scale of 1.3 together.
    const auto turned = rotated(CATransform3D(), 40, -30, 20).scaledBy(1.3, 1.3, 1);
    const QImage view = landscape(), shape = star(QColor(230, 90, 60));
    const struct {
        const char* name;
        Ref<EditorPreviewModel> element;
        std::function<void(ItemAdditionalInfo&)> change;
    } cases[] = {
        {"photo", photo(view), [](auto&) {}},
        {"sticker", sticker(shape), [](auto&) {}},
        {"round corners", photo(view), [](auto& s) { s.cornerRadius = 0.25; }},
        {"mask", photo(view), [&](auto& s) { s.mask = starMask(); }},
        {"moved mask", photo(view),
         [&](auto& s) {
             s.mask = starMask();
             // The mask is scaled first and moved afterwards, so the shift by 60 and 30 is not
             // itself reduced to 0.6.
             s.maskTransform = CATransform3D::scale(0.6, 0.6, 1).concatenating(CATransform3D::translation(60, 30, 0));
         }},
        {"inverted mask", photo(view),
         [&](auto& s) {
             s.mask = starMask();
             s.maskIsInverted = true;
         }},
        {"shadow", sticker(shape),
         [](auto& s) {
             s.shadowEnabled = true;
             s.shadowColor = Gradient(UIColor::black());
             s.shadowOffset = CGSize{12, 16};
             s.shadowRadius = 6;
         }},
        {"see-through with shadow", photo(view),
         [](auto& s) {
             s.shadowEnabled = true;
             s.shadowColor = Gradient(UIColor::black());
             s.alpha = 0.5;
         }},
        {"outline", sticker(shape),
         [](auto& s) {
             s.outlineEnabled = true;
             s.outlineSize = 0.3;
         }},
        {"masked outline", photo(view),
         [&](auto& s) {
             s.mask = starMask();
             s.outlineEnabled = true;
             s.outlineSize = 0.3;
         }},
        {"multiply", photo(view),
         [](auto& s) { s.compositionFilter = make<CompositionFilterInfo>(Composition::multiplyBlendMode); }},
        {"in space", photo(view), [](auto&) {}},
        {"glass", sticker(shape),
         [](auto& s) { s.glassinessInfo = make<GlassinessInfo>(Material::materialLight, 0.2); }},
        {"clear glass", sticker(shape),
         [](auto& s) { s.glassinessInfo = make<GlassinessInfo>(Material::materialClearGlass); }},
        {"multiplied glass", sticker(shape),
         [](auto& s) {
             s.glassinessInfo = make<GlassinessInfo>(Material::materialClearGlass);
             s.compositionFilter = make<CompositionFilterInfo>(Composition::multiplyBlendMode);
         }},
        {"blur", photo(view), [](auto& s) { s.blurInfo = make<BlurInfo>(BlurInfo::BlurType::gaussian, 0.3); }},
        {"everything", photo(view),
         [&](auto& s) {
             s.mask = starMask();
             s.outlineEnabled = true;
             s.outlineSize = 0.2;
             s.outlineColor = Gradient(UIColor(1, 0.3, 0.5));
             s.shadowEnabled = true;
             s.shadowColor = Gradient(UIColor::black());
             s.alpha = 0.8;
         }},
    };
    std::vector<Named> pictures;
    for (const auto& [name, element, change] : cases) {
        // The change is made before the first picture, because every picture below reads the same
        // settings.
        change(*element->additionalInfo.get());
        const QString title = QString::fromLatin1(name);
        if (title == u"in space" || title == u"everything") element->transform = turned;
        // There are two ways to three times the size: onCanvas() with a scale draws the same view
        // with more pixels, onLargeCanvas() lays the view out on a larger page. Both must agree
        // with an export of that size.
        const QImage seen = onCanvas(element), sharp = onCanvas(element, 3);
        const QImage once = exported(element), thrice = exported(element, 3);
        // At most 2 pixels in 1000 may deviate, which leaves room for rounding at edges but not
        // for a shifted shadow or a missing effect.
        EXPECT_LT(difference(seen, once), 0.002) << name;
        EXPECT_LT(difference(sharp, thrice), 0.002) << name << " at three times the size";
        EXPECT_LT(difference(onLargeCanvas(element, 3), thrice), 0.002) << name << " in a large window";
        pictures.push_back({title, seen});
        pictures.push_back({title + u" exported"_s, once});
    }
    sheet("elements", 8, pictures);
}

TEST_F(ElementPicturesTest, AnOutlineGoesAroundWhatIsSeenNotAroundWhatIsHardlyThere) {
    QImage cutOut(60, 20, QImage::Format_ARGB32_Premultiplied);
    cutOut.fill(qRgba(0, 0, 0, 0));
    QPainter painter(&cutOut);
    painter.fillRect(10, 5, 10, 10, QColor(90, 60, 30));
    // Alpha 45 of 255 is hardly visible. The solid square covers columns 10 to 19, this faint one
    // columns 40 to 49.
    painter.fillRect(40, 5, 10, 10, QColor(90, 60, 30, 45));
    // Painting has to end before the image is handed on.
    painter.end();
    const auto outline = outlineImage(make<UIImage>(make<CGImage>(cutOut)), UIColor::white(), 3);
    ASSERT_TRUE(outline);
    const QImage seen = outline->pixels();
    // The outline picture is larger than its source, with an equal margin on both sides; left is
    // that margin and turns source columns into columns of the result.
    const int left = (seen.width() - cutOut.width()) / 2, middle = seen.height() / 2;
    // Column 21 lies just outside the solid square and within the outline of 3, so it is opaque.
    // Column 45 is the middle of the faint square, which must get no outline.
    EXPECT_EQ(qAlpha(seen.pixel(left + 21, middle)), 255);
    EXPECT_EQ(qAlpha(seen.pixel(left + 45, middle)), 0);
}

TEST_F(ElementPicturesTest, ACopiedLookIsTheSameOnAPhotoWithMorePixels) {
    // The same scene with ten times the pixels along each side, so that measures taken over
    // unchanged would look much too small on the large photo.
    const auto small = photo(landscape(320, 240)), large = photo(landscape(3200, 2400));
    const auto settings = small->additionalInfo.get();
    settings->shadowEnabled = true;
    settings->shadowColor = Gradient(UIColor::black());
    settings->shadowOffset = CGSize{30, 20};
    settings->shadowRadius = 10;
    settings->outlineEnabled = true;
    settings->outlineSize = 0.2;
    // Reads both photos first, so that their sizes are known when the style is carried over.
    for (const auto& element : {small, large})
        element->regenerateImage(nullptr, false);
    large->applyStyle(small);
    const QImage expected = onCanvas(small, 2), copied = onCanvas(large, 2);
    EXPECT_LT(difference(copied, expected), 0.01);
    sheet("copied-look", 2, {{u"small"_s, expected}, {u"large"_s, copied}});

    // Back again without a trace, and another picture in its place changes nothing either.
    const auto again = photo(landscape(320, 240));
    again->regenerateImage(nullptr, false);
    again->applyStyle(large);
    // Small to large and back must return the original numbers; the narrow tolerance rules out
    // rounding on the way.
    EXPECT_NEAR(again->additionalInfo->shadowRadius, 10, 1e-9);
    EXPECT_NEAR(again->additionalInfo->outlineSize, 0.2, 1e-9);
    // After taking over the large picture, the element must hold the same outline setting as the
    // large photo, so the setting goes with the picture's size while the look stays.
    again->applyImage(large->baseImage);
    EXPECT_NEAR(again->additionalInfo->outlineSize, large->additionalInfo->outlineSize, 1e-9);
}

TEST_F(ElementPicturesTest, WhatIsDrawnIsSharpAtAnySizeThatMemoryBears) {
    // The two points lie 100 by 60 apart and the pen is 6 wide, so the drawing measures about 106
    // by 66.
    PKDrawing line({{.points = {{.location = {10, 10}, .width = 6}, {.location = {110, 70}, .width = 6}}}});
    const auto element = make<EditorPreviewModel>(make<Drawing>(line), make<ItemAdditionalInfo>(), CATransform3D(),
                                                  CGRect(0.25, 0.25, 0.5, 0.25));
    element->regenerateImage(nullptr, false);
    EXPECT_LT(difference(onCanvas(element), exported(element)), 0.002);
    sheet("drawing-exported", 1, {{u"drawing"_s, exported(element, 4)}});

    // Goes down the layers of an export to the one that carries the picture and returns its width
    // in pixels. It relies on the order of the sublayers: first, first, last. A change to how the
    // layers are stacked must be followed here.
    const auto pictureWidth = [&](double width) {
        const auto view = exportView(element, {0, 0, width, width / 2}, 1);
        const Ref<CALayer> animated = view->layer()->sublayers().front()->sublayers().front();
        return animated->sublayers().back()->contents()->width();
    };
    const int usual = element->baseImage->cgImage()->width();
    // Below its usual size the drawing keeps the picture it has. Above it, a new one is drawn to
    // match the requested width, up to a limit.
    EXPECT_EQ(pictureWidth(usual / 2.0), usual);
    EXPECT_NEAR(pictureWidth(3000), 3000, 20);
    // At 106 to 66, a picture of 24 million pixels is about 6200 wide and 3870 high, so that is
    // what a request for 30,000 gets.
    EXPECT_NEAR(pictureWidth(30'000), 6200, 200) << "24 million pixels";
}

TEST_F(ElementPicturesTest, WhatTakesLongIsMadeOnAnyThread) {
    const auto element = photo(landscape());
    // exportPicture() returns work to be done, or nothing if the element can be exported right
    // away. An unread photo needs work, a read one does not, and a blur makes work necessary
    // again.
    EXPECT_TRUE(exportPicture(*element, 240)) << "The photo has not been read";
    element->regenerateImage(nullptr, false);
    EXPECT_FALSE(exportPicture(*element, 240));
    element->additionalInfo->blurInfo = make<BlurInfo>(BlurInfo::BlurType::gaussian, 0.3);
    const auto work = exportPicture(*element, 240);
    ASSERT_TRUE(work);

    // Draws the export with a picture prepared beforehand, or with an empty one, in which case the
    // export has to make its own.
    const auto painted = [&](const ElementPicture& picture) {
        QImage image(240, 180, QImage::Format_ARGB32_Premultiplied);
        const auto view = exportView(element, {0, 0, 240, 180}, 1, picture);
        draw(snapshot(*view->layer()), 0, image, 1, view->bounds());
        return image;
    };
    const QImage made = painted(work());
    // difference() compares colours and would find two blank pictures equal, so this makes sure
    // that something was painted.
    EXPECT_EQ(qAlpha(made.pixel(120, 90)), 255);
    // Prepared ahead or made on the spot, the result has to be the same.
    EXPECT_EQ(difference(made, painted({})), 0);
}

TEST_F(ElementPicturesTest, StandAloneUprightAndWhole) {
    const auto element = photo(landscape());
    element->regenerateImage(nullptr, false);
    // The rotation, a start at 5 seconds and a fade would each spoil a picture drawn at time 0.
    // The standalone view must ignore them and show the plain photo.
    element->transform = CATransform3D::rotation(1, 0, 0, 1);
    element->additionalInfo->timeInitialized = true;
    element->additionalInfo->startTime = CMTime(5, 1);
    element->additionalInfo->endTime = CMTime(6, 1);
    element->additionalInfo->animationIn = AnimationEffect::fadeIn;
    const auto view = makeStandaloneImageView(element);
    QImage picture(240, 180, QImage::Format_ARGB32_Premultiplied);
    ASSERT_EQ(view->bounds(), CGRect(0, 0, 240, 180));
    draw(snapshot(*view->layer()), 0, picture, 1, view->bounds());
    EXPECT_EQ(difference(picture, landscape()), 0);
}

TEST_F(Lettering, ACopiedLookSetsLettersOnlyFromTextToText) {
    const auto element = [](const Ref<ItemIdentifiable>& item, const Ref<ItemAdditionalInfo>& settings) {
        return make<EditorPreviewModel>(item, settings, CATransform3D(), CGRect(0, 0, 1, 1));
    };
    const Gradient red(UIColor(1, 0, 0));
    const auto shout = text(u"Sale"_s), whisper = text(u"until Sunday"_s), line = text({});
    shout->textCase = TextCase::uppercase;
    // The first range covers the whole of "Sale", the second just two letters in the middle.
    shout->attributes = std::vector{ItemTextAttributes{{0, 4}, red}, ItemTextAttributes{{1, 2}, red}};
    line->alpha = 0.5;
    const auto words = element(font("Roboto"), whisper);
    words->applyStyle(element(font("Roboto"), shout));
    EXPECT_EQ(whisper->finalText.get(), u"UNTIL SUNDAY");
    // A range over the whole text stretches to the new length, from 4 to 12, and the partial one
    // keeps its place.
    const std::vector<ItemTextAttributes> all{{{0, 12}, red}, {{1, 2}, red}};
    EXPECT_EQ(whisper->attributes.get(), all) << "what all letters had there, all have here";

    // The source is a drawing, so its alpha is taken over, but its empty text settings must not
    // reset the capitals or clear the colours.
    words->applyStyle(element(make<Drawing>(PKDrawing()), line));
    EXPECT_EQ(whisper->alpha, 0.5);
    EXPECT_EQ(whisper->finalText.get(), u"UNTIL SUNDAY");
    EXPECT_EQ(whisper->attributes.get(), all);
}

TEST_F(Lettering, TextsOfPagesThatWereNotOpenedKeepTheirShadowAndOutline) {
    const auto settings = text(u"neon"_s);
    settings->shadowEnabled = settings->outlineEnabled = true;
    settings->shadowColor = Gradient(UIColor::black());
    settings->shadowOffset = CGSize{12, 16};
    settings->outlineColor = Gradient(UIColor(1, 0, 0));
    const auto element = make<EditorPreviewModel>(font("Roboto", Gradient(UIColor::white())), settings, CATransform3D(),
                                                  CGRect(0.1, 0.3, 0.8, 0.4));
    // Must come before regenerateImage(): this is the element as it stands in a page nobody has
    // opened, and the export has to work out shadow and outline by itself.
    const QImage unopened = exported(element, 8);
    element->regenerateImage(nullptr, false);
    EXPECT_LT(difference(unopened, exported(element, 8)), 0.002);
}

TEST_F(Lettering, TextsAreAsLargeInExportsAndSharper) {
    const auto settings = text(u"Wind and\nweather"_s);
    settings->shadowEnabled = true;
    settings->shadowColor = Gradient(UIColor::black());
    const auto element = make<EditorPreviewModel>(font("Roboto", Gradient(UIColor::white())), settings, CATransform3D(),
                                                  CGRect(0.1, 0.3, 0.8, 0.4));
    element->regenerateImage(nullptr, false);
    // The canvas pictures below show this image, so without it the comparison would mean nothing.
    ASSERT_TRUE(element->baseImage);
    const QImage seen = onCanvas(element, 3), sharp = exported(element, 3);
    EXPECT_LT(difference(onCanvas(element), exported(element)), 0.01);
    // Five in a hundred may deviate here against one at the usual size, because the export draws
    // sharper letters and their edges differ more when enlarged.
    EXPECT_LT(difference(seen, sharp), 0.05);
    sheet("text-element", 2, {{u"canvas"_s, seen}, {u"exported"_s, sharp}});

    // They have the same scratches, no finer ones.
    const auto scratched = text(u"Hi"_s);
    scratched->noiseInfo = make<NoiseInfo>(NoiseInfo::NoiseType::noise, 0.9);
    const auto word = make<EditorPreviewModel>(font("Roboto", Gradient(UIColor::white())), scratched, CATransform3D(),
                                               CGRect(0, 0.2, 1, 0.7));
    word->regenerateImage(nullptr, false);
    const QImage scratches = onCanvas(word, 6), saved = exported(word, 6);
    // difference() divides by the area of the whole page, ground included. The word's frame takes
    // the full width and 0.7 of the height, so that its scratches carry weight in the result.
    EXPECT_LT(difference(scratches, saved), 0.026);
    sheet("text-scratched", 2, {{u"canvas"_s, scratches}, {u"exported"_s, saved}});
}

} // namespace
