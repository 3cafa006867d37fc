/*
 * Reads and writes TIFF pictures in memory through libtiff. Opening checks the first directory,
 * then keeps the bytes, the number of directories and the orientation, but no open handle. A later
 * request for a size or for pixels opens the bytes anew, so calls share no reading position.
 * Pixels are first tried as ink rows with a profile, then through the library's own RGBA
 * conversion. Writing produces one LZW directory in a byte array that grows as the library writes.
 */
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/ImageSources.h"
#include "platform/graphics/InkColors.h"

#include <tiffio.h>

#include <cstring>
#include <memory>
#include <vector>

namespace {

// The bytes as the file that the library wants to read or write.
struct Memory {
    QByteArray data;
    toff_t position = 0;

    // Gives what is left when less than `wanted` remains: at position 90 of 100, a wish for 20
    // yields 10. At or behind the end it yields 0.
    static tmsize_t read(thandle_t self, void* target, tmsize_t wanted) {
        auto& memory = *static_cast<Memory*>(self);
        const auto size = toff_t(memory.data.size());
        if (memory.position >= size || wanted <= 0) return 0;
        const auto count = std::min<toff_t>(toff_t(wanted), size - memory.position);
        std::memcpy(target, memory.data.constData() + memory.position, count);
        memory.position += count;
        return tmsize_t(count);
    }
    // A place behind the end is allowed: reading there gives 0, and writing there fills the hole
    // with zeros. toff_t has no sign, so a step back comes as a huge number and the sum wraps
    // round to the right place.
    static toff_t seek(thandle_t self, toff_t offset, int origin) {
        auto& memory = *static_cast<Memory*>(self);
        const toff_t start = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? memory.position : toff_t(memory.data.size());
        return memory.position = start + offset;
    }
    static tmsize_t write(thandle_t self, void* source, tmsize_t count) {
        auto& memory = *static_cast<Memory*>(self);
        // Writing inside the data replaces bytes and keeps the size; only what passes the end
        // makes it grow. At position 10 of 12, 4 bytes make it 14.
        const auto end = qsizetype(memory.position) + count;
        if (memory.data.size() < end) memory.data.resize(end, 0);
        std::memcpy(memory.data.data() + memory.position, source, std::size_t(count));
        memory.position = toff_t(end);
        return count;
    }
    // The bytes belong to the Memory object, so closing has nothing to release.
    static int close(thandle_t) { return 0; }
    static toff_t size(thandle_t self) { return toff_t(static_cast<Memory*>(self)->data.size()); }
};

// Owns an open handle together with the bytes behind it. The library holds the address of
// `memory`, so the object must stay where it is, which is why it cannot be copied. `tiff` is null
// when opening failed, and callers must test it before anything else.
struct File {
    File(const QByteArray& data, int index)
        : memory{data} {
        const std::unique_ptr<TIFFOpenOptions, void (*)(TIFFOpenOptions*)> options(TIFFOpenOptionsAlloc(),
                                                                                   TIFFOpenOptionsFree);
        // Returning 1 tells the library that the message is dealt with, so its global handlers
        // stay out of it.
        const auto silence = [](TIFF*, void*, const char*, const char*, va_list) { return 1; };
        TIFFOpenOptionsSetErrorHandlerExtR(options.get(), silence, nullptr);
        TIFFOpenOptionsSetWarningHandlerExtR(options.get(), silence, nullptr);
        // No single allocation by the library may pass 1 GiB, whatever sizes the file claims.
        TIFFOpenOptionsSetMaxSingleMemAlloc(options.get(), 1 << 30);
        // "m" turns memory mapping off, so the two callbacks for mapping can be null.
        tiff = TIFFClientOpenExt("", "rm", &memory, Memory::read, Memory::write, Memory::seek, Memory::close,
                                 Memory::size, nullptr, nullptr, options.get());
        // Opening has already read directory 0. If another one cannot be reached, the handle is
        // closed, so that a null `tiff` covers both kinds of failure.
        if (tiff && index > 0 && !TIFFSetDirectory(tiff, tdir_t(index))) {
            TIFFClose(tiff);
            tiff = nullptr;
        }
    }
    ~File() {
        if (tiff) TIFFClose(tiff);
    }
    File(const File&) = delete;
    File& operator=(const File&) = delete;

