/*
 * Checks that animated and still images survive encoding and decoding, and that the frame cache
 * keeps to its memory limit, its reading order and its timing. Frames are told apart by color: red
 * or blue discs stand for short or long durations, and the green in Counted's discs gives the
 * frame's number, which numberOf() reads back. Clear corners around a disc show whether
 * transparency was kept. Counted also notes each read, so the cache tests can tell a kept frame
 * from one that was read again.
 */
#include "animated-image/ImageAnimationCache.h"
#include "animated-image/ImageScale.h"
#include "animated-image/ZqFrameImage.h"
#include "animated-image/ZqImage.h"
#include "animated-image/ZqImageDecoder.h"
#include "animated-image/ZqImageEncoder.h"
#include "animated-image/ZqSpriteSheetImage.h"
#include "platform/foundation/inParallel.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/layers/CAAnimation.h"
#include "platform/layers/LayerValues.h"
#include "tests/pictures/MovingFiles.h"
#include "tests/support/TestClock.h"

#include <QFile>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <array>
#include <atomic>

using namespace Qt::StringLiterals;

namespace {

// Drawn at scale 1, so points are pixels. The corners stay clear, which alphaOfCorner() relies on.
Ref<UIImage> disc(double width, double height, const UIColor& color) {
    return UIGraphicsImageRenderer({width, height}, 1).image([&](CGContext& context) {
        context.fill(CGPath::oval({0, 0, width, height}), color);
    });
}

QColor middle(const Ref<UIImage>& image) {
    const QImage pixels = image->cgImage()->pixels();
    return pixels.pixelColor(pixels.width() / 2, pixels.height() / 2);
}

int alphaOfCorner(const Ref<UIImage>& image) {
    return image->cgImage()->pixels().pixelColor(0, 0).alpha();
}

// Frames of up to 0.1 seconds are red and longer ones blue, so a test can see from the color
// whether a frame kept its place.
QByteArray moving(ZqImageType type, const std::vector<double>& durations, bool lossless = true) {
    ZqImageEncoder encoder(type);
    encoder.loopCount = 4;
    encoder.lossless = lossless;
    for (const double duration : durations)
        encoder.addImage(disc(40, 30, encoder.type() == type && duration > 0.1 ? UIColor(0, 0, 1) : UIColor(1, 0, 0)),
                         duration);
    return encoder.encode();
}

TEST(Encoder, WhatItWritesIsReadBack) {
    for (const ZqImageType type : {ZqImageType::webp, ZqImageType::png, ZqImageType::gif}) {
        for (const bool lossless : {true, false}) {
            // Read at scale 2, the 40 x 30 pixels become 20 x 15 points.
            const auto image = ZqImage::fromData(moving(type, {0.1, 0.2, 0.05}, lossless), 2);
            ASSERT_TRUE(image) << int(type);
            EXPECT_EQ(image->size(), (CGSize{20, 15}));
            EXPECT_EQ(image->animatedImageType(), type);
            EXPECT_EQ(image->animatedImageLoopCount(), 4);
            ASSERT_EQ(image->animatedImageFrameCount(), 3);
            // Memory is counted in pixels and not in points: 3 frames of 40 x 30 with 4 bytes each
            // make 14400.
            EXPECT_EQ(image->animatedImageMemorySize(), 3 * 40 * 30 * 4);
            const double durations[] = {0.1, 0.2, 0.05};
            for (int i = 0; i < 3; ++i) {
                const auto frame = image->animatedImageFrameAtIndex(i);
                EXPECT_NEAR(image->animatedImageDurationAtIndex(i), durations[i], 1e-9);
                // Only the middle frame, 0.2 seconds long, is blue. The bound of 230 instead of
                // 255 leaves room for what lossy files change.
                EXPECT_GT(i == 1 ? middle(frame).blue() : middle(frame).red(), 230) << int(type) << ", frame " << i;
                EXPECT_EQ(alphaOfCorner(frame), 0);
            }
        }
    }
}

TEST(Encoder, OneFrameIsAStillFile) {
    for (const ZqImageType type : {ZqImageType::webp, ZqImageType::png, ZqImageType::gif, ZqImageType::jpeg,
                                   ZqImageType::tiff, ZqImageType::bmp, ZqImageType::ico}) {
        const QByteArray file = ZqImageEncoder::encodeImage(disc(40, 30, UIColor(1, 0, 0)), type, 1);
        EXPECT_EQ(ZqDetectImageType(file), type);
        const auto image = ZqImage::fromData(file);
        ASSERT_TRUE(image);
        // A still image reports no animated frames at all, rather than one.
        EXPECT_EQ(image->animatedImageFrameCount(), 0);
        EXPECT_TRUE(image->animatedImageData().isEmpty());
        EXPECT_EQ(image->size(), (CGSize{40, 30}));
        EXPECT_GT(middle(image).red(), 230) << int(type);
        EXPECT_LT(middle(image).blue(), 30) << int(type);
        // JPEG and BMP come back without transparency, so the corner that was clear is opaque in
        // them.
        const bool isOpaque = type == ZqImageType::jpeg || type == ZqImageType::bmp;
        EXPECT_EQ(alphaOfCorner(image), isOpaque ? 255 : 0) << int(type);
    }
    // What a format cannot hold gives empty data: an icon may be 256 pixels wide at most, and a
    // WebP 16383. An encoder without frames gives nothing, either.
    EXPECT_TRUE(ZqImageEncoder::encodeImage(disc(257, 1, UIColor::black()), ZqImageType::ico, 1).isEmpty());
    EXPECT_TRUE(ZqImageEncoder(ZqImageType::webp).encode().isEmpty());
    EXPECT_TRUE(ZqImageEncoder::encodeImage(disc(16384, 1, UIColor::black()), ZqImageType::webp, 1).isEmpty());
}

TEST(Encoder, ApngTakesFramesOfAnySizeAndDelay) {
    // Each pair is the delay given and the one read back. Zero becomes 1/255 of a second, 300
    // seconds are cut to 255, and a third of a second stays exact to within 1e-9.
    const std::pair<double, double> delays[] = {{0.1, 0.1}, {1.5, 1.5}, {0, 1 / 255.0}, {300, 255}, {1 / 3.0, 1 / 3.0}};
    ZqImageEncoder encoder(ZqImageType::png);
    for (const auto& [given, stored] : delays)
        encoder.addImage(
            encoder.encode().isEmpty() ? disc(100, 100, UIColor(1, 0, 0)) : disc(200, 50, UIColor(0, 0, 1)), given);
    const auto decoder = ZqImageDecoder::decoderWithData(encoder.encode(), 1);
    ASSERT_EQ(decoder->frameCount(), int(std::size(delays)));
    for (int i = 0; i < decoder->frameCount(); ++i) {
        EXPECT_NEAR(decoder->frameDurationAtIndex(i), delays[i].second, 1e-9);
        // Every frame comes back as large as the canvas, which takes the greatest width, 200, and
        // the greatest height, 100, from different frames.
        EXPECT_EQ(decoder->frameAtIndex(i)->size(), (CGSize{200, 100}));
    }
    // The middle of the first disc, if its frame lies at the left edge of the canvas.
    EXPECT_EQ(decoder->frameAtIndex(0)->cgImage()->pixels().pixelColor(50, 50), QColor(255, 0, 0));
}

TEST(Encoder, WritesFilesOrSaysThatItDidNot) {
    const QTemporaryDir folder;
    ZqImageEncoder encoder(ZqImageType::webp);
    EXPECT_FALSE(encoder.encodeToFile(folder.filePath(u"empty.webp"_s)));
    encoder.addImage(disc(8, 8, UIColor(1, 0, 0)), 0.1);
    const QString path = folder.filePath(u"sun@2x.webp"_s);
    EXPECT_TRUE(encoder.encodeToFile(path));
    // The "@2x" in the name makes 8 pixels into 4 points, although the encoder was told nothing of
    // a scale.
    EXPECT_EQ(ZqImage::fromFile(path)->size(), (CGSize{4, 4}));
    // The folder does not exist, so the file cannot be opened, and the encoder has to report that.
    EXPECT_FALSE(encoder.encodeToFile(u"/proc/nowhere/sun.webp"_s));
}

TEST(AnimatedImage, GivesTheLastFrameForAllBeyond) {
    const auto image = ZqImage::fromData(moving(ZqImageType::gif, {0, 0.01, 0.02, 0.5}));
    ASSERT_EQ(image->animatedImageFrameCount(), 4);
    // The last of the four frames has index 3 and is blue, being longer than 0.1 seconds. Index 12
    // gives the same frame and its duration.
    EXPECT_GT(middle(image->animatedImageFrameAtIndex(12)).blue(), 230);
    EXPECT_DOUBLE_EQ(image->animatedImageDurationAtIndex(12), 0.5);
    // Delays that no screen can show mean "as usual".
    EXPECT_DOUBLE_EQ(image->animatedImageDurationAtIndex(0), 0.1);
    EXPECT_DOUBLE_EQ(image->animatedImageDurationAtIndex(1), 0.1);
    // 0.02 is kept as it is, while 0 and 0.01 above both turn into 0.1.
    EXPECT_DOUBLE_EQ(image->animatedImageDurationAtIndex(2), 0.02);

    image->setPreloadAllAnimatedImageFrames(true);
    // With preloading both calls give the very same object. Without it each call makes a new one.
    EXPECT_EQ(image->animatedImageFrameAtIndex(2), image->animatedImageFrameAtIndex(2));
    image->setPreloadAllAnimatedImageFrames(false);
    EXPECT_NE(image->animatedImageFrameAtIndex(2), image->animatedImageFrameAtIndex(2));
}

TEST(AnimatedImage, TakesItsTintIntoEveryFrame) {
    Gradient green(UIColor(0, 1, 0));
    green.blendMode = CGBlendMode::normal;
    const auto image = ZqImage::fromData(moving(ZqImageType::webp, {0.1, 0.2}), 1, green);
    // The image itself is looked at as well as a later frame, since the two could be tinted on
    // different ways. The tint covers red and blue alike but leaves the clear corner clear.
    for (const Ref<UIImage>& frame : {Ref<UIImage>(image), image->animatedImageFrameAtIndex(1)}) {
        EXPECT_EQ(middle(frame), QColor(0, 255, 0));
        EXPECT_EQ(alphaOfCorner(frame), 0);
    }
}

TEST(AnimatedImage, FileNamesTellTheScale) {
    // The scale counts with or without an ending after it, but not in the name of a folder, and
    // not when no name stands before it.
    const std::pair<const char*, double> cases[] = {{"/a/sun@2x.gif", 2}, {"/a/sun@1.5x.png", 1.5}, {"/a/sun@3x", 3},
                                                    {"/a/sun.png", 1},    {"/a@2x/sun.png", 1},     {"@2x.png", 1}};
    for (const auto& [path, scale] : cases)
        EXPECT_EQ(imageScaleOfFile(QString::fromUtf8(path)), scale) << path;
}

TEST(AnimatedImage, IsFoundByNameAmongTheResources) {
    const auto image = ZqImage::named(u"subtitles_anim_word"_s);
    ASSERT_TRUE(image);
    EXPECT_EQ(image->scale(), 2);
    EXPECT_GT(image->animatedImageFrameCount(), 1);
    EXPECT_FALSE(ZqImage::named(u"no such image"_s));
    EXPECT_FALSE(ZqImage::named({}));
}

TEST(AnimatedImage, MayBeMadeOfFilesOrOfASheet) {
    const QTemporaryDir folder;
    QStringList paths;
    for (const char* name : {"a@2x.png", "b@2x.png"}) {
        paths.append(folder.filePath(QLatin1String(name)));
        QFile file(paths.last());
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        // The path has already been appended here, so a size of 1 means the first file, which is
        // red. The second is blue.
        file.write(pngData(disc(20, 20, paths.size() == 1 ? UIColor(1, 0, 0) : UIColor(0, 0, 1))));
    }
    const auto image = ZqFrameImage::fromFiles(paths, {0.1, 0.3}, 1);
    ASSERT_TRUE(image);
    // The files are 20 pixels wide, and their names say "@2x", which leaves 10 points.
    EXPECT_EQ(image->size(), (CGSize{10, 10}));
    EXPECT_EQ(middle(image->animatedImageFrameAtIndex(1)), QColor(0, 0, 255));
    EXPECT_DOUBLE_EQ(image->animatedImageDurationAtIndex(1), 0.3);
    // Here an index beyond the end gives nothing, unlike in ZqImage, which repeats its last frame.
    // One duration for two files is refused as a whole.
    EXPECT_FALSE(image->animatedImageFrameAtIndex(2));
    EXPECT_FALSE(ZqFrameImage::fromFiles(paths, {0.1}, 1));

    // The sheet is a single picture of 20 x 10 with two frames side by side. Each index gives the
    // sheet itself, and only the rectangle to be shown moves on by 10.
    const auto sheet = make<ZqSpriteSheetImage>(
        disc(20, 10, UIColor(1, 0, 0)),
        std::vector<ZqSpriteSheetImage::Frame>{{{0, 0, 10, 10}, 0.1}, {{10, 0, 10, 10}, 0.2}}, 0);
    EXPECT_EQ(sheet->animatedImageFrameAtIndex(1), sheet);
    EXPECT_EQ(sheet->animatedImageContentsRectAtIndex(1), CGRect(10, 0, 10, 10));
    EXPECT_DOUBLE_EQ(sheet->animatedImageDurationAtIndex(1), 0.2);
}

// Small frames, each a little greener, that build on each other and count how often they are read.
class Counted : public Object, public ZqAnimatedImage {
public:
    // A damaged frame of -1 matches no index, so by default all four can be read.
    explicit Counted(int damagedFrame = -1, qint64 bytesPerFrame = 100)
        : damagedFrame(damagedFrame)
        , bytesPerFrame(bytesPerFrame) {}

