/*
 * Makes image files in memory for decoder tests, with a chosen orientation, colour profile, depth
 * or set of frames. Libraries write the formats they know, while the Exif details and the whole
 * GIF are put together byte by byte. exif supplies the same block to the JPEG, PNG and WebP
 * writers, and inkProfile the same kind of profile to both CMYK writers. Orientation is only noted
 * in the file and the pixels stay unturned, so a reader has to do the turning.
 */
#include "tests/decoders/ImageFiles.h"

#include <QBuffer>
#include <QTemporaryFile>
#include <QtEndian>

#include <jpeglib.h>
#include <lcms2.h>
#include <libheif/heif.h>
#include <tiffio.h>
#include <webp/encode.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

QByteArray writtenByQt(const QImage& image, const char* format) {
    QByteArray bytes;
    QBuffer buffer(&bytes);
    EXPECT_TRUE(image.save(&buffer, format, 100));
    return bytes;
}

QByteArray tiffFile(const QImage& image, int orientation) {
    QTemporaryFile file;
    EXPECT_TRUE(file.open());
    TIFF* tiff = TIFFOpen(file.fileName().toUtf8().constData(), "w");
    const QImage pixels = image.convertToFormat(QImage::Format_RGB888);
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, image.width());
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, image.height());
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, 3);
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB);
    TIFFSetField(tiff, TIFFTAG_COMPRESSION, COMPRESSION_LZW);
    TIFFSetField(tiff, TIFFTAG_ORIENTATION, orientation);
    for (int y = 0; y < image.height(); ++y)
        TIFFWriteScanline(tiff, const_cast<uchar*>(pixels.constScanLine(y)), y);
    // libtiff wrote through a handle of its own, so file still stands at the start and readAll
    // gets the whole of it. Closing first matters, as it writes out what is pending.
    TIFFClose(tiff);
    return file.readAll();
}

// Much cyan and yellow is that colour, no ink is white.
static QByteArray inkProfile(const QColor& color) {
    const cmsHPROFILE screen = cmsCreate_sRGBProfile(), eye = cmsCreateLab4Profile(nullptr);
    const cmsHTRANSFORM look = cmsCreateTransform(screen, TYPE_RGB_8, eye, TYPE_Lab_DBL, INTENT_PERCEPTUAL, 0);
    const std::uint8_t rgb[]{std::uint8_t(color.red()), std::uint8_t(color.green()), std::uint8_t(color.blue())};
    cmsCIELab seen;
    cmsDoTransform(look, rgb, &seen, 1);

    const cmsHPROFILE inks = cmsCreateProfilePlaceholder(nullptr);
    // The table below holds Lab values in the version 2 encoding, so this number and
    // cmsFloat2LabEncodedV2 belong together.
    cmsSetProfileVersion(inks, 2.1);
    cmsSetDeviceClass(inks, cmsSigOutputClass);
    cmsSetColorSpace(inks, cmsSigCmykData);
    cmsSetPCS(inks, cmsSigLabData);
    cmsPipeline* const table = cmsPipelineAlloc(nullptr, 4, 3);
    // Two points for each of four inks, none and full, make 16 corners. One gets the colour, one
    // white and the other 14 black; mixtures between them are interpolated.
    cmsStage* const grid = cmsStageAllocCLut16bit(nullptr, 2, 4, 3, nullptr);
    const auto sample = [](const cmsUInt16Number in[], cmsUInt16Number out[], void* color) -> cmsInt32Number {
        const cmsCIELab white{100, 0, 0}, black{0, 0, 0};
        const bool isMixed = in[0] && !in[1] && in[2] && !in[3], isPaper = !in[0] && !in[1] && !in[2] && !in[3];
        cmsFloat2LabEncodedV2(out, isMixed ? static_cast<cmsCIELab*>(color) : isPaper ? &white : &black);
        return TRUE;
    };
    cmsStageSampleCLut16bit(grid, sample, &seen, 0);
    // The pipeline owns the grid from here on and frees it with itself.
    cmsPipelineInsertStage(table, cmsAT_BEGIN, grid);
    cmsWriteTag(inks, cmsSigAToB0Tag, table);
    cmsUInt32Number length = 0;
    cmsSaveProfileToMem(inks, nullptr, &length);
    QByteArray bytes(length, 0);
    cmsSaveProfileToMem(inks, bytes.data(), &length);
    cmsPipelineFree(table);
    cmsDeleteTransform(look);
    for (const cmsHPROFILE each : {screen, eye, inks})
        cmsCloseProfile(each);
    return bytes;
}