    // Needs an open `tiff`. A missing tag leaves its 0 in place.
    CGSize size() const {
        std::uint32_t width = 0, height = 0;
        TIFFGetField(tiff, TIFFTAG_IMAGEWIDTH, &width);
        TIFFGetField(tiff, TIFFTAG_IMAGELENGTH, &height);
        return {double(width), double(height)};
    }

    Memory memory;
    TIFF* tiff = nullptr;
};

QByteArray profileOf(TIFF* tiff) {
    std::uint32_t length = 0;
    const char* profile = nullptr;
    TIFFGetField(tiff, TIFFTAG_ICCPROFILE, &length, &profile);
    // The library owns the memory behind `profile`; the array copies it and so outlives the
    // handle. Without the tag the array is empty.
    return {profile, length};
}

// Printers' colours with a profile, as all programs write them: rows of four bytes a pixel.
QImage readInks(TIFF* tiff, int width, int height) {
    // The defaulted getter fills in the standard's value where a file leaves a tag out.
    std::uint16_t kind = 0, samples = 0, bits = 0, planes = 0;
    TIFFGetFieldDefaulted(tiff, TIFFTAG_PHOTOMETRIC, &kind);
    TIFFGetFieldDefaulted(tiff, TIFFTAG_SAMPLESPERPIXEL, &samples);
    TIFFGetFieldDefaulted(tiff, TIFFTAG_BITSPERSAMPLE, &bits);
    TIFFGetFieldDefaulted(tiff, TIFFTAG_PLANARCONFIG, &planes);
    const bool isPlain = samples == 4 && bits == 8 && planes == PLANARCONFIG_CONTIG && !TIFFIsTiled(tiff);
    // A null image sends read() on to the general conversion. A row must hold four bytes for each
    // pixel: a width of 300 needs at least 1200.
    if (kind != PHOTOMETRIC_SEPARATED || !isPlain || TIFFScanlineSize(tiff) < tmsize_t(width) * 4) return {};
    const InkColors colors(profileOf(tiff), InkColors::Count::ink);
    if (!colors.isValid()) return {};
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(Qt::white);
    // The library writes whole rows of its own length, which may be longer than the pixels need.
    std::vector<std::uint8_t> inks(std::size_t(TIFFScanlineSize(tiff)));
    for (int y = 0; y < height; ++y) {
        // Rows are asked for from top to bottom, since compressed strips are decoded forwards. One
        // bad row gives up the whole attempt.
        if (TIFFReadScanline(tiff, inks.data(), std::uint32_t(y)) < 0) return {};
        colors.convert(inks.data(), image.scanLine(y), width);
    }
    return image;
}

class TiffSource : public CGImageSource {
public:
    TiffSource(const QByteArray& data, int count, UIImageOrientation orientation)
        : data(data)
        , count_(count)
        , orientation_(orientation) {}

