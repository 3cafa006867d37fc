/*
 * Decodes the main picture of a HEIC file with libheif. Opening only reads the structure, to learn
 * whether there is a picture and how large it is; the pixels are decoded anew at each read. A
 * picture stored with a high-range curve is decoded with 16 bits for each channel and brought down
 * to screen colours by HighRange. All others, and those where that way fails, are decoded with 8
 * bits and converted with their embedded colour profile.
 */
#include "platform/graphics/HighRange.h"
#include "platform/graphics/ImageSources.h"

#include <libheif/heif.h>

#include <algorithm>
#include <memory>

namespace {

// Makes a deleter type out of a C release function, so each libheif object is freed on every way
// out of a function. A null pointer is not passed to it.
template <auto release>
struct Release {
    void operator()(auto* pointer) const { release(pointer); }
};
using Context = std::unique_ptr<heif_context, Release<heif_context_free>>;
using Handle = std::unique_ptr<heif_image_handle, Release<heif_image_handle_release>>;
using Pixels = std::unique_ptr<heif_image, Release<heif_image_release>>;

// The context reads the bytes in place, so they have to outlive this object. If they cannot be
// read, the handle stays empty. Members are destroyed in reverse order, so the handle goes before
// its context.
struct File {
    explicit File(const QByteArray& data)
        : context(heif_context_alloc()) {
        const auto error = heif_context_read_from_memory_without_copy(context.get(), data.constData(),
                                                                      std::size_t(data.size()), nullptr);
        heif_image_handle* primary = nullptr;
        if (error.code == heif_error_Ok) heif_context_get_primary_image_handle(context.get(), &primary);
        handle.reset(primary);
    }

    Context context;
    Handle handle;
};

HighRange::Coding codingOf(const heif_image_handle& picture) {
    heif_color_profile_nclx* stored = nullptr;
    heif_image_handle_get_nclx_color_profile(&picture, &stored);
    // The profile belongs to the caller, so it is owned here from the start and freed after its
    // two numbers are copied.
    const std::unique_ptr<heif_color_profile_nclx, Release<heif_nclx_color_profile_free>> profile(stored);
    return stored ? HighRange::Coding{stored->transfer_characteristics, stored->color_primaries} : HighRange::Coding();
}

// Cameras write ten or twelve bits for each colour.
QImage readHighRange(const heif_image_handle& picture) {
    heif_image* decoded = nullptr;
    heif_decode_image(&picture, &decoded, heif_colorspace_RGB, heif_chroma_interleaved_RRGGBBAA_LE, nullptr);
    const Pixels image(decoded);
    // The returned error is not looked at; a pointer that is still null tells of the failure.
    if (!image) return {};
    int bytesPerRow = 0;
    uchar* const plane = heif_image_get_plane(image.get(), heif_channel_interleaved, &bytesPerRow);
    const int width = heif_image_get_width(image.get(), heif_channel_interleaved);
    const int height = heif_image_get_height(image.get(), heif_channel_interleaved);
    const int bits = heif_image_get_bits_per_pixel_range(image.get(), heif_channel_interleaved);
    if (!plane || !isBearable(width, height)) return {};
    for (int y = 0; y < height; ++y) {
        auto* const row = reinterpret_cast<quint16*>(plane + std::ptrdiff_t(y) * bytesPerRow);
        // Spreads the stored range over all 16 bits by filling the low bits with the high ones.
        // For ten bits, 1023 becomes 1023 << 6 | 1023 >> 4 = 65535, and 0 stays 0. The shifts hold
        // for 8 to 16 bits.
        std::transform(row, row + 4 * width, row,
                       [bits](int value) { return quint16(value << (16 - bits) | value >> (2 * bits - 16)); });
    }
    const bool isClear = heif_image_handle_has_alpha_channel(&picture);
    // Only wraps the memory of the decoded image, which therefore has to live as long as `deep` is
    // used.
    QImage deep(plane, width, height, bytesPerRow,
                isClear && heif_image_handle_is_premultiplied_alpha(&picture) ? QImage::Format_RGBA64_Premultiplied
                                                                              : QImage::Format_RGBA64);
    // The light curves are not linear, so they need colours that are not multiplied by their
    // alpha.
    deep.convertTo(QImage::Format_RGBA64);
    QImage result(width, height, QImage::Format_RGB32);
    if (result.isNull()) return result;
    HighRange::translate(deep, codingOf(picture), result);
    // This has to follow the translation, which writes each pixel as opaque.
    if (isClear) result.setAlphaChannel(deep.convertToFormat(QImage::Format_Alpha8));
    return result;
}

// The library turns and mirrors the pixels as the file demands, so the picture comes upright.
class HeicSource : public CGImageSource {
public:
    HeicSource(const QByteArray& data, CGSize size)
        : data(data)
        , size_(size) {}

    Type type() const override { return Type::heic; }
    CGSize size(int) const override { return size_; }

protected:
    QImage read(int, int) const override {
        // Each call opens the file for itself, so calls share no decoder state.
        const File file(data);
        if (HighRange::isStoredBy(codingOf(*file.handle))) {
            const QImage image = readHighRange(*file.handle);
            // Better pale than not at all, where the library cannot mix the depths of colours and clearness.
            if (!image.isNull()) return image;
        }
        heif_image* decoded = nullptr;
        heif_decode_image(file.handle.get(), &decoded, heif_colorspace_RGB, heif_chroma_interleaved_RGBA, nullptr);
        const Pixels image(decoded);
        if (!image) return {};
        int bytesPerRow = 0;
        const auto* plane = heif_image_get_plane_readonly(image.get(), heif_channel_interleaved, &bytesPerRow);
        const int width = heif_image_get_width(image.get(), heif_channel_interleaved);
        const int height = heif_image_get_height(image.get(), heif_channel_interleaved);
        if (!plane || !isBearable(width, height)) return {};

        const bool hasAlpha = heif_image_handle_has_alpha_channel(file.handle.get());
        const bool isPremultiplied = heif_image_handle_is_premultiplied_alpha(file.handle.get());
        // Without alpha the fourth byte is ignored rather than taken for clearness.
        const QImage::Format format = !hasAlpha         ? QImage::Format_RGBX8888
                                      : isPremultiplied ? QImage::Format_RGBA8888_Premultiplied
                                                        : QImage::Format_RGBA8888;
        // Stays empty when the file has no raw profile.
        QByteArray profile(qsizetype(heif_image_handle_get_raw_color_profile_size(file.handle.get())),
                           Qt::Uninitialized);
        if (!profile.isEmpty()) heif_image_handle_get_raw_color_profile(file.handle.get(), profile.data());
        // The image borrows the decoder's memory, which is freed on return, so the copy is needed.
        return toSRGB(QImage(plane, width, height, bytesPerRow, format).copy(), profile);
    }

private:
    QByteArray data;
    CGSize size_;
};

} // namespace

Ref<CGImageSource> openHeic(const QByteArray& data) {
    const File file(data);
    if (!file.handle) return nullptr;
    const double width = heif_image_handle_get_width(file.handle.get());
    const double height = heif_image_handle_get_height(file.handle.get());
    return isBearable(width, height) ? make<HeicSource>(data, CGSize{width, height}) : nullptr;
}