constexpr int inkSide = 16;

QByteArray inkJpeg(const QColor& color) {
    const QByteArray profile = inkProfile(color);
    jpeg_compress_struct info{};
    jpeg_error_mgr errors{};
    info.err = jpeg_std_error(&errors);
    jpeg_create_compress(&info);
    unsigned char* file = nullptr;
    unsigned long length = 0;
    jpeg_mem_dest(&info, &file, &length);
    info.image_width = info.image_height = inkSide;
    info.input_components = 4;
    // jpeg_set_defaults chooses the file's colours from this, so it must come first.
    info.in_color_space = JCS_CMYK;
    jpeg_set_defaults(&info);
    jpeg_set_quality(&info, 100, TRUE);
    jpeg_start_compress(&info, TRUE);
    // Markers belong between the start and the first line of pixels.
    jpeg_write_icc_profile(&info, reinterpret_cast<const JOCTET*>(profile.constData()), unsigned(profile.size()));
    // Counted as light.
    std::vector<JSAMPLE> pixels;
    // Here 0 is full ink, so this is cyan and yellow; inkTiff writes the same mixture as 255, 0,
    // 255, 0. One row serves for all lines.
    for (int x = 0; x < inkSide; ++x)
        pixels.insert(pixels.end(), {0, 255, 0, 255});
    JSAMPROW row = pixels.data();
    while (info.next_scanline < info.image_height)
        jpeg_write_scanlines(&info, &row, 1);
    jpeg_finish_compress(&info);
    jpeg_destroy_compress(&info);
    const QByteArray bytes(reinterpret_cast<const char*>(file), qsizetype(length));
    // The library allocated this with malloc and leaves it to the caller, even after
    // jpeg_destroy_compress.
    std::free(file);
    return bytes;
}

QByteArray inkTiff(const QColor& color) {
    const QByteArray profile = inkProfile(color);
    QTemporaryFile file;
    EXPECT_TRUE(file.open());
    TIFF* tiff = TIFFOpen(file.fileName().toUtf8().constData(), "w");
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, inkSide);
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, inkSide);
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, 4);
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_SEPARATED);
    TIFFSetField(tiff, TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG);
    TIFFSetField(tiff, TIFFTAG_ICCPROFILE, std::uint32_t(profile.size()), profile.constData());
    std::vector<std::uint8_t> pixels;
    for (int x = 0; x < inkSide; ++x)
        pixels.insert(pixels.end(), {255, 0, 255, 0});
    for (int y = 0; y < inkSide; ++y)
        TIFFWriteScanline(tiff, pixels.data(), std::uint32_t(y));
    TIFFClose(tiff);
    return file.readAll();
}

static QByteArray exif(int orientation) {
    // The length is given because the bytes contain zeros, at which a plain string would end. 8
    // bytes of header, 2 for the count, 12 for the one entry and 4 to close make 26; the
    // orientation sits 8 into the entry, at 18.
    QByteArray details("II*\0\x08\0\0\0"
                       "\1\0"
                       "\x12\1\3\0\1\0\0\0\0\0\0\0"
                       "\0\0\0\0",
                       26);
    details[18] = char(orientation);
    return details;
}

