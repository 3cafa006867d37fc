/*
 * Converts between the YUV planes of films and 32-bit RGB images. `read` picks the way: interlaced
 * frames are filled first, high range goes through 16 bits per channel, plain 4:2:0 at full or
 * half size takes the integer loops here, and the rest goes to swscale. Those loops first work out
 * what the colour adds to a row, then `readRow` joins that with the brightness. Writing goes the
 * other way in blocks of two by two pixels, with BT.709 at video range. Callers that work on parts
 * ask `canReadParts` or `areAsWritten` first, as the functions for parts check nothing themselves.
 */
#include "platform/media/VideoPixels.h"

#include "platform/graphics/HighRange.h"
#include "platform/graphics/Pixel.h"
#include "platform/media/FFmpeg.h"
#include "platform/media/Interlacing.h"

#include <QImage>

#include <algorithm>
#include <array>
#include <cstdint>
#include <new>
#include <vector>

namespace {

struct Matrix {
    // Of red and blue in the brightness.
    double red, blue;
};

bool isSmall(const AVFrame& frame) {
    // A height of 720 already counts as large, and so as BT.709 where the file names no matrix.
    return frame.height < 720;
}

// Files that say nothing mean what their size suggests.
Matrix matrixOf(const AVFrame& frame) {
    switch (frame.colorspace) {
    case AVCOL_SPC_BT709:
        return {0.2126, 0.0722};
    case AVCOL_SPC_BT470BG:
    case AVCOL_SPC_SMPTE170M:
        return {0.299, 0.114};
    case AVCOL_SPC_BT2020_NCL:
    case AVCOL_SPC_BT2020_CL:
        return {0.2627, 0.0593};
    default:
        return isSmall(frame) ? Matrix{0.299, 0.114} : Matrix{0.2126, 0.0722};
    }
}

int swscaleMatrix(const AVFrame& frame) {
    // swscale numbers its matrices as FFmpeg numbers colour spaces, so a stated one is passed on
    // as it is. The fallback by height has to agree with `matrixOf`, or the same film would change
    // colour with the size it is read at.
    if (frame.colorspace != AVCOL_SPC_UNSPECIFIED) return frame.colorspace;
    return isSmall(frame) ? SWS_CS_ITU601 : SWS_CS_ITU709;
}

bool isFullRange(const AVFrame& frame) {
    // The J format means full range by itself, whatever the range field says.
    return frame.color_range == AVCOL_RANGE_JPEG || frame.format == AV_PIX_FMT_YUVJ420P;
}

bool isPlain(const AVFrame& frame) {
    return frame.format == AV_PIX_FMT_YUV420P || frame.format == AV_PIX_FMT_YUVJ420P || frame.format == AV_PIX_FMT_NV12;
}

// Products keep their upper half: that is one instruction for many pixels at a time.
constexpr std::int16_t upperHalf(std::int16_t a, std::int16_t b) {
    // The product needs 32 bits; its upper 16 are kept, which divides by 65536. `FromYuv`
    // multiplies its factors by 65536 to make up for that.
    return std::int16_t(std::int32_t(a) * std::int32_t(b) >> 16);
}

// Fixed point: results have five binary places.
struct FromYuv {
    explicit FromYuv(const AVFrame& frame) {
        const auto [red, blue] = matrixOf(frame);
        const double green = 1 - red - blue;
        const bool isFull = isFullRange(frame);
        // At video range brightness spans 219 steps and colour 224; both are stretched to 255.
        const double lightScale = isFull ? 1 : 255.0 / 219, colorScale = isFull ? 1 : 255.0 / 224;
        // Brightness comes times 128, colour times 256.
        const auto factor = [](double value, int scale) { return std::int16_t(value * 32 * 65536 / scale + 0.5); };
        // The factor holds the five binary places (32), makes up for the lost lower half (65536)
        // and takes back what the sample was multiplied by. Brightness at video range gives 255 /
        // 219 × 32 × 65536 / 128, or 19077. Factors must stay below 32768 to fit 16 bits; the
        // largest here is blue's for BT.2020 at video range, about 17545.
        darkest = isFull ? 0 : 16;
        light = factor(lightScale, 128);
        redFromV = factor(2 * (1 - red) * colorScale, 256);
        // Green is what is left of the brightness once red and blue have their shares, hence the
        // division by its own weight. Both factors are kept positive and subtracted in
        // `readEachColor`.
        greenFromV = factor(2 * (1 - red) * red / green * colorScale, 256);
        greenFromU = factor(2 * (1 - blue) * blue / green * colorScale, 256);
        blueFromU = factor(2 * (1 - blue) * colorScale, 256);
    }

