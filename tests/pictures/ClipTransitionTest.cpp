/*
 * Checks the pictures shown between two clips, first from the renderer alone, then from the
 * compositor. The renderer's single pixels are compared with two charts whose colours tell
 * position and origin, so a pixel says which picture it came from and from which place in it.
 * transition() renders one such page and painted() turns it into a QImage. The compositor tests
 * build a request by hand and read the frame that composed() returns, or let errorCode() turn a
 * thrown Error into its number.
 */
#include "composition/ClipTransitionCompositor.h"
#include "composition/ClipTransitionInstruction.h"
#include "composition/renderClipTransition.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/RawValue.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/PixelMemory.h"
#include "platform/media/VideoEncoder.h"
#include "platform/media/VideoFrame.h"
#include "tests/filters/Pictures.h"
#include "tests/support/SourceTree.h"

#include <QPainter>

using namespace Qt::StringLiterals;

using enum ClipTransitionType;

namespace {

const CGRect page(0, 0, 400, 600);

// Each pixel says where it is: green grows to the right, blue downwards. Only the new picture is red.
Ref<CIImage> chart(int red) {
    // The casts to QRgb need 32 bits per pixel. Dividing by the full width gives column 300 of 400
    // a green of 191, and the last column 254.
    QImage image(int(page.width()), int(page.height()), QImage::Format_RGB32);
    for (int y = 0; y < image.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < image.width(); ++x)
            row[x] = qRgb(red, x * 255 / image.width(), y * 255 / image.height());
    }
    return make<CIImage>(make<CGImage>(image));
}

// Both charts are made once and agree in green and blue, so red alone tells old from new. Progress
// is passed on unchanged, also below 0 and above 1.
QImage transition(ClipTransitionType type, double progress) {
    static const Ref<CIImage> from = chart(0), to = chart(255);
    return painted(renderClipTransition(from, to, type, progress, page), page);
}

bool isLike(QRgb a, QRgb b, int tolerance) {
    return std::abs(qRed(a) - qRed(b)) <= tolerance && std::abs(qGreen(a) - qGreen(b)) <= tolerance &&
           std::abs(qBlue(a) - qBlue(b)) <= tolerance;
}

// The loops follow the size of the first image, so the second must be at least as large. A
// difference of up to 2 in a channel counts as equal.
std::size_t differentPixels(const QImage& a, const QImage& b) {
    std::size_t count = 0;
    for (int y = 0; y < a.height(); ++y) {
        const auto* one = reinterpret_cast<const QRgb*>(a.constScanLine(y));
        const auto* other = reinterpret_cast<const QRgb*>(b.constScanLine(y));
        for (int x = 0; x < a.width(); ++x)
            count += !isLike(one[x], other[x], 2);
    }
    return count;
}

// Fills a page with a photo.
Ref<CIImage> filling(const QImage& photo, QSize size) {
    // Expanding makes the photo cover the whole size, and the copy cuts out its middle. A photo of
    // 1000 × 500 for 540 × 960 grows to 1920 × 960 and loses 690 columns on either side.
    const QImage larger = photo.scaled(size, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
    return make<CIImage>(make<CGImage>(larger
                                           .copy((larger.width() - size.width()) / 2,
                                                 (larger.height() - size.height()) / 2, size.width(), size.height())
                                           .convertToFormat(QImage::Format_RGB32)));
}

} // namespace

