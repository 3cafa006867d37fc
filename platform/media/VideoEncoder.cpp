#include "platform/media/VideoEncoder.h"

#include "platform/media/VideoPixels.h"

#include <QImage>

#include <algorithm>
#include <cmath>
#include <new>

namespace {

constexpr int alignment = 64;
// The encoder takes no more.
constexpr int longestSide = 16384;
// What a film may lose, and so its bit rate: 0 loses nothing, and some 6 more halve the file.
constexpr char loss[] = "17";

int aligned(int bytes) {
    return (bytes + alignment - 1) / alignment * alignment;
}

} // namespace

EncoderFrames::EncoderFrames(QSize size)
    : size(size)
    , pool(av_buffer_pool_init(
          std::size_t(aligned(size.width()) + aligned(size.width() / 2)) * std::size_t(size.height()) + alignment,
          nullptr)) {}

// Frames that are still in use keep their memory.
EncoderFrames::~EncoderFrames() {
    av_buffer_pool_uninit(&pool);
}

ffmpeg::Frame EncoderFrames::blank() const {
    ffmpeg::Frame frame(av_frame_alloc());
    if (!frame || !(frame->buf[0] = av_buffer_pool_get(pool))) throw std::bad_alloc();
    frame->format = AV_PIX_FMT_YUV420P;
    frame->width = size.width();
    frame->height = size.height();
    frame->linesize[0] = aligned(size.width());
    frame->linesize[1] = frame->linesize[2] = aligned(size.width() / 2);
    frame->data[0] = frame->buf[0]->data;
    frame->data[1] = frame->data[0] + std::ptrdiff_t(frame->linesize[0]) * size.height();
    frame->data[2] = frame->data[1] + std::ptrdiff_t(frame->linesize[1]) * (size.height() / 2);
    return frame;
}

ffmpeg::Frame EncoderFrames::make(const QImage& picture) const {
    QImage image = picture.depth() == 32 ? picture : picture.convertToFormat(QImage::Format_RGB32);
    if (image.size() != size) image = image.scaled(size);
    ffmpeg::Frame frame = blank();
    VideoPixels::write(image, *frame);
    return frame;
}

// Without what else the frame tells, such as how it was encoded before.
ffmpeg::Frame EncoderFrames::share(const AVFrame& frame) {
    ffmpeg::Frame result(av_frame_alloc());
    if (!result) throw std::bad_alloc();
    result->format = frame.format;
    result->width = frame.width;
    result->height = frame.height;
    for (const std::size_t plane : {0, 1, 2}) {
        result->data[plane] = frame.data[plane];
        result->linesize[plane] = frame.linesize[plane];
        if (frame.buf[plane] && !(result->buf[plane] = av_buffer_ref(frame.buf[plane]))) throw std::bad_alloc();
    }
    return result;
}

VideoEncoder::VideoEncoder(MediaOutput& output, QSize size, CMTime unit, double frameRate, Pace pace)
    : output(output)
    , unit{int(unit.value), unit.timescale} {
    if (std::max(size.width(), size.height()) > longestSide) throw AVError::make(AVError::exportFailed, "too large");
    const AVCodec* encoder = avcodec_find_encoder_by_name("libx264");
    if (!encoder) throw AVError::make(AVError::exportFailed, "no H.264 encoder");
    codec.reset(avcodec_alloc_context3(encoder));
    codec->width = size.width();
    codec->height = size.height();
    codec->pix_fmt = AV_PIX_FMT_YUV420P;
    codec->time_base = this->unit;
    codec->framerate = av_d2q(frameRate, 1 << 20);
    codec->gop_size = std::max(int(std::lround(frameRate)), 1);
    codec->profile = FF_PROFILE_H264_HIGH;
    codec->color_range = AVCOL_RANGE_MPEG;
    codec->color_primaries = AVCOL_PRI_BT709;
    codec->color_trc = AVCOL_TRC_BT709;
    codec->colorspace = AVCOL_SPC_BT709;
    codec->chroma_sample_location = AVCHROMA_LOC_CENTER;
    // As many as the computer is good for.
    codec->thread_count = 0;
    if (output.needsGlobalHeader()) codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    // Pictures out of order would lose the length of the last one.
    if (pace == Pace::free) codec->max_b_frames = 0;
    av_opt_set(codec->priv_data, "preset", "veryfast", 0);
    av_opt_set(codec->priv_data, "crf", loss, 0);
    // With the widest registers the encoder looks at memory that nobody wrote: a film would come out a little different
    // each time.
    if (av_get_cpu_flags() & AV_CPU_FLAG_AVX512) av_opt_set(codec->priv_data, "x264-params", "asm=avx2", 0);
    ffmpeg::check(avcodec_open2(codec.get(), encoder, nullptr), AVError::exportFailed);

    AVCodecParameters* parameters = avcodec_parameters_alloc();
    avcodec_parameters_from_context(parameters, codec.get());
    stream = output.addStream(*parameters, this->unit);
    avcodec_parameters_free(&parameters);
}

void VideoEncoder::encode(AVFrame* frame, qint64 time, qint64 duration) {
    frame->pts = time;
    durations[time] = duration;
    ffmpeg::check(avcodec_send_frame(codec.get(), frame), AVError::exportFailed);
    writePackets();
}

void VideoEncoder::finish() {
    ffmpeg::check(avcodec_send_frame(codec.get(), nullptr), AVError::exportFailed);
    writePackets();
}

void VideoEncoder::writePackets() {
    for (;;) {
        const int result = avcodec_receive_packet(codec.get(), packet.get());
        if (result == AVERROR(EAGAIN) || result == AVERROR_EOF) return;
        ffmpeg::check(result, AVError::exportFailed);
        const auto duration = durations.extract(packet->pts);
        packet->duration = duration.mapped();
        output.write(stream, packet.get(), unit);
    }
}
