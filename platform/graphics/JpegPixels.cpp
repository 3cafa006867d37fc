/*
 * Decodes JPEGs through libjpeg: those with four channels through their colour profile, broken
 * ones as far as their rows go, others at a reduced size. Each reader opens a `Decoder`, takes the
 * profile, sets colours and scale, starts the decompression and reads row after row. The order
 * matters, since the output settings count only if they are made before the start. Calls that may
 * fail run inside `step`, which turns the library's jump into false.
 */
#include "platform/graphics/JpegPixels.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageSources.h"
#include "platform/graphics/InkColors.h"

// The library's headers need these two.
#include <jerror.h>
#include <jpeglib.h>

#include <algorithm>
#include <csetjmp>
#include <cstddef>
#include <cstdio>
#include <cstdlib>
#include <vector>

namespace {

// The library gives up by a jump, over which no object with a destructor may be left behind: each step of ours is a
// function that has none.
class Decoder {
public:
    explicit Decoder(const QByteArray& file) {
        info.err = jpeg_std_error(&errors);
        // The library's own handler would end the program. This one jumps back into the `step`
        // that is running.
        errors.error_exit = [](j_common_ptr info) { std::longjmp(of(info).exit, 1); };
        errors.emit_message = [](j_common_ptr info, int level) {
            // Warnings have a level below zero. This one means that the data ran out and the
            // library went on with an end marker of its own making.
            if (level < 0 && info->err->msg_code == JWRN_JPEG_EOF) of(info).isAtEnd = true;
        };
        // Set before the decompressor is created, since an error in there already looks for the
        // decoder through it. The library keeps this pointer and `err` when it clears the rest.
        info.client_data = this;
        isOpen = step([&] {
            jpeg_create_decompress(&info);
            jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(file.constData()),
                         static_cast<unsigned long>(file.size()));
            // ICC profiles lie in APP2 markers. Unless they are asked for before the header is
            // read, they are dropped and `profile` finds nothing.
            jpeg_save_markers(&info, JPEG_APP0 + 2, 0xFFFF);
            jpeg_read_header(&info, TRUE);
        });
    }
    ~Decoder() { jpeg_destroy_decompress(&info); }
    Decoder(const Decoder&) = delete;
    Decoder& operator=(const Decoder&) = delete;

    template <class Step>
    bool step(Step next) {
        // A jump lands here with a value other than zero. The place is set anew for each step,
        // because it is good only while this call is running.
        if (setjmp(exit)) return false;
        next();
        return true;
    }

    QByteArray profile() {
        JOCTET* bytes = nullptr;
        unsigned length = 0;
        // Without a profile `bytes` stays null and `length` 0, which makes an empty copy.
        // Otherwise the block comes from `malloc` and is ours to free.
        step([&] { jpeg_read_icc_profile(&info, &bytes, &length); });
        const QByteArray copy(reinterpret_cast<const char*>(bytes), qsizetype(length));
        std::free(bytes);
        return copy;
    }

    jpeg_decompress_struct info{};
    bool isOpen = false;
    // The file has nothing more to give.
    bool isAtEnd = false;

private:
    static Decoder& of(j_common_ptr info) { return *static_cast<Decoder*>(info->client_data); }

    jpeg_error_mgr errors{};
    std::jmp_buf exit{};
};

} // namespace

