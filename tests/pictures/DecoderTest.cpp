/*
 * Builds small moving pictures in memory, as APNG and WebP, and checks what the decoder makes of
 * them. Through look() a decoded frame becomes letters, row by row, so whole canvases can be
 * compared as text. The tests lead from telling file types apart to composing frames, damaged
 * files and data which arrives bit by bit.
 */
#include "animated-image/ZqImageDecoder.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/pictures/MovingFiles.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

const QColor clear(0, 0, 0, 0), red(255, 0, 0), green(0, 255, 0), blue(0, 0, 255);

// A letter for each pixel of the canvas: r, g, b, "." for a clear one and "?" for any other.
QString look(const Ref<ZqImageDecoder>& decoder, int index) {
    // Colours must match exactly. Rows are parted by slashes, and a missing frame reads "none", so
    // it fails the comparison instead of crashing.
    const auto frame = decoder->frameAtIndex(index);
    if (!frame) return u"none"_s;
    const QImage pixels = frame->cgImage()->pixels();
    QString text;
    for (int y = 0; y < pixels.height(); ++y) {
        if (y > 0) text += u'/';
        for (int x = 0; x < pixels.width(); ++x) {
            const QColor color = pixels.pixelColor(x, y);
            text += QLatin1Char(color == red     ? 'r'
                                : color == green ? 'g'
                                : color == blue  ? 'b'
                                : color == clear ? '.'
                                                 : '?');
        }
    }
    return text;
}

TEST(Decoder, TellsFilesByTheirFirstBytes) {
    using namespace std::string_literals;
    // The s after a literal keeps its zero bytes; without it the text would end at the first one.
    // In RIFF files bytes 4 to 7 hold a length and may be anything, while bytes 8 to 11 tell WebP
    // from the rest.
    const struct {
        std::string start;
        ZqImageType type;
    } cases[] = {
        {"\0\0\1\0"s, ZqImageType::ico},
        {"\0\0\2\0"s, ZqImageType::ico},
        {"II*\0"s, ZqImageType::tiff},
        {"MM\0*"s, ZqImageType::tiff},
        {"GIF8", ZqImageType::gif},
        {"RIFF1234WEBP", ZqImageType::webp},
        {"RIFF1234WAVE", ZqImageType::unknown},
        {"\x89PNG\r\n\x1A\n", ZqImageType::png},
        {"icns", ZqImageType::icns},
        {"BM", ZqImageType::bmp},
        {"PI", ZqImageType::bmp},
        {"\xFF\x4F", ZqImageType::jpeg2000},
        {"\0\0\0\x0CjP  \r"s, ZqImageType::jpeg2000},
        {"\xFF\xD8\xFF", ZqImageType::jpeg},
        {"nothing", ZqImageType::unknown},
    };
    for (auto [start, type] : cases) {
        // Filled up to 16 bytes, the fewest that are enough to tell a type.
        start.resize(16, '~');
        EXPECT_EQ(ZqDetectImageType(start), type) << start;
        start.pop_back();
        EXPECT_EQ(ZqDetectImageType(start), ZqImageType::unknown) << "15 bytes are too few";
    }
}

TEST(Decoder, PutsFramesTogetherInAnyOrder) {
    constexpr auto keep = ZqFrameDispose::none, background = ZqFrameDispose::background;
    constexpr auto replace = ZqFrameBlend::none, over = ZqFrameBlend::over;
    const QSize canvas(4, 2);
    const QRect all({}, canvas), left(0, 0, 2, 2), right(2, 0, 2, 2);
    // Each picture builds on the one before. Frame 1 lays clear pixels over red and changes
    // nothing. Frame 2 puts green on the right, which is cleared afterwards, and frame 3 replaces
    // the left by clear pixels, so nothing remains. Frame 4 is cleared as well, so the red of
    // frame 5 stands alone on the right.
    const std::vector<ColorFrame> frames{
        {all, red, keep, replace},    {left, clear, keep, over},        {right, green, background, replace},
        {left, clear, keep, replace}, {all, blue, background, replace}, {right, red, keep, over},
    };
    const QString looks[] = {
        u"rrrr/rrrr"_s, u"rrrr/rrrr"_s, u"rrgg/rrgg"_s, u"..../...."_s, u"bbbb/bbbb"_s, u"..rr/..rr"_s,
    };
    for (const QByteArray& file : {apngFile(canvas, frames), webpFile(canvas, frames)}) {
        const auto decoder = ZqImageDecoder::decoderWithData(file, 1);
        ASSERT_TRUE(decoder);
        ASSERT_EQ(decoder->frameCount(), 6);
        EXPECT_EQ(decoder->loopCount(), 3);
        // Going back, as from 5 to 2, needs the canvas as it was then; leftovers of later frames
        // would show here.
        for (const int index : {0, 1, 2, 3, 4, 5, 5, 2, 4, 1, 3})
            EXPECT_EQ(look(decoder, index), looks[index]) << int(decoder->type()) << ", frame " << index;
        EXPECT_EQ(decoder->frameAtIndex(6), nullptr);
        EXPECT_EQ(decoder->frameAtIndex(-1), nullptr);
    }
}

