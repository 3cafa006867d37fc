#include "animated-image/readFrames.h"
#include "platform/graphics/ImageSources.h"

#include <webp/decode.h>
#include <webp/demux.h>

#include <memory>

namespace {

WebPData view(const QByteArray& file) {
    return {reinterpret_cast<const std::uint8_t*>(file.constData()), std::size_t(file.size())};
}

QImage decoded(const WebPData& data, const ZqImageFrame& frame) {
    QImage image(frame.area.size(), frame.hasAlpha ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    WebPDecoderConfig config;
    if (image.isNull() || !WebPInitDecoderConfig(&config)) return {};
    image.fill(Qt::transparent);
    config.output.colorspace = MODE_bgrA;
    config.output.is_external_memory = 1;
    config.output.u.RGBA = {image.bits(), int(image.bytesPerLine()), std::size_t(image.sizeInBytes())};
    const VP8StatusCode status = WebPDecode(data.bytes, data.size, &config);
    return status == VP8_STATUS_OK || status == VP8_STATUS_NOT_ENOUGH_DATA ? image : QImage();
}

} // namespace

std::optional<ZqImageFrames> readWebpFrames(const QByteArray& file) {
    const WebPData all = view(file);
    const std::unique_ptr<WebPDemuxer, void (*)(WebPDemuxer*)> demuxer(WebPDemux(&all), WebPDemuxDelete);
    if (!demuxer) return std::nullopt;
    const auto feature = [&](WebPFormatFeature which) { return WebPDemuxGetI(demuxer.get(), which); };

    ZqImageFrames animation;
    const auto side = [&](WebPFormatFeature which) { return int(std::min<std::uint32_t>(feature(which), 1 << 24)); };
    animation.canvas = {side(WEBP_FF_CANVAS_WIDTH), side(WEBP_FF_CANVAS_HEIGHT)};
    animation.loopCount = int(feature(WEBP_FF_LOOP_COUNT));
    std::vector<WebPData> pixels;
    WebPIterator each;
    for (int found = WebPDemuxGetFrame(demuxer.get(), 1, &each); found; found = WebPDemuxNextFrame(&each)) {
        ZqImageFrame frame;
        frame.area = {each.x_offset, each.y_offset, each.width, each.height};
        frame.duration = each.duration / 1000.0;
        if (each.dispose_method == WEBP_MUX_DISPOSE_BACKGROUND) frame.dispose = ZqFrameDispose::background;
        if (each.blend_method == WEBP_MUX_BLEND) frame.blend = ZqFrameBlend::over;
        frame.hasAlpha = each.has_alpha;
        animation.frames.push_back(frame);
        pixels.push_back(each.fragment);
    }
    WebPDemuxReleaseIterator(&each);
    if (animation.frames.size() != feature(WEBP_FF_FRAME_COUNT) || !animation.isPlayable()) return std::nullopt;

    QByteArray profile;
    WebPChunkIterator chunk;
    if (WebPDemuxGetChunk(demuxer.get(), "ICCP", 1, &chunk)) {
        profile = QByteArray(reinterpret_cast<const char*>(chunk.chunk.bytes), qsizetype(chunk.chunk.size));
        WebPDemuxReleaseChunkIterator(&chunk);
    }
    // `file` is held for the sake of `pixels`, which point into it.
    animation.read = [file, pixels, profile, frames = animation.frames](int index) {
        return toSRGB(decoded(pixels[std::size_t(index)], frames[std::size_t(index)]), profile);
    };
    return animation;
}