TEST(ClipTransition, HalfWayEachGoesItsOwnWay) {
    // The point looked at on the page is seen; source is the place in the old or new chart which
    // must appear there. They differ for the pushes, which move the pictures themselves.
    struct Spot {
        ClipTransitionType type;
        // Parts of the page.
        CGPoint seen;
        bool isNew;
        CGPoint source;
    };
    const auto still = [](ClipTransitionType type, CGPoint seen, bool isNew) { return Spot{type, seen, isNew, seen}; };
    const CGPoint left{0.05, 0.5}, right{0.95, 0.5}, top{0.5, 0.05}, bottom{0.5, 0.95}, middle{0.5, 0.5};
    // Half way, a push to the left has moved both pictures by half a page: the point at 0.25 shows
    // the old chart at 0.75, so red 0, green 191 and blue 127. The swipes are looked at 2 percent
    // on either side of the middle, which pins down their edge. The fades are looked at near the
    // borders, where one picture must already have won.
    const Spot spots[] = {
        {pushLeft, {0.25, 0.5}, false, {0.75, 0.5}},
        {pushLeft, {0.75, 0.5}, true, {0.25, 0.5}},
        {pushRight, {0.25, 0.5}, true, {0.75, 0.5}},
        {pushRight, {0.75, 0.5}, false, {0.25, 0.5}},
        {pushUp, {0.5, 0.25}, false, {0.5, 0.75}},
        {pushUp, {0.5, 0.75}, true, {0.5, 0.25}},
        {pushDown, {0.5, 0.25}, true, {0.5, 0.75}},
        {pushDown, {0.5, 0.75}, false, {0.5, 0.25}},
        still(fadeLeft, right, true),
        still(fadeLeft, left, false),
        still(fadeRight, left, true),
        still(fadeRight, right, false),
        still(fadeUp, bottom, true),
        still(fadeUp, top, false),
        still(fadeDown, top, true),
        still(fadeDown, bottom, false),
        still(openHorizontal, top, true),
        still(openHorizontal, left, false),
        still(openVertical, left, true),
        still(openVertical, top, false),
        still(circleIn, middle, true),
        still(circleIn, {0.05, 0.05}, false),
        still(circleOut, middle, false),
        still(circleOut, {0.05, 0.05}, true),
        still(swipeLeft, {0.52, 0.5}, true),
        still(swipeLeft, {0.48, 0.5}, false),
        still(swipeRight, {0.48, 0.5}, true),
        still(swipeRight, {0.52, 0.5}, false),
        still(swipeUp, {0.5, 0.52}, true),
        still(swipeUp, {0.5, 0.48}, false),
        still(swipeDown, {0.5, 0.48}, true),
        still(swipeDown, {0.5, 0.52}, false),
        still(lineLeft, right, true),
        still(lineLeft, left, false),
        still(lineRight, left, true),
        still(lineRight, right, false),
        still(lineUp, bottom, true),
        still(lineUp, top, false),
        still(lineDown, top, true),
        still(lineDown, bottom, false),
        // The lower corner comes off first.
        still(pageLeft, {0.95, 0.98}, true),
        still(pageLeft, {0.02, 0.02}, false),
        still(pageRight, {0.05, 0.98}, true),
        still(pageRight, {0.98, 0.02}, false),
        still(ripple, middle, true),
        still(ripple, {0.01, 0.01}, false),
        // The leftmost is ahead, all rise.
        still(stripes, {0.02, 0.02}, true),
        still(stripes, {0.98, 0.02}, false),
        still(stripes, {0.98, 0.98}, true),
    };
    for (const Spot& spot : spots) {
        const QRgb pixel =
            transition(spot.type, 0.5).pixel(int(spot.seen.x * page.width()), int(spot.seen.y * page.height()));
        // A tolerance of 12 lets a point be off by about 5 percent of the page, while red, being 0
        // or 255, still leaves no doubt about the picture.
        const QRgb expected = qRgb(spot.isNew ? 255 : 0, int(spot.source.x * 255), int(spot.source.y * 255));
        EXPECT_TRUE(isLike(pixel, expected, 12)) << qPrintable(rawValue(spot.type)) << " at " << spot.seen.x << ", "
                                                 << spot.seen.y << ": " << std::hex << pixel << ", not " << expected;
    }
}

// Progress outside 0 to 1 must look like the nearer end, and none shows the new picture from the
// start. Comparing whole pages also finds leftovers which single spots would miss.
TEST(ClipTransition, EachBeginsWithTheOldPictureAndEndsWithTheNewOne) {
    const QImage old = painted(chart(0)), fresh = painted(chart(255));
    for (const ClipTransitionType type : casesOf<ClipTransitionType>()) {
        // The soft edge of a circle reaches a point too far: into its centre or into the corners.
        const std::size_t tolerated = type == circleIn || type == circleOut ? 4 : 0;
        for (const double before : {0.0, -0.5})
            EXPECT_LE(differentPixels(transition(type, before), type == none ? fresh : old), tolerated)
                << qPrintable(rawValue(type));
        for (const double after : {1.0, 1.5})
            EXPECT_LE(differentPixels(transition(type, after), fresh), tolerated) << qPrintable(rawValue(type));
        if (type == none) continue;
        const QImage middle = transition(type, 0.5);
        EXPECT_GT(differentPixels(middle, old), 1000u) << qPrintable(rawValue(type));
        EXPECT_GT(differentPixels(middle, fresh), 1000u) << qPrintable(rawValue(type));
    }
}

