#include "platform/graphics/ImageSources.h"

#include <webp/demux.h>

#include <memory>

namespace {

// The first frame only: animations belong to the codec above.
class WebpSource : public CGImageSource {
public:
    WebpSource(const QByteArray& data, CGSize size, bool hasAlpha)
        : data(data)
        , size_(size)
        , hasAlpha(hasAlpha) {}

    Type type() const override { return Type::webp; }
    CGSize size(int) const override { return size_; }

protected:
    QImage read(int, int) const override {
        WebPAnimDecoderOptions options;
        WebPAnimDecoderOptionsInit(&options);
        options.color_mode = MODE_bgrA;
        const WebPData bytes{reinterpret_cast<const std::uint8_t*>(data.constData()), std::size_t(data.size())};
        const std::unique_ptr<WebPAnimDecoder, void (*)(WebPAnimDecoder*)> decoder(WebPAnimDecoderNew(&bytes, &options),
                                                                                   WebPAnimDecoderDelete);
        std::uint8_t* pixels = nullptr;
        int time = 0;
        if (!decoder || !WebPAnimDecoderGetNext(decoder.get(), &pixels, &time)) return {};

        const int width = int(size_.width), height = int(size_.height);
        QByteArray profile;
        WebPChunkIterator chunk;
        if (WebPDemuxGetChunk(WebPAnimDecoderGetDemuxer(decoder.get()), "ICCP", 1, &chunk)) {
            profile = QByteArray(reinterpret_cast<const char*>(chunk.chunk.bytes), qsizetype(chunk.chunk.size));
            WebPDemuxReleaseChunkIterator(&chunk);
        }
        const QImage::Format format = hasAlpha ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32;
        return toSRGB(QImage(pixels, width, height, 4 * width, format).copy(), profile);
    }

private:
    QByteArray data;
    CGSize size_;
    bool hasAlpha;
};

} // namespace

Ref<CGImageSource> openWebp(const QByteArray& data) {
    const WebPData bytes{reinterpret_cast<const std::uint8_t*>(data.constData()), std::size_t(data.size())};
    const std::unique_ptr<WebPDemuxer, void (*)(WebPDemuxer*)> file(WebPDemux(&bytes), WebPDemuxDelete);
    if (!file) return nullptr;
    const double width = WebPDemuxGetI(file.get(), WEBP_FF_CANVAS_WIDTH),
                 height = WebPDemuxGetI(file.get(), WEBP_FF_CANVAS_HEIGHT);
    const bool hasAlpha = WebPDemuxGetI(file.get(), WEBP_FF_FORMAT_FLAGS) & ALPHA_FLAG;
    return isBearable(width, height) ? make<WebpSource>(data, CGSize{width, height}, hasAlpha) : nullptr;
}