    std::int16_t darkest, light, redFromV, greenFromV, greenFromU, blueFromU;
};

// What the colour adds to each pixel of two rows.
struct ColorRow {
    explicit ColorRow(int width)
        : red(std::size_t(width) + 1)
        , green(red.size())
        , blue(red.size()) {}
    std::vector<std::int16_t> red, green, blue;
};

// Each colour of the file counts for so many pixels of a row.
template <int pixels>
[[gnu::always_inline]] inline void readEachColor(const FromYuv& from, const std::uint8_t* u, const std::uint8_t* v,
                                                 int step, int count, std::int16_t* red, std::int16_t* green,
                                                 std::int16_t* blue) {
    for (int x = 0; x < count; ++x) {
        // Colour is neutral at 128. Less that and times 256 it runs from -32768 to 32512, which
        // just fills 16 bits.
        const auto blueness = std::int16_t((u[x * step] - 128) * 256),
                   redness = std::int16_t((v[x * step] - 128) * 256);
        // With BT.709 at video range, v = 240 gives 28672 × 14686 >> 16 = 6425, which is about
        // 200.8 more red after the five binary places.
        const std::int16_t addedRed = upperHalf(redness, from.redFromV),
                           addedBlue = upperHalf(blueness, from.blueFromU);
        const auto addedGreen =
            std::int16_t(-upperHalf(redness, from.greenFromV) - upperHalf(blueness, from.greenFromU));
        // With two pixels for each colour, the colour at x = 3 fills entries 6 and 7.
        for (int i = 0; i < pixels; ++i) {
            red[pixels * x + i] = addedRed;
            green[pixels * x + i] = addedGreen;
            blue[pixels * x + i] = addedBlue;
        }
    }
}

// The step is 1 for separate planes and 2 for NV12, where u and v alternate. Each clone gets its
// own inlined loop, and the processor decides which clone runs.
[[gnu::target_clones("avx2", "default")]] void readColors(const FromYuv& from, const std::uint8_t* u,
                                                          const std::uint8_t* v, int step, int count, std::int16_t* red,
                                                          std::int16_t* green, std::int16_t* blue) {
    // Known steps become vector instructions.
    step == 1 ? readEachColor<2>(from, u, v, 1, count, red, green, blue)
              : readEachColor<2>(from, u, v, 2, count, red, green, blue);
}

// One entry for each colour: at half the size a colour belongs to a single pixel.
[[gnu::target_clones("avx2", "default")]] void readHalfColors(const FromYuv& from, const std::uint8_t* u,
                                                              const std::uint8_t* v, int step, int count,
                                                              std::int16_t* red, std::int16_t* green,
                                                              std::int16_t* blue) {
    step == 1 ? readEachColor<1>(from, u, v, 1, count, red, green, blue)
              : readEachColor<1>(from, u, v, 2, count, red, green, blue);
}

[[gnu::target_clones("avx2", "default")]] void halveLight(const std::uint8_t* upper, const std::uint8_t* lower,
                                                          int count, std::uint8_t* light) {
    // Adding 2 before the shift rounds to the nearest: 10, 10, 11 and 11 sum to 42 and become 11.
    for (int x = 0; x < count; ++x)
        light[x] = std::uint8_t((upper[2 * x] + upper[2 * x + 1] + lower[2 * x] + lower[2 * x + 1] + 2) >> 2);
}

[[gnu::target_clones("avx2", "default")]] void readRow(const FromYuv& from, const std::uint8_t* y,
                                                       const std::int16_t* red, const std::int16_t* green,
                                                       const std::int16_t* blue, int width, Pixel* row) {
    // Drops the five binary places. Strong colours can leave 0 … 255 on either side, so the clamp
    // has to come after the sum with the brightness.
    const auto channel = [](std::int16_t value) { return std::uint16_t(std::clamp<std::int16_t>(value >> 5, 0, 255)); };
    for (int x = 0; x < width; ++x) {
        // The 16 is half a step of the final shift by 5, for rounding. White at video range, y =
        // 235, gives 219 × 128 = 28032, then 8159, with the 16 it is 8175, and >> 5 makes 255.
        const auto light = std::int16_t(upperHalf(std::int16_t((y[x] - from.darkest) * 128), from.light) + 16);
        const std::uint16_t r = channel(std::int16_t(light + red[x])), g = channel(std::int16_t(light + green[x])),
                            b = channel(std::int16_t(light + blue[x]));
        // Put together from two halves of 16 bits, the width of the channels, as 0xffRRGGBB. The
        // 0xff makes the pixel opaque.
        row[x] = std::uint32_t(std::uint16_t(b | g << 8)) | std::uint32_t(std::uint16_t(r | 0xff00)) << 16;
    }
}

// Each colour stands for its four pixels, so that a film that is written again keeps its colours as they were.
void readPlanes(const AVFrame& frame, QImage& image, QPoint corner = {}) {
    const FromYuv from(frame);
    const bool isInterleaved = frame.format == AV_PIX_FMT_NV12;
    // Rounded up, so that the last pixel of an odd row has a colour too: a width of 5 reads 3
    // colours and fills 6 entries. `left` counts colours, which is why corners have to be even.
    const int width = image.width(), half = (width + 1) / 2, left = corner.x() / 2;
    ColorRow colors(half * 2);
    for (int y = 0; y < image.height(); ++y) {
        const int line = corner.y() + y;
        if (y % 2 == 0) {
            const std::uint8_t* u =
                frame.data[1] + std::ptrdiff_t(line / 2) * frame.linesize[1] + (isInterleaved ? 2 * left : left);
            // NV12 keeps v one byte behind u in the same plane; otherwise v has a plane of its
            // own.
            const std::uint8_t* v =
                isInterleaved ? u + 1 : frame.data[2] + std::ptrdiff_t(line / 2) * frame.linesize[2] + left;
            readColors(from, u, v, isInterleaved ? 2 : 1, half, colors.red.data(), colors.green.data(),
                       colors.blue.data());
        }
        readRow(from, frame.data[0] + std::ptrdiff_t(line) * frame.linesize[0] + corner.x(), colors.red.data(),
                colors.green.data(), colors.blue.data(), width, reinterpret_cast<Pixel*>(image.scanLine(y)));
    }
}

// The file has one colour for four pixels: half the size is what it is read to most quickly.
void readHalf(const AVFrame& frame, QImage& image) {
    const FromYuv from(frame);
    const bool isInterleaved = frame.format == AV_PIX_FMT_NV12;
    ColorRow colors(image.width());
    std::vector<std::uint8_t> light(std::size_t(image.width()));
    for (int y = 0; y < image.height(); ++y) {
        const std::uint8_t* rows = frame.data[0] + std::ptrdiff_t(2 * y) * frame.linesize[0];
        // Reads two lines of brightness for each row of the image, so the frame must be exactly
        // twice as large, which `read` checks. Colours are taken one to one.
        halveLight(rows, rows + frame.linesize[0], image.width(), light.data());
        const std::uint8_t* u = frame.data[1] + std::ptrdiff_t(y) * frame.linesize[1];
        const std::uint8_t* v = isInterleaved ? u + 1 : frame.data[2] + std::ptrdiff_t(y) * frame.linesize[2];
        readHalfColors(from, u, v, isInterleaved ? 2 : 1, image.width(), colors.red.data(), colors.green.data(),
                       colors.blue.data());
        readRow(from, light.data(), colors.red.data(), colors.green.data(), colors.blue.data(), image.width(),
                reinterpret_cast<Pixel*>(image.scanLine(y)));
    }
}

void scale(const AVFrame& frame, QImage& image, AVPixelFormat pixels) {
    const ffmpeg::Owner<SwsContext> scaler(
        sws_getContext(frame.width, frame.height, AVPixelFormat(frame.format), image.width(), image.height(), pixels,
                       SWS_BILINEAR | SWS_ACCURATE_RND | SWS_FULL_CHR_H_INT, nullptr, nullptr, nullptr));
    if (!scaler) throw AVError::make(AVError::decodeFailed, "unknown pixels");
    // Source matrix and range come from the frame; the result is full range. The last three values
    // leave brightness, contrast and saturation as they are, where 1 << 16 stands for 1.
    sws_setColorspaceDetails(scaler.get(), sws_getCoefficients(swscaleMatrix(frame)), isFullRange(frame),
                             sws_getCoefficients(SWS_CS_ITU709), 1, 0, 1 << 16, 1 << 16);
    std::uint8_t* const target[] = {image.bits()};
    const int bytesPerRow[] = {int(image.bytesPerLine())};
    sws_scale(scaler.get(), frame.data, frame.linesize, 0, frame.height, target, bytesPerRow);
}

HighRange::Coding codingOf(const AVFrame& frame) {
    return {frame.color_trc, frame.color_primaries};
}

void readHighRange(const AVFrame& frame, QImage& image) {
    // The translation starts from 16 bits per channel, so that its curves do not work on values
    // already rounded to 8. `image` receives the result at the same size.
    QImage deep(image.size(), QImage::Format_RGBA64);
    if (deep.isNull()) throw std::bad_alloc();
    scale(frame, deep, AV_PIX_FMT_RGBA64);
    HighRange::translate(deep, codingOf(frame), image);
}

// BT.709 at video range, times 2^15.
constexpr auto fixed(double value) {
    // Conversion to integers cuts towards zero, so negative values need -0.5 to round to the
    // nearest.
    return std::int32_t(value * 32768 + (value < 0 ? -0.5 : 0.5));
}
constexpr double redLight = 0.2126, blueLight = 0.0722, greenLight = 1 - redLight - blueLight;
constexpr double lightRange = 219.0 / 255, colorRange = 224.0 / 255;
constexpr std::int32_t yRed = fixed(redLight * lightRange), yGreen = fixed(greenLight * lightRange),
                       yBlue = fixed(blueLight * lightRange);
// The three factors of u cancel out for greys: -3298 - 11094 + 14392 = 0. Those of v leave -1,
// which is lost in rounding, so greys are stored as 128 in both.
constexpr std::int32_t uRed = fixed(-redLight / (2 * (1 - blueLight)) * colorRange),
                       uGreen = fixed(-greenLight / (2 * (1 - blueLight)) * colorRange), uBlue = fixed(colorRange / 2);
constexpr std::int32_t vRed = fixed(colorRange / 2), vGreen = fixed(-greenLight / (2 * (1 - redLight)) * colorRange),
                       vBlue = fixed(-blueLight / (2 * (1 - redLight)) * colorRange);

[[gnu::target_clones("avx2", "default")]] void writeLight(const Pixel* row, int width, std::uint8_t* y) {
    for (int x = 0; x < width; ++x) {
        const auto red = std::int32_t(row[x] >> 16 & 255), green = std::int32_t(row[x] >> 8 & 255),
                   blue = std::int32_t(row[x] & 255);
        // 16 << 15 is the black level and 1 << 14 rounds. White gives 255 × (5983 + 20127 + 2032)
        // >> 15 with both added, which is 235.
        y[x] = std::uint8_t((yRed * red + yGreen * green + yBlue * blue + (16 << 15) + (1 << 14)) >> 15);
    }
}

[[gnu::target_clones("avx2", "default")]] void writeColors(const Pixel* upper, const Pixel* lower, int count,
                                                           std::uint8_t* u, std::uint8_t* v) {
    for (int x = 0; x < count; ++x) {
        const Pixel a = upper[2 * x], b = upper[2 * x + 1], c = lower[2 * x], d = lower[2 * x + 1];
        // Sums of four: two channels at once, with room for the carry.
        const Pixel redBlue = (a & 0xff00ff) + (b & 0xff00ff) + (c & 0xff00ff) + (d & 0xff00ff);
        const Pixel greens = (a >> 8 & 255) + (b >> 8 & 255) + (c >> 8 & 255) + (d >> 8 & 255);
        // Each sum is at most 4 × 255 = 1020, so blue cannot run into red, which starts at bit 16.
        const auto red = std::int32_t(redBlue >> 16), blue = std::int32_t(redBlue & 0xffff),
                   green = std::int32_t(greens);
        // The shift is 17 instead of 15, since the sums of four pixels are still to be divided by
        // 4. 128 << 17 is neutral colour and 1 << 16 rounds: pure blue gives u = 240.
        constexpr std::int32_t middle = (128 << 17) + (1 << 16);
        u[x] = std::uint8_t((uRed * red + uGreen * green + uBlue * blue + middle) >> 17);
        v[x] = std::uint8_t((vRed * red + vGreen * green + vBlue * blue + middle) >> 17);
    }
}

} // namespace