TEST(ClipTransition, ALineRunsAlongTheEdgeWhileItMoves) {
    // Both pictures are black, so the light comes from the line alone. Adding up grays as
    // fractions of white counts a soft border pixel by its share; divided by the length of the
    // edge, the sum is the thickness of the line.
    const auto whitePixels = [](ClipTransitionType type, double progress, const CGRect& area) {
        const auto black = make<CIImage>(make<CGImage>([&] {
            QImage image(int(area.width()), int(area.height()), QImage::Format_RGB32);
            image.fill(Qt::black);
            return image;
        }()));
        const QImage image = painted(renderClipTransition(black, black, type, progress, area), area);
        double sum = 0;
        for (int y = 0; y < image.height(); ++y) {
            for (int x = 0; x < image.width(); ++x)
                sum += qGray(image.pixel(x, y)) / 255.0;
        }
        return sum;
    };
    const CGRect film(0, 0, 1080, 1920);
    // The upright edge is 1920 long and the level one 1080, yet both lines must be about 8.64
    // thick, which is 0.8 percent of 1080. A page of 300 × 300 has a line of about 3.
    EXPECT_NEAR(whitePixels(lineLeft, 0.5, film) / 1920, 8.64, 1);
    EXPECT_NEAR(whitePixels(lineDown, 0.4, film) / 1080, 8.64, 1);
    EXPECT_NEAR(whitePixels(lineUp, 0.5, {0, 0, 300, 300}) / 300, 3, 1);
    // Close to either end the line must be gone altogether: the sum is exactly 0 only if no pixel
    // has any gray.
    EXPECT_EQ(whitePixels(lineRight, 0.001, film), 0);
    EXPECT_EQ(whitePixels(lineRight, 0.999, film), 0);
}

// To be looked at: each way from one clip to the next, at five moments.
TEST(ClipTransition, Sheet) {
    const CGRect film(0, 0, 540, 960);
    const auto generator =
        make<AVAssetImageGenerator>(make<AVURLAsset>(QUrl::fromLocalFile(inSourceTree("resources/clips/evening.mov"))));
    // The frame one second into the film is the old picture, the photo the new one. Both are cut
    // to the shape of the page, so neither leaves a bare border.
    const auto from = filling(generator->copyCGImage({1, 1})->pixels(), {540, 960}),
               to = filling(photo()->pixels(), {540, 960});
    std::vector<Named> moments;
    for (const ClipTransitionType type : casesOf<ClipTransitionType>()) {
        for (const double progress : {0.1, 0.3, 0.5, 0.7, 0.9}) {
            const QImage picture = painted(renderClipTransition(from, to, type, progress, film), film);
            moments.push_back(
                {u"%1 %2"_s.arg(rawValue(type)).arg(progress), picture.scaledToWidth(108, Qt::SmoothTransformation)});
        }
    }
    sheet("clip-transitions", 15, moments);
}

TEST(ClipTransition, EachHasATitleAndASymbol) {
    for (const ClipTransitionType type : casesOf<ClipTransitionType>()) {
        // A title equal to its key means that the translation is missing. As the loop runs over
        // the whole type, a new way needs both title and symbol to pass.
        EXPECT_NE(localized(titleKey(type)), titleKey(type));
        EXPECT_TRUE(UIImage::system(iconName(type))) << qPrintable(iconName(type));
    }
    EXPECT_EQ(fromRawValue<ClipTransitionType>(u"openHorizontal"), openHorizontal);
    EXPECT_FALSE(fromRawValue<ClipTransitionType>(u"wipe"));
}

namespace {

// Sources hold the frames by track; left out, no track has a picture. The frame is read right
// after the start call, so the compositor has to finish the request before it returns.
Ref<CVPixelBuffer> composed(const Ref<AVVideoCompositionInstruction>& instruction, QSize size,
                            const AVAsynchronousVideoCompositionRequest::Sources& sources = {}) {
    const auto context = make<AVVideoCompositionRenderContext>(CGSize{double(size.width()), double(size.height())},
                                                               std::make_shared<PixelMemory>(size));
    const auto request = make<AVAsynchronousVideoCompositionRequest>(CMTime::zero, instruction, context, sources);
    make<ClipTransitionCompositor>()->startVideoCompositionRequest(request);
    return request->composedVideoFrame();
}

// Gives 0 when nothing is thrown. The domain is checked on the way, since a code means something
// only within its domain.
int errorCode(const Ref<AVVideoCompositionInstruction>& instruction, QSize size) {
    try {
        composed(instruction, size);
    } catch (const Error& error) {
        EXPECT_EQ(error.domain(), "ClipTransitionCompositor");
        return error.code();
    }
    return 0;
}

} // namespace