    Type type() const override { return Type::tiff; }
    int count() const override { return count_; }
    UIImageOrientation orientation() const override { return orientation_; }
    CGSize size(int index) const override {
        const File file(data, index);
        return file.tiff ? file.size() : CGSize();
    }

protected:
    QImage read(int index, int) const override {
        const File file(data, index);
        if (!file.tiff) return {};
        const CGSize size = file.size();
        // openTiff has looked at the first directory only, so each one is checked here, before its
        // size is cast to int and memory is taken.
        if (!isBearable(size.width, size.height)) return {};
        if (QImage inks = readInks(file.tiff, int(size.width), int(size.height)); !inks.isNull()) return inks;
        TIFFRGBAImage reader;
        char message[1024];
        if (!TIFFRGBAImageBegin(&reader, file.tiff, 1, message)) return {};
        // No turning here: the orientation is a flag of ours.
        reader.orientation = reader.req_orientation = ORIENTATION_TOPLEFT;
        // The library packs red into the lowest byte, which on little-endian machines is this
        // format's order in memory. Four bytes a pixel leave no padding between rows, so the image
        // can be filled as one block.
        QImage image(int(size.width), int(size.height), QImage::Format_RGBA8888_Premultiplied);
        const bool isWhole =
            !image.isNull() &&
            TIFFRGBAImageGet(&reader, reinterpret_cast<std::uint32_t*>(image.bits()), reader.width, reader.height);
        const bool hasAlpha = reader.alpha != 0;
        // This comes before the test of `isWhole`, so that the reader is released on failure too.
        TIFFRGBAImageEnd(&reader);
        if (!isWhole) return {};
        // Only the label changes, not the pixels: the fourth byte no longer counts as alpha.
        if (!hasAlpha) image.reinterpretAsFormat(QImage::Format_RGBX8888);

        return toSRGB(std::move(image), profileOf(file.tiff));
    }

private:
    QByteArray data;
    int count_;
    UIImageOrientation orientation_;
};

} // namespace

// Gives null when the bytes cannot be opened or the first picture is too large. The orientation of
// the first directory stands for all of them.
Ref<CGImageSource> openTiff(const QByteArray& data) {
    const File file(data, 0);
    if (!file.tiff || !isBearable(file.size().width, file.size().height)) return nullptr;
    std::uint16_t orientation = 1;
    TIFFGetFieldDefaulted(file.tiff, TIFFTAG_ORIENTATION, &orientation);
    return make<TiffSource>(data, std::max<int>(TIFFNumberOfDirectories(file.tiff), 1),
                            orientationFromExif(orientation));
}

QByteArray tiffData(const Ref<CGImage>& image) {
    // The rows must have the layout that the tags below declare: red, green, blue and
    // premultiplied alpha, a byte each.
    const QImage pixels = image->pixels().convertToFormat(QImage::Format_RGBA8888_Premultiplied);
    Memory memory;
    TIFF* const tiff = TIFFClientOpen("", "w", &memory, Memory::read, Memory::write, Memory::seek, Memory::close,
                                      Memory::size, nullptr, nullptr);
    if (!tiff) return {};
    const std::uint16_t premultiplied = EXTRASAMPLE_ASSOCALPHA;
    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, std::uint32_t(pixels.width()));
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, std::uint32_t(pixels.height()));
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 8);
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, 4);
    // Three samples are the colour of RGB; the fourth has to be declared as alpha that is already
    // multiplied in.
    TIFFSetField(tiff, TIFFTAG_EXTRASAMPLES, 1, &premultiplied);
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB);
    TIFFSetField(tiff, TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG);
    TIFFSetField(tiff, TIFFTAG_COMPRESSION, COMPRESSION_LZW);
    // The default depends on the length of a row, so size, samples and bits must be set before it.
    TIFFSetField(tiff, TIFFTAG_ROWSPERSTRIP, TIFFDefaultStripSize(tiff, 0));
    bool isWritten = true;
    for (int y = 0; y < pixels.height() && isWritten; ++y)
        isWritten = TIFFWriteScanline(tiff, const_cast<uchar*>(pixels.constScanLine(y)), std::uint32_t(y)) > 0;
    // Closing reports no failure, so what is still pending is flushed here, where the result can
    // be seen.
    isWritten = isWritten && TIFFFlush(tiff);
    // The handle is closed on failure too. `memory` must live until then, since the library still
    // holds its address.
    TIFFClose(tiff);
    return isWritten ? memory.data : QByteArray();
}
