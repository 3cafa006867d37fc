/*
 * Reads WebP pictures with libwebp. `openWebp` takes the size, alpha flag and orientation from the
 * container alone and makes a source that holds the file's bytes. Pixels are decoded anew at each
 * `read`, straight into the result for a still picture and through the animation decoder
 * otherwise, then passed to `toSRGB` with the embedded colour profile.
 */
#include "platform/graphics/CameraDetails.h"
#include "platform/graphics/ImageSources.h"

#include <webp/decode.h>
#include <webp/demux.h>

#include <memory>

namespace {

using Demuxer = std::unique_ptr<WebPDemuxer, void (*)(WebPDemuxer*)>;

// Nothing when the file has none of that name.
QByteArray chunkOf(const Demuxer& file, const char* name) {
    WebPChunkIterator chunk;
    if (!WebPDemuxGetChunk(file.get(), name, 1, &chunk)) return {};
    // This constructor copies the bytes, so they outlive the iterator and the demuxer, which only
    // point into the file.
    const QByteArray bytes(reinterpret_cast<const char*>(chunk.chunk.bytes), qsizetype(chunk.chunk.size));
    WebPDemuxReleaseChunkIterator(&chunk);
    return bytes;
}

// The first frame only: animations belong to the codec above.
class WebpSource : public CGImageSource {
public:
    WebpSource(const QByteArray& data, CGSize size, UIImageOrientation orientation, bool hasAlpha)
        : data(data)
        , size_(size)
        , orientation_(orientation)
        , hasAlpha(hasAlpha) {}

    Type type() const override { return Type::webp; }
    CGSize size(int) const override { return size_; }
    UIImageOrientation orientation() const override { return orientation_; }

protected:
    QImage read(int, int) const override {
        // A view of `data`, not a copy: the demuxer and both decoders read from it, so the bytes
        // must stay in place until they are done.
        const WebPData bytes{reinterpret_cast<const std::uint8_t*>(data.constData()), std::size_t(data.size())};
        const Demuxer file(WebPDemux(&bytes), WebPDemuxDelete);
        if (!file) return {};
        const bool isAnimation = WebPDemuxGetI(file.get(), WEBP_FF_FORMAT_FLAGS) & ANIMATION_FLAG;
        return toSRGB(isAnimation ? firstFrame(bytes) : still(bytes), chunkOf(file, "ICCP"));
    }

private:
    // Both formats must match MODE_bgrA, which writes blue, green, red and alpha in this order,
    // premultiplied. That is how a 32-bit Qt pixel lies in little-endian memory; RGB32 ignores the
    // fourth byte.
    QImage::Format format() const { return hasAlpha ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32; }

    // Straight into the picture, which may be large.
    QImage still(const WebPData& bytes) const {
        QImage image(int(size_.width), int(size_.height), format());
        WebPDecoderConfig config;
        // The initialisation fails when the library does not fit the headers it was built with.
        if (image.isNull() || !WebPInitDecoderConfig(&config)) return {};
        config.options.use_threads = 1;
        config.output.colorspace = MODE_bgrA;
        // The decoder writes into the image's own memory, so there is no buffer of its to free
        // afterwards.
        config.output.is_external_memory = 1;
        // From the stride and the total size the decoder can tell whether the picture fits before
        // it writes.
        config.output.u.RGBA = {image.bits(), int(image.bytesPerLine()), std::size_t(image.sizeInBytes())};
        // A decoding that breaks off gives no picture at all, not the part that was finished.
        return WebPDecode(bytes.bytes, bytes.size, &config) == VP8_STATUS_OK ? image : QImage();
    }

    QImage firstFrame(const WebPData& bytes) const {
        WebPAnimDecoderOptions options;
        WebPAnimDecoderOptionsInit(&options);
        options.color_mode = MODE_bgrA;
        const std::unique_ptr<WebPAnimDecoder, void (*)(WebPAnimDecoder*)> decoder(WebPAnimDecoderNew(&bytes, &options),
                                                                                   WebPAnimDecoderDelete);
        std::uint8_t* pixels = nullptr;
        int time = 0;
        if (!decoder || !WebPAnimDecoderGetNext(decoder.get(), &pixels, &time)) return {};
        // The decoder hands out a whole canvas, 4 bytes a pixel without padding, in memory that
        // goes when it is deleted. So the picture is copied before the return.
        return QImage(pixels, int(size_.width), int(size_.height), 4 * int(size_.width), format()).copy();
    }

    QByteArray data;
    CGSize size_;
    UIImageOrientation orientation_;
    bool hasAlpha;
};

} // namespace

Ref<CGImageSource> openWebp(const QByteArray& data) {
    const WebPData bytes{reinterpret_cast<const std::uint8_t*>(data.constData()), std::size_t(data.size())};
    const Demuxer file(WebPDemux(&bytes), WebPDemuxDelete);
    // Null for bytes that do not parse as a complete WebP file.
    if (!file) return nullptr;
    const double width = WebPDemuxGetI(file.get(), WEBP_FF_CANVAS_WIDTH),
                 height = WebPDemuxGetI(file.get(), WEBP_FF_CANVAS_HEIGHT);
    const bool hasAlpha = WebPDemuxGetI(file.get(), WEBP_FF_FORMAT_FLAGS) & ALPHA_FLAG;
    // Checked on the size that the file claims, before `still` sets aside memory for it.
    if (!isBearable(width, height)) return nullptr;
    return make<WebpSource>(data, CGSize{width, height}, orientationIn(chunkOf(file, "EXIF")), hasAlpha);
}