void VideoPixels::read(const AVFrame& frame, QImage& image) {
    if (Interlacing::isStoredIn(frame)) {
        // The flag is cleared so that the filled frame no longer passes for interlaced when `read`
        // starts again with it. If there is no filled frame, the original is read as it stands.
        if (const ffmpeg::Frame filled = Interlacing::withoutCombs(frame)) {
            filled->interlaced_frame = 0;
            return read(*filled, image);
        }
    }
    // Comes before the plain formats, as their loops know nothing of transfer curves and
    // primaries.
    if (HighRange::isStoredBy(codingOf(frame))) return readHighRange(frame, image);
    // Sizes must match exactly. A height of 1081 that `VideoFrame::pixels` rounds up to 541 is not
    // half, as twice that is 1082, and goes to `scale`.
    if (isPlain(frame) && image.size() == QSize(frame.width, frame.height)) {
        readPlanes(frame, image);
    } else if (isPlain(frame) && 2 * image.size() == QSize(frame.width, frame.height)) {
        readHalf(frame, image);
    } else {
        scale(frame, image, AV_PIX_FMT_BGRA);
    }
}

void VideoPixels::write(const QImage& image, AVFrame& frame) {
    writePart(image, frame, {});
}

bool VideoPixels::canReadParts(const AVFrame& frame, QSize size) {
    // The conditions under which `read` itself ends in `readPlanes`, so that parts look the same
    // as the whole.
    return isPlain(frame) && size == QSize(frame.width, frame.height) && !Interlacing::isStoredIn(frame) &&
           !HighRange::isStoredBy(codingOf(frame));
}

