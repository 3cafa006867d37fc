#include "platform/media/MediaInput.h"

#include <QFileInfo>

#include <algorithm>

namespace {

constexpr auto containers = "mov,matroska,avi,mpegts,ogg,wav,mp3,aac,flac";
// Larger pictures do not exist in films, only in broken ones.
constexpr std::int64_t mostPixels = 16384LL * 8192;

} // namespace

MediaInput::MediaInput(const QUrl& url) {
    const QFileInfo file(url.toLocalFile());
    if (!url.isLocalFile() || !file.isFile()) throw AVError::make(AVError::fileFormatNotRecognized, "no file");

    AVDictionary* options = nullptr;
    av_dict_set(&options, "protocol_whitelist", "file", 0);
    av_dict_set(&options, "format_whitelist", containers, 0);
    const QByteArray address = "file:" + file.absoluteFilePath().toUtf8();
    const int result = avformat_open_input(&format, address, nullptr, &options);
    av_dict_free(&options);
    ffmpeg::check(result, AVError::fileFormatNotRecognized);
    try {
        ffmpeg::check(avformat_find_stream_info(format, nullptr), AVError::fileFormatNotRecognized);
    } catch (...) {
        avformat_close_input(&format);
        throw;
    }
}

MediaInput::~MediaInput() {
    avformat_close_input(&format);
}

std::int64_t MediaInput::origin() const {
    return format->start_time == AV_NOPTS_VALUE ? 0 : std::max<std::int64_t>(format->start_time, 0);
}

ffmpeg::Codec MediaInput::decoder(int stream, int threads) const {
    if (stream < 0 || stream >= int(format->nb_streams)) throw AVError::make(AVError::decodeFailed, "no such stream");
    const AVStream* source = format->streams[stream];
    const AVCodec* codec = avcodec_find_decoder(source->codecpar->codec_id);
    if (!codec) throw AVError::make(AVError::decodeFailed, "unknown codec");
    ffmpeg::Codec context(avcodec_alloc_context3(codec));
    if (!context) throw std::bad_alloc();
    ffmpeg::check(avcodec_parameters_to_context(context.get(), source->codecpar), AVError::decodeFailed);
    context->pkt_timebase = source->time_base;
    context->thread_count = threads;
    context->max_pixels = mostPixels;
    ffmpeg::check(avcodec_open2(context.get(), codec, nullptr), AVError::decodeFailed);
    return context;
}

bool MediaInput::read(int stream, AVPacket* packet) const {
    while (av_read_frame(format, packet) >= 0) {
        if (packet->stream_index == stream) return true;
        av_packet_unref(packet);
    }
    return false;
}