TEST(ClipTransitionCompositor, WithoutClipsTheBackgroundFillsThePage) {
    const CMTimeRange second{CMTime::zero, {1, 1}};
    const std::vector<ClipTransitionInstruction::Layer> layers{{2, {}}, {1, {}}};
    const ClipTransitionInstruction::Transition transition{dissolve, 2, 1};
    QImage halves(200, 100, QImage::Format_RGB32);
    halves.fill(Qt::red);
    // The temporary painter is gone at the semicolon, so painting has ended before the image is
    // handed on.
    QPainter(&halves).fillRect(100, 0, 100, 100, Qt::blue);

    const auto instruction = make<ClipTransitionInstruction>(second, layers, transition, make<CGImage>(halves));
    EXPECT_EQ(instruction->requiredSourceTrackIDs(), (std::vector<CMPersistentTrackID>{2, 1}));
    const QImage filled = composed(instruction, {100, 200})->image()->pixels();
    // The seam between red and blue falls on column 50 of the page, between these two points.
    // Merely fitted in, the picture would be 50 high and leave rows 10 and 190 bare.
    EXPECT_TRUE(isLike(filled.pixel(40, 10), qRgb(255, 0, 0), 2));
    EXPECT_TRUE(isLike(filled.pixel(60, 190), qRgb(0, 0, 255), 2));

    const auto bare = make<ClipTransitionInstruction>(second, layers, std::nullopt, nullptr);
    // Without a background the page stays clear: 0 means no alpha either, not black.
    EXPECT_EQ(composed(bare, {100, 200})->image()->pixels().pixel(50, 50), 0u);
}

TEST(ClipTransitionCompositor, AClipIsReadNoLargerThanItIsSeen) {
    // The width at which a clip is read for its scale is called pixels. At 0.25 it is half the
    // stored width, 100 of 200 and 2048 of 4096; at 0.75 it is the full 4096.
    const struct {
        QSize stored, page;
        double scale;
        int pixels;
        bool isUntouched;
    } cases[] = {{{200, 100}, {200, 100}, 1, 200, true},
                 {{200, 100}, {50, 25}, 0.25, 100, false},
                 {{4096, 2048}, {1024, 512}, 0.25, 2048, false},
                 {{4096, 2048}, {3072, 1536}, 0.75, 4096, false}};
    for (const auto& [stored, page, scale, pixels, isUntouched] : cases) {
        QImage halves(stored, QImage::Format_RGB32);
        halves.fill(Qt::red);
        QPainter(&halves).fillRect(stored.width() / 2, 0, stored.width(), stored.height(), Qt::blue);
        const std::shared_ptr<AVFrame> pixelsInFile = EncoderFrames(stored).make(halves);
        pixelsInFile->colorspace = AVCOL_SPC_BT709;
        const auto frame = std::make_shared<const VideoFrame>(pixelsInFile, CMTime::zero,
                                                              std::make_shared<PixelMemory>(stored), stored);
        const auto instruction = make<ClipTransitionInstruction>(
            CMTimeRange{CMTime::zero, {1, 1}},
            std::vector<ClipTransitionInstruction::Layer>{{1, CGAffineTransform::scale(scale, scale)}}, std::nullopt,
            nullptr);
        const Ref<CVPixelBuffer> picture = composed(instruction, page, {{1, frame}});
        const QImage seen = picture->image()->pixels();
        // Five pixels on either side of the seam: a wrong scale would move it away from the middle
        // of the page.
        EXPECT_TRUE(isLike(seen.pixel(page.width() / 2 - 5, 5), qRgb(255, 0, 0), 4)) << pixels;
        EXPECT_TRUE(isLike(seen.pixel(page.width() / 2 + 5, page.height() - 5), qRgb(0, 0, 255), 4)) << pixels;
        EXPECT_EQ(frame->pixelBuffer(scale)->width(), pixels);
        // The size stays that of the stored clip even when fewer pixels are read, so a layer's
        // transform keeps its meaning.
        EXPECT_EQ(frame->pixelBuffer(scale)->size().width, stored.width());
        // A clip that covers the page at its own size is passed on as it is; the others have to be
        // drawn into a new buffer.
        EXPECT_EQ(picture == frame->pixelBuffer(scale), isUntouched);
    }
}

TEST(ClipTransitionCompositor, SaysWhatItCannotDo) {
    struct Foreign final : AVVideoCompositionInstruction {
        CMTimeRange timeRange() const override { return {}; }
        std::vector<CMPersistentTrackID> requiredSourceTrackIDs() const override { return {}; }
    };
    EXPECT_EQ(errorCode(make<Foreign>(), {10, 10}), ClipTransitionCompositor::foreignInstruction);
    const auto instruction = make<ClipTransitionInstruction>(
        CMTimeRange(), std::vector<ClipTransitionInstruction::Layer>(), std::nullopt, nullptr);
    // These are 2^60 pixels, too many for any buffer, so the request must fail with an error of
    // its own.
    EXPECT_EQ(errorCode(instruction, {1 << 30, 1 << 30}), ClipTransitionCompositor::noPixelBuffer);
}