QByteArray withExifOrientation(QByteArray jpeg, int orientation) {
    // Goes in right after the two bytes that open a JPEG. The length 0x22 is 34: 2 for itself, 6
    // for the name and 26 of details.
    return jpeg.insert(2, QByteArray("\xFF\xE1\0\x22"
                                     "Exif\0\0",
                                     10) +
                              exif(orientation));
}

QByteArray pngWithExifOrientation(QByteArray png, int orientation) {
    // The checksum covers the name and the details, but not the length before them, which counts
    // the 26 bytes of details alone.
    const QByteArray chunk = "eXIf" + exif(orientation);
    quint32 sum = ~0u;
    for (const char byte : chunk) {
        sum ^= uchar(byte);
        for (int bit = 0; bit < 8; ++bit)
            sum = sum >> 1 ^ (sum & 1 ? 0xEDB88320 : 0);
    }
    const quint32 check = qToBigEndian(~sum);
    // 8 bytes of signature and 25 of the IHDR chunk: 4 length, 4 name, 13 data, 4 checksum.
    constexpr int afterHeader = 33;
    return png.insert(afterHeader, QByteArray("\0\0\0\x1A", 4) + chunk +
                                       QByteArray(reinterpret_cast<const char*>(&check), sizeof check));
}

QByteArray heicFile(const QImage& image, int transfer) {
    heif_context* context = heif_context_alloc();
    heif_encoder* encoder = nullptr;
    EXPECT_EQ(heif_context_get_encoder_for_format(context, heif_compression_HEVC, &encoder).code, heif_error_Ok);
    heif_encoder_set_lossy_quality(encoder, 100);
    // A transfer of 0 stands for plain 8 bit; any other value gives 10 bit and is written into the
    // colour profile.
    const bool isDeep = transfer != 0, isClear = image.hasAlphaChannel();
    const int channels = isClear ? 4 : 3;
    heif_image* pixels = nullptr;
    heif_image_create(image.width(), image.height(), heif_colorspace_RGB,
                      isDeep ? (isClear ? heif_chroma_interleaved_RRGGBBAA_LE : heif_chroma_interleaved_RRGGBB_LE)
                             : (isClear ? heif_chroma_interleaved_RGBA : heif_chroma_interleaved_RGB),
                      &pixels);
    heif_image_add_plane(pixels, heif_channel_interleaved, image.width(), image.height(), isDeep ? 10 : 8 * channels);
    int bytesPerRow = 0;
    uchar* plane = heif_image_get_plane(pixels, heif_channel_interleaved, &bytesPerRow);
    const QImage source = image.convertToFormat(isClear ? QImage::Format_RGBA8888 : QImage::Format_RGB888);
    for (int y = 0; y < image.height(); ++y) {
        const uchar* row = source.constScanLine(y);
        uchar* target = plane + y * bytesPerRow;
        if (isDeep) {
            // Spreads 8 bits over 10 so that both ends are met: 0 stays 0, 128 becomes 512 + 2 =
            // 514 and 255 becomes 1020 + 3 = 1023.
            std::transform(row, row + channels * image.width(), reinterpret_cast<quint16*>(target),
                           [](uchar value) { return quint16(value << 2 | value >> 6); });
        } else {
            std::copy_n(row, channels * image.width(), target);
        }
    }
    if (isDeep) {
        heif_color_profile_nclx* coding = heif_nclx_color_profile_alloc();
        heif_nclx_color_profile_set_color_primaries(coding, heif_color_primaries_ITU_R_BT_2020_2_and_2100_0);
        heif_nclx_color_profile_set_transfer_characteristics(coding, std::uint16_t(transfer));
        heif_nclx_color_profile_set_matrix_coefficients(
            coding, heif_matrix_coefficients_ITU_R_BT_2020_2_non_constant_luminance);
        coding->full_range_flag = 1;
        heif_image_set_nclx_color_profile(pixels, coding);
        heif_nclx_color_profile_free(coding);
    }
    heif_encoding_options* options = heif_encoding_options_alloc();
    // The workaround leaves the nclx profile out, and a deep picture needs it to carry its
    // transfer.
    options->macOS_compatibility_workaround_no_nclx_profile = !isDeep;
    heif_context_encode_image(context, pixels, encoder, options, nullptr);
    heif_encoding_options_free(options);

    QByteArray bytes;
    heif_writer writer{1, [](heif_context*, const void* data, std::size_t size, void* target) {
                           static_cast<QByteArray*>(target)->append(static_cast<const char*>(data), qsizetype(size));
                           return heif_error{heif_error_Ok, heif_suberror_Unspecified, ""};
                       }};
    heif_context_write(context, &writer, &bytes);
    heif_image_release(pixels);
    heif_encoder_release(encoder);
    heif_context_free(context);
    return bytes;
}