TEST(Decoder, RestoresWhatWasThereBefore) {
    const QRect all(0, 0, 3, 1);
    const auto decoder = ZqImageDecoder::decoderWithData(
        apngFile(all.size(), {{all, red}, {{1, 0, 1, 1}, green, ZqFrameDispose::previous}, {{2, 0, 1, 1}, blue}}), 1);
    ASSERT_TRUE(decoder);
    EXPECT_EQ(look(decoder, 1), u"rgr"_s);
    // The green pixel has given way to the red below it. Kept, it would read "rgb", and cleared,
    // "r.b".
    EXPECT_EQ(look(decoder, 2), u"rrb"_s);
}

TEST(Decoder, APictureForOtherProgramsIsNoFrame) {
    const QRect all(0, 0, 1, 1);
    const std::vector<ColorFrame> frames{{all, red, {}, {}, 50}, {all, green}};
    const auto decoder = ZqImageDecoder::decoderWithData(apngFile(all.size(), frames, {.hasExtraPicture = true}), 1);
    // The extra picture neither adds to the count nor takes the place of frame 0, whose delay of
    // 50 hundredths reads as half a second.
    ASSERT_EQ(decoder->frameCount(), 2);
    EXPECT_EQ(look(decoder, 0), u"r"_s);
    EXPECT_DOUBLE_EQ(decoder->frameDurationAtIndex(0), 0.5);
}

TEST(Decoder, DamagedAnimationsAreStillPictures) {
    const QRect all(0, 0, 2, 1);
    const std::vector<ColorFrame> sound{{all, red}, {all, green}};
    // Undamaged, the same frames count 2, so a count of 1 below comes from the fault.
    ASSERT_EQ(ZqImageDecoder::decoderWithData(apngFile(all.size(), sound), 1)->frameCount(), 2);
    // The third file has a frame reaching column 3 of a canvas 2 wide. In the fourth, 0x7FFFFFFF +
    // 1 does not fit into a signed 32-bit number, so a check of the right edge must not add that
    // way.
    const std::pair<const char*, QByteArray> cases[] = {
        {"a number is left out", apngFile(all.size(), sound, {.sequenceStep = 2})},
        {"more frames promised", apngFile(all.size(), sound, {.promisedFrames = 3})},
        {"a frame beside the canvas", apngFile(all.size(), {{all, red}, {{1, 0, 2, 1}, green}})},
        {"sums that run over", apngFile(all.size(), {{all, red}, {{0x7FFFFFFF, 0, 1, 1}, green}})},
    };
    for (const auto& [fault, file] : cases) {
        const auto decoder = ZqImageDecoder::decoderWithData(file, 1);
        ASSERT_TRUE(decoder) << fault;
        EXPECT_EQ(decoder->frameCount(), 1) << fault;
        EXPECT_EQ(look(decoder, 0), u"rr"_s) << fault;
    }
    EXPECT_EQ(ZqImageDecoder::decoderWithData({}, 1), nullptr);
    EXPECT_EQ(ZqImageDecoder::decoderWithData(webpFile(all.size(), sound).left(60), 1), nullptr);
}

TEST(Decoder, TakesAFileWhileItArrives) {
    const QRect all(0, 0, 1, 1);
    const QByteArray file = apngFile(all.size(), {{all, red}, {all, green}});
    const auto decoder = make<ZqImageDecoder>(2);
    // Each call hands over everything received so far, not just the new part.
    EXPECT_TRUE(decoder->updateData(file.left(16), false));
    EXPECT_EQ(decoder->frameCount(), 0);
    EXPECT_TRUE(decoder->updateData(file, false));
    // Even with all bytes there, the file counts as one picture until the data is said to be
    // final.
    EXPECT_EQ(decoder->frameCount(), 1);
    EXPECT_FALSE(decoder->updateData(file.left(40), false)) << "It cannot become shorter";
    EXPECT_FALSE(decoder->updateData("GIF89a" + file, false)) << "nor another kind";
    EXPECT_TRUE(decoder->updateData(file, true));
    EXPECT_EQ(decoder->frameCount(), 2);
    EXPECT_EQ(decoder->frameAtIndex(1)->size(), (CGSize{0.5, 0.5}));
    EXPECT_FALSE(decoder->updateData(file + file, true)) << "nor go on after its end";
}

} // namespace
