/*
 * Fills FFmpeg frames by hand and checks what VideoPixels makes of them. frameOf() allocates the
 * frame, the tests write planes or change properties, and the result is compared with known
 * colours or with another reading of the same frame. Covered are the tones of high range films,
 * interlaced pictures, reading a part, and the question whether planes can be handed on unchanged.
 */
#include "platform/media/FFmpeg.h"
#include "platform/media/VideoPixels.h"

#include <QColor>
#include <QImage>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <cstring>

namespace {

ffmpeg::Frame frameOf(AVPixelFormat format, QSize size) {
    ffmpeg::Frame frame(av_frame_alloc());
    // Format and size must be set before the buffer is asked for, as FFmpeg derives the planes
    // from them. With alignment 0 it chooses the alignment itself, so a row may be longer than the
    // picture is wide.
    frame->format = format;
    frame->width = size.width();
    frame->height = size.height();
    av_frame_get_buffer(frame.get(), 0);
    return frame;
}

// One colour of ten bits each, at video range.
QColor shown(AVColorTransferCharacteristic transfer, int y, int u, int v) {
    const ffmpeg::Frame frame = frameOf(AV_PIX_FMT_YUV420P10, {16, 16});
    frame->color_trc = transfer;
    frame->color_primaries = AVCOL_PRI_BT2020;
    frame->colorspace = AVCOL_SPC_BT2020_NCL;
    for (int plane = 0; plane < 3; ++plane) {
        auto* const values = reinterpret_cast<std::uint16_t*>(frame->data[plane]);
        // linesize counts bytes and each value takes two, hence the half. The colour planes have 8
        // rows for the 16 of the brightness. Whole rows are filled, padding included.
        std::fill_n(values, frame->linesize[plane] / 2 * (plane ? 8 : 16),
                    std::uint16_t(plane == 0   ? y
                                  : plane == 1 ? u
                                               : v));
    }
    QImage image(16, 16, QImage::Format_RGB32);
    VideoPixels::read(*frame, image);
    // All pixels have the same colour, so one in the middle is enough.
    return image.pixelColor(8, 8);
}

} // namespace

TEST(Pixels, FilmsOfAHighRangeKeepTheirTones) {
    const struct {
        const char* what;
        AVColorTransferCharacteristic transfer;
        int y, u, v;
        QColor expected;
    } cases[] = {
        {"black", AVCOL_TRC_SMPTE2084, 64, 512, 512, {0, 0, 0}},
        {"paper", AVCOL_TRC_SMPTE2084, 573, 512, 512, {240, 240, 240}},
        {"a lamp", AVCOL_TRC_SMPTE2084, 723, 512, 512, {255, 255, 255}},
        {"skin, 40 candelas", AVCOL_TRC_SMPTE2084, 431, 512, 512, {123, 123, 123}},
        {"paper, hybrid", AVCOL_TRC_ARIB_STD_B67, 721, 512, 512, {240, 240, 240}},
        {"black, hybrid", AVCOL_TRC_ARIB_STD_B67, 64, 512, 512, {0, 0, 0}},
        {"red", AVCOL_TRC_SMPTE2084, 64 + 134, 512 - 71, 512 + 260, {246, 0, 0}},
    };
    for (const auto& [what, transfer, y, u, v, expected] : cases) {
        const QColor color = shown(transfer, y, u, v);
        // Each channel may be off by 3, which leaves room for rounding.
        EXPECT_LE(std::abs(color.red() - expected.red()), 3) << what << color.name().toStdString();
        EXPECT_LE(std::abs(color.green() - expected.green()), 3) << what << color.name().toStdString();
        EXPECT_LE(std::abs(color.blue() - expected.blue()), 3) << what << color.name().toStdString();
    }
}