QByteArray webpFile(const QImage& image, int orientation) {
    const QImage pixels = image.convertToFormat(QImage::Format_RGBA8888);
    std::uint8_t* file = nullptr;
    const std::size_t size =
        WebPEncodeLosslessRGBA(pixels.constBits(), image.width(), image.height(), int(pixels.bytesPerLine()), &file);
    QByteArray bytes(reinterpret_cast<const char*>(file), qsizetype(size));
    WebPFree(file);
    if (orientation == 1) return bytes;
    // The longer form of the header says that details follow.
    constexpr int start = 12;
    // Goes in after the 12 bytes of RIFF, size and WEBP. The sides are stored less one, and only
    // their lowest byte is filled in, so neither may exceed 256.
    bytes.insert(start, QByteArray("VP8X\x0A\0\0\0\x08\0\0\0", 12) + char(image.width() - 1) + QByteArray(2, '\0') +
                            char(image.height() - 1) + QByteArray(2, '\0'));
    bytes += QByteArray("EXIF\x1A\0\0\0", 8) + exif(orientation);
    // The size in the header leaves out the first 8 bytes and must count both pieces added above,
    // so it is worked out last.
    const quint32 length = qToLittleEndian(quint32(bytes.size() - 8));
    return bytes.replace(4, sizeof length, reinterpret_cast<const char*>(&length), sizeof length);
}

QByteArray gifFile(int width, int height, const std::vector<GifFrame>& frames) {
    const auto words = [](std::initializer_list<int> values) {
        QByteArray bytes;
        for (const int value : values)
            bytes.append(char(value & 255)).append(char(value >> 8));
        return bytes;
    };
    QByteArray file = "GIF89a" + words({width, height}) + QByteArray("\x81\0\0", 3);
    file += QByteArray("\0\0\0\xFF\0\0\0\xFF\0\0\0\xFF", 12);
    for (const GifFrame& frame : frames) {
        // Disposal sits above the two lowest bits, and the 1 makes a colour transparent: colour 0,
        // by the first of the zeros that follow. A disposal of 2 gives 9.
        file += QByteArray("\x21\xF9\x04").append(char(frame.disposal << 2 | 1)) + words({frame.hundredths}) +
                QByteArray(2, '\0');
        file += '\x2C' + words({frame.x, frame.y, frame.width, frame.height}) + '\0' + '\2';
        // Three bits a code; clearing before each colour keeps them that way.
        QByteArray packed;
        unsigned bits = 0, count = 0;
        // Codes fill each byte from the low end. 4 clears, 5 ends and 0 to 3 are colours: 4, 1, 4
        // add up to 4 + 8 + 256 = 268, which writes 12 and leaves 1.
        const auto write = [&](unsigned code) {
            bits |= code << count;
            for (count += 3; count >= 8; count -= 8, bits >>= 8)
                packed.append(char(bits & 255));
        };
        for (const unsigned color : frame.pixels)
            write(4), write(color);
        write(5);
        // n pixels take 6n + 3 bits, never a multiple of 8, so there is always a rest to write.
        packed.append(char(bits));
        // One block with its size in one byte, so at most 255 bytes: a frame may have up to 339
        // pixels.
        file += char(packed.size()) + packed + '\0';
    }
    return file + '\x3B';
}