QImage readInkJpeg(const QByteArray& file, int atLeast) {
    Decoder decoder(file);
    jpeg_decompress_struct& info = decoder.info;
    if (!decoder.isOpen || info.num_components != 4) return {};
    const InkColors colors(decoder.profile(), info.saw_Adobe_marker ? InkColors::Count::light : InkColors::Count::ink);
    if (!colors.isValid()) return {};
    info.out_color_space = JCS_CMYK;
    const int longer = int(std::max(info.image_width, info.image_height));
    info.scale_num = 1;
    // Takes the strongest reduction that is still large enough. With a longer side of 4000 and
    // `atLeast` 900, an eighth gives 500, too small, and a quarter gives 1000, so 4 stays. At 1
    // the loop ends, even if the file is smaller than asked.
    for (info.scale_denom = 8; info.scale_denom > 1 && longer / int(info.scale_denom) < atLeast;)
        info.scale_denom /= 2;
    if (!decoder.step([&] { jpeg_start_decompress(&info); }) || !isBearable(info.output_width, info.output_height))
        return {};

    QImage image(int(info.output_width), int(info.output_height), QImage::Format_RGB32);
    // The transform writes only three of a pixel's four bytes; this sets the fourth to 255.
    image.fill(Qt::white);
    std::vector<JSAMPLE> inks(std::size_t(info.output_width) * 4);
    JSAMPROW row = inks.data();
    while (info.output_scanline < info.output_height) {
        const int y = int(info.output_scanline);
        if (!decoder.step([&] { jpeg_read_scanlines(&info, &row, 1); })) return {};
        colors.convert(inks.data(), image.scanLine(y), image.width());
    }
    return image;
}

QImage readCutJpeg(const QByteArray& file) {
    // Less of a photo says nothing.
    constexpr double leastPart = 0.1;
    Decoder decoder(file);
    jpeg_decompress_struct& info = decoder.info;
    if (!decoder.isOpen || info.num_components == 4 || !isBearable(info.image_width, info.image_height)) return {};
    const QByteArray profile = decoder.profile();
    info.out_color_space = JCS_EXT_BGRX;
    if (!decoder.step([&] { jpeg_start_decompress(&info); })) return {};

    // Progressive files begin with all of the photo, out of focus.
    if (info.progressive_mode && info.input_scan_number < 2) return {};

    QImage image(int(info.output_width), int(info.output_height), QImage::Format_RGB32);
    int there = 0;
    // Rows after the end of a baseline file are made up, so reading stops there. A progressive
    // file was taken in whole at the start, and all its rows count.
    while (info.output_scanline < info.output_height && (!decoder.isAtEnd || info.progressive_mode)) {
        const int y = int(info.output_scanline);
        JSAMPROW row = image.scanLine(y);
        if (!decoder.step([&] { jpeg_read_scanlines(&info, &row, 1); })) break;
        // Asked again, since the data may run out within this very row, which then isn't counted.
        if (!decoder.isAtEnd || info.progressive_mode) there = y + 1;
    }
    if (there < leastPart * image.height()) return {};
    image = toSRGB(std::move(image), profile).convertToFormat(QImage::Format_ARGB32_Premultiplied);
    // The image was never filled, so rows that weren't read hold chance bytes until now.
    for (int y = there; y < image.height(); ++y)
        std::fill_n(reinterpret_cast<QRgb*>(image.scanLine(y)), image.width(), 0);
    return image;
}

QImage readSmallJpeg(const QByteArray& file, int atLeast) {
    Decoder decoder(file);
    jpeg_decompress_struct& info = decoder.info;
    if (!decoder.isOpen || info.num_components == 4) return {};
    const QByteArray profile = decoder.profile();
    info.out_color_space = JCS_EXT_BGRX;
    // The library makes each block of 8 pixels as small as is asked for.
    const auto longer = std::int64_t(std::max(info.image_width, info.image_height));
    // Eighths, rounded up so that the result isn't too small: for a longer side of 1000 and
    // `atLeast` 300, (2400 + 999) / 1000 gives 3, and 3/8 make 375 pixels. The upper limit of 8
    // keeps the photo from being enlarged.
    info.scale_num = unsigned(std::clamp<std::int64_t>((8 * std::int64_t(atLeast) + longer - 1) / longer, 1, 8));
    info.scale_denom = 8;
    if (!decoder.step([&] { jpeg_start_decompress(&info); }) || !isBearable(info.output_width, info.output_height))
        return {};
    QImage image(int(info.output_width), int(info.output_height), QImage::Format_RGB32);
    while (info.output_scanline < info.output_height) {
        JSAMPROW row = image.scanLine(int(info.output_scanline));
        if (!decoder.step([&] { jpeg_read_scanlines(&info, &row, 1); })) return {};
    }
    return toSRGB(std::move(image), profile);
}