// A bar moves to the right between the two moments; beside it stand fine lines, which must stay.
TEST(Pixels, WhatMovesInInterlacedFilmsHasNoCombs) {
    const QSize size(64, 32);
    const ffmpeg::Frame frame = frameOf(AV_PIX_FMT_YUV420P, size);
    // The even rows form the first field and the odd rows the second, so the two are different
    // moments of one frame.
    frame->interlaced_frame = frame->top_field_first = 1;
    for (int plane = 1; plane < 3; ++plane)
        std::memset(frame->data[plane], 128, std::size_t(frame->linesize[plane] * size.height() / 2));
    // Each line is two rows thick, one row in each field. If all odd rows were made anew from
    // their neighbours, row 1 would lie between a bright and a dark one and turn grey.
    const auto isLine = [](int x, int y) { return x >= 48 && y % 8 < 2; };
    for (int y = 0; y < size.height(); ++y) {
        // The bar starts at 8 in the first moment and at 16 in the second. Unchanged, its edges
        // would be ragged from row to row.
        const int bar = y % 2 == 0 ? 8 : 16;
        for (int x = 0; x < size.width(); ++x)
            frame->data[0][y * frame->linesize[0] + x] = (x >= bar && x < bar + 12) || isLine(x, y) ? 235 : 16;
    }
    QImage image(size, QImage::Format_RGB32);
    VideoPixels::read(*frame, image);
    for (int y = 2; y < size.height() - 2; ++y) {
        for (int x = 0; x < size.width(); ++x) {
            // The bar is expected where the first field has it, from 8 to 19, in the odd rows too.
            // The values 16 and 235 are black and white at video range and so become 0 and 255.
            const bool isBright = (x >= 8 && x < 20) || isLine(x, y);
            EXPECT_NEAR(qGreen(image.pixel(x, y)), isBright ? 255 : 0, 2) << x << ", " << y;
        }
    }
}

TEST(Pixels, PartsAreThoseOfTheWhole) {
    const QSize size(46, 34);
    for (const AVPixelFormat format : {AV_PIX_FMT_YUV420P, AV_PIX_FMT_NV12}) {
        const ffmpeg::Frame frame = frameOf(format, size);
        frame->colorspace = AVCOL_SPC_BT709;
        // NV12 keeps both colours in one plane, so its third pointer is null and ends the loop.
        for (int plane = 0; plane < 3 && frame->data[plane]; ++plane) {
            for (int i = 0; i < frame->linesize[plane] * size.height() / (plane ? 2 : 1); ++i)
                frame->data[plane][i] = std::uint8_t(90 + (i * 7 + i / frame->linesize[plane] * 5) % 60);
        }
        QImage whole(size, QImage::Format_RGB32), part(21, 11, QImage::Format_RGB32);
        VideoPixels::read(*frame, whole);
        ASSERT_TRUE(VideoPixels::canReadParts(*frame, size));
        // The part starts at an even place but has odd sides, so its last column and row use only
        // half of a colour sample. It must equal the cut from the whole exactly, with no
        // tolerance.
        VideoPixels::readPart(*frame, {12, 6}, part);
        EXPECT_EQ(part, whole.copy(12, 6, 21, 11));
    }
}

TEST(Pixels, OnlyPlanesThatWouldBeWrittenTheSameAreHandedOn) {
    const QSize size(64, 800);
    const struct {
        const char* what;
        AVPixelFormat format;
        // Lambdas without captures turn into plain function pointers, so the table needs nothing
        // more.
        void (*change)(AVFrame&);
        bool areAsWritten;
    } cases[] = {
        {"ours", AV_PIX_FMT_YUV420P, [](AVFrame& frame) { frame.colorspace = AVCOL_SPC_BT709; }, true},
        {"large, without a word", AV_PIX_FMT_YUV420P, [](AVFrame&) {}, true},
        {"another matrix", AV_PIX_FMT_YUV420P, [](AVFrame& frame) { frame.colorspace = AVCOL_SPC_BT470BG; }, false},
        {"full range", AV_PIX_FMT_YUV420P, [](AVFrame& frame) { frame.color_range = AVCOL_RANGE_JPEG; }, false},
        {"interlaced", AV_PIX_FMT_YUV420P, [](AVFrame& frame) { frame.interlaced_frame = 1; }, false},
        {"other planes", AV_PIX_FMT_NV12, [](AVFrame&) {}, false},
        {"finer colours", AV_PIX_FMT_YUV444P, [](AVFrame&) {}, false},
        {"high range", AV_PIX_FMT_YUV420P, [](AVFrame& frame) { frame.color_trc = AVCOL_TRC_SMPTE2084; }, false},
        {"another size", AV_PIX_FMT_YUV420P, [](AVFrame& frame) { frame.width = 62; }, false},
    };
    for (const auto& [what, format, change, areAsWritten] : cases) {
        const ffmpeg::Frame frame = frameOf(format, size);
        // The change comes after the buffer is allocated, so even the other width alters only what
        // the frame says of itself. The pixels are never filled in; the answer has to come from
        // the properties.
        change(*frame);
        EXPECT_EQ(VideoPixels::areAsWritten(*frame, size), areAsWritten) << what;
    }
}