    int animatedImageFrameCount() const override { return 4; }
    int animatedImageLoopCount() const override { return 0; }
    qint64 animatedImageBytesPerFrame() const override { return bytesPerFrame; }
    // Counts a read even if the frame is damaged. The green part is index / 4, so 0, 0.25, 0.5 and
    // 0.75 stand for the four frames.
    Ref<UIImage> animatedImageFrameAtIndex(int index) const override {
        ++reads;
        return index == damagedFrame ? nullptr : disc(5, 5, UIColor(1, index / 4.0, 0));
    }
    double animatedImageDurationAtIndex(int) const override { return 0.25; }
    // Every frame builds on those from the first one on, so a jump straight to frame 2 costs three
    // reads: 0, 1 and 2.
    int animatedImageFirstNeededAtIndex(int) const override { return 0; }

    // Atomic because several threads read frames at once, and mutable because reading is const.
    mutable std::atomic<int> reads = 0;

private:
    const int damagedFrame;
    const qint64 bytesPerFrame;
};

// Turns the green of the middle pixel back into the index: 0.5 * 4 gives 2, and rounding removes
// what 8 bits per color lose. No frame gives -1.
int numberOf(const Ref<CGImage>& frame) {
    return frame ? int(std::lround(frame->pixels().pixelColor(2, 2).greenF() * 4)) : -1;
}

TEST(ImageAnimationCache, AllImagesTogetherKeepToTheLimit) {
    // 5 x 5 pixels, and as much again for drawing them small.
    ImageAnimationCache cache(1000);
    const auto a = make<Counted>(), b = make<Counted>();
    auto first = std::make_unique<ImageAnimationKeyframes>(a, cache);
    ImageAnimationKeyframes second(b, cache);
    const auto play = [&](ImageAnimationKeyframes& frames) {
        for (int i = 0; i < 4; ++i) {
            EXPECT_EQ(numberOf(frames.frame(i)), i);
            EXPECT_LE(cache.totalBytes(), 1000);
        }
    };
    EXPECT_EQ(cache.totalBytes(), 0) << "nothing is decoded before it is due";
    play(*first);
    play(*first);
    // Four frames take 800 bytes and all stay, so the second round reads nothing.
    EXPECT_EQ(a->reads, 4) << "there is room for all";
    play(second);
    play(second);
    // Beside those 800 bytes only one frame of 200 fits, so each round reads all four anew.
    EXPECT_EQ(b->reads, 8) << "there is room for one";
    first = nullptr;
    EXPECT_EQ(cache.totalBytes(), 200);
    play(second);
    play(second);
    // With the first image gone all four fit. Frame 3 was still kept, so the first round reads 0,
    // 1 and 2, the second nothing, and 8 becomes 11.
    EXPECT_EQ(b->reads, 11) << "the last one was still there";
}

TEST(ImageAnimationCache, FramesThatTakeMuchOfTheLimitComeSmaller) {
    // A full frame would take 200 of these 512 bytes. It is made with fewer pixels instead, but
    // its size stays 5 points, so a layout does not change.
    const ImageAnimationCache cache(8 * 64);
    const auto frame = cache.frame(*make<Counted>(), 1);
    EXPECT_LT(frame->cgImage()->width(), 5);
    EXPECT_NEAR(frame->size().width, 5, 1e-9);
}

TEST(ImageAnimationCache, AnyNumberOfThreadsReadEachFrameOnce) {
    const auto image = make<Counted>();
    ImageAnimationKeyframes frames(image);
    // Each of the four frames is asked for 16 times, from several threads, and must still be read
    // only once.
    inParallel(64, [&](int i) { EXPECT_EQ(numberOf(frames.frame(i % 4)), i % 4); });
    EXPECT_EQ(image->reads, 4);
}

TEST(ImageAnimationCache, ADamagedFrameLeavesItsTimeToItsNeighbour) {
    // Each case names the damaged frame and what is then seen in the four places. The frame before
    // fills the gap, and only for the first frame, which has none before it, the one after.
    const std::pair<int, std::array<int, 4>> cases[] = {
        {-1, {0, 1, 2, 3}}, {0, {1, 1, 2, 3}}, {2, {0, 1, 1, 3}}, {3, {0, 1, 2, 2}}};
    for (const auto& [damaged, shown] : cases) {
        // Four frames of 0.25 seconds last 1 second in all. At speed 2 a round takes 0.5 and a
        // frame 0.125.
        const auto [animation, totalTime] = imageAnimation(make<Counted>(damaged), 3, 2);
        EXPECT_DOUBLE_EQ(totalTime, 1);
        EXPECT_DOUBLE_EQ(animation->duration, 0.5);
        EXPECT_DOUBLE_EQ(animation->repeatCount, 3);
        for (int i = 0; i < 4; ++i) {
            LayerValues values;
            // Looks into the second round, close to the middle of each frame: for frame 1 at
            // 0.685, which lies between 0.625 and 0.75.
            animation->apply(0.5 + 0.06 + i * 0.125, values);
            EXPECT_EQ(numberOf(values.contents), shown[std::size_t(i)]) << damaged << ' ' << i;
        }
    }
}

TEST(ImageAnimationCache, AScreenDoesNotWaitForLongWork) {
    // The frame claims 100 << 20 bytes, about 105 million, which makes it long work, although the
    // disc itself is tiny.
    const auto image = make<Counted>(-1, 100 << 20);
    auto frames = std::make_shared<ImageAnimationKeyframes>(image);
    int arrivals = 0;
    frames->arrived = [&] { ++arrivals; };
    // Nothing has been read yet, so there is no older frame to show, and the call returns at once
    // without one.
    EXPECT_EQ(frames->frameForScreen(2), nullptr);
    ASSERT_TRUE(runUntil([&] { return arrivals == 1; }));
    EXPECT_EQ(numberOf(frames->frameForScreen(2)), 2);
    EXPECT_EQ(numberOf(frames->frameForScreen(3)), 2) << "what was there last";
    ASSERT_TRUE(runUntil([&] { return arrivals == 2; }));
    EXPECT_EQ(numberOf(frames->frameForScreen(3)), 3);
    // Frame 2 took the reads of 0, 1 and 2. Frame 3 went on from there with a single one.
    EXPECT_EQ(image->reads, 4);
}

} // namespace