bool VideoPixels::areAsWritten(const AVFrame& frame, QSize size) {
    const Matrix matrix = matrixOf(frame);
    // NV12 is left out because `copyPart` and `writePart` expect three planes. The weights can be
    // compared exactly, as both sides come from the same literals.
    return canReadParts(frame, size) && frame.format == AV_PIX_FMT_YUV420P && !isFullRange(frame) &&
           matrix.red == redLight && matrix.blue == blueLight;
}

void VideoPixels::readPart(const AVFrame& frame, QPoint corner, QImage& part) {
    readPlanes(frame, part, corner);
}

void VideoPixels::writePart(const QImage& part, AVFrame& frame, QPoint corner) {
    const auto row = [&](int y) { return reinterpret_cast<const Pixel*>(part.constScanLine(y)); };
    const auto place = [&](int plane, int x, int y) {
        return frame.data[plane] + std::ptrdiff_t(y) * frame.linesize[plane] + x;
    };
    const int left = corner.x(), top = corner.y();
    // Two rows at a time, because they share one row of colours; that is why the height has to be
    // even. With the corner at (64, 32), the first colours go to (32, 16) of planes 1 and 2.
    for (int y = 0; y < part.height(); y += 2) {
        for (const int line : {y, y + 1})
            writeLight(row(line), part.width(), place(0, left, top + line));
        writeColors(row(y), row(y + 1), part.width() / 2, place(1, left / 2, (top + y) / 2),
                    place(2, left / 2, (top + y) / 2));
    }
}

void VideoPixels::copyPart(const AVFrame& from, AVFrame& to, const QRect& part) {
    for (const int plane : {0, 1, 2}) {
        // A part of 128 × 64 at (64, 32) is copied as 64 × 32 at (32, 16) in the colour planes.
        // Each frame keeps its own line size.
        const int scale = plane == 0 ? 1 : 2;
        const auto corner = [&](const AVFrame& frame) {
            return frame.data[plane] + std::ptrdiff_t(part.top() / scale) * frame.linesize[plane] + part.left() / scale;
        };
        av_image_copy_plane(corner(to), to.linesize[plane], corner(from), from.linesize[plane], part.width() / scale,
                            part.height() / scale);
    }
}
