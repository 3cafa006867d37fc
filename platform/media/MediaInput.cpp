#include "platform/media/MediaInput.h"

#include "platform/media/MediaFile.h"

#include <QFileInfo>

#include <new>

namespace {

constexpr auto containers = "mov,matroska,avi,mpegts,ogg,wav,mp3,aac,flac";
// Larger pictures do not exist in films, only in broken ones.
constexpr std::int64_t mostPixels = 16384LL * 8192;

} // namespace

MediaInput::MediaInput(const QUrl& url) {
    open(url);
    analyse();
}

MediaInput::MediaInput(const MediaFile& file) {
    open(file.url());
    if (!file.describesItself()) analyse();
    for (const MediaStream& stream : file.streams()) {
        if (stream.index < int(format->nb_streams)) continue;
        avformat_close_input(&format);
        throw AVError::make(AVError::decodeFailed, "the file has changed");
    }
}

MediaInput::~MediaInput() {
    avformat_close_input(&format);
}

void MediaInput::open(const QUrl& url) {
    const QFileInfo file(url.toLocalFile());
    if (!url.isLocalFile() || !file.isFile()) throw AVError::make(AVError::fileFormatNotRecognized, "no file");

    AVDictionary* options = nullptr;
    av_dict_set(&options, "protocol_whitelist", "file", 0);
    av_dict_set(&options, "format_whitelist", containers, 0);
    const QByteArray address = "file:" + file.absoluteFilePath().toUtf8();
    const int result = avformat_open_input(&format, address, nullptr, &options);
    av_dict_free(&options);
    ffmpeg::check(result, AVError::fileFormatNotRecognized);
}

void MediaInput::analyse() {
    const int result = avformat_find_stream_info(format, nullptr);
    if (result < 0) avformat_close_input(&format);
    ffmpeg::check(result, AVError::fileFormatNotRecognized);
}

bool MediaInput::read(int stream, AVPacket* packet) const {
    while (av_read_frame(format, packet) >= 0) {
        if (packet->stream_index == stream) return true;
        av_packet_unref(packet);
    }
    return false;
}

ffmpeg::Codec openDecoder(const MediaStream& stream, AVRational unit, int threads) {
    const AVCodec* codec = avcodec_find_decoder(stream.parameters->codec_id);
    if (!codec) throw AVError::make(AVError::decodeFailed, "unknown codec");
    ffmpeg::Codec context(avcodec_alloc_context3(codec));
    if (!context) throw std::bad_alloc();
    ffmpeg::check(avcodec_parameters_to_context(context.get(), stream.parameters.get()), AVError::decodeFailed);
    context->pkt_timebase = unit;
    context->thread_count = threads;
    context->max_pixels = mostPixels;
    ffmpeg::check(avcodec_open2(context.get(), codec, nullptr), AVError::decodeFailed);
    return context;
}
