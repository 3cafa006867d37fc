#include "platform/media/MediaOutput.h"

#include "platform/foundation/UUID.h"

#include <QFile>
#include <QFileInfo>

#include <cstring>

MediaOutput::MediaOutput(const QUrl& url, AVFileType type)
    : target(url.toLocalFile())
    , part(QFileInfo(target).path() + "/." + uuidString() + ".part") {
    if (target.isEmpty()) throw AVError::make(AVError::exportFailed, "not a file");
    if (QFileInfo::exists(target)) throw AVError::make(AVError::fileAlreadyExists);
    const QByteArray address = "file:" + part.toUtf8();
    ffmpeg::check(avformat_alloc_output_context2(&format, nullptr, type == AVFileType::mov ? "mov" : "ipod", address),
                  AVError::exportFailed);
    // However far one stream runs ahead: the order in the file must not depend on it.
    format->max_interleave_delta = 0;
    const int result = avio_open(&format->pb, address, AVIO_FLAG_WRITE);
    if (result < 0) {
        avformat_free_context(format);
        ffmpeg::check(result, AVError::exportFailed);
    }
}

MediaOutput::~MediaOutput() {
    if (isFinished) return;
    avio_closep(&format->pb);
    avformat_free_context(format);
    QFile::remove(part);
}

bool MediaOutput::needsGlobalHeader() const {
    return format->oformat->flags & AVFMT_GLOBALHEADER;
}

int MediaOutput::addStream(const AVCodecParameters& parameters, AVRational unit) {
    AVStream* stream = avformat_new_stream(format, nullptr);
    if (!stream) throw std::bad_alloc();
    ffmpeg::check(avcodec_parameters_copy(stream->codecpar, &parameters), AVError::exportFailed);
    stream->codecpar->codec_tag = 0;
    stream->time_base = unit;
    return stream->index;
}

int MediaOutput::copyStream(const AVStream& source) {
    const int number = addStream(*source.codecpar, source.time_base);
    AVStream* stream = format->streams[number];
    stream->avg_frame_rate = source.avg_frame_rate;
    stream->sample_aspect_ratio = source.sample_aspect_ratio;
    std::size_t size = 0;
    const std::uint8_t* turn = av_stream_get_side_data(&source, AV_PKT_DATA_DISPLAYMATRIX, &size);
    if (std::uint8_t* copy = turn ? av_stream_new_side_data(stream, AV_PKT_DATA_DISPLAYMATRIX, size) : nullptr)
        std::memcpy(copy, turn, size);
    return number;
}

void MediaOutput::begin(bool hasIndexInFront) {
    AVDictionary* options = nullptr;
    if (hasIndexInFront) av_dict_set(&options, "movflags", "faststart", 0);
    const int result = avformat_write_header(format, &options);
    av_dict_free(&options);
    ffmpeg::check(result, AVError::exportFailed);
}

void MediaOutput::write(int stream, AVPacket* packet, AVRational unit) {
    const std::lock_guard guard(lock);
    address(stream, packet, unit);
    check(av_interleaved_write_frame(format, packet));
}

void MediaOutput::copy(int stream, AVPacket* packet, AVRational unit) {
    address(stream, packet, unit);
    check(av_write_frame(format, packet));
}

void MediaOutput::address(int stream, AVPacket* packet, AVRational unit) const {
    packet->stream_index = stream;
    packet->pos = -1;
    av_packet_rescale_ts(packet, unit, format->streams[stream]->time_base);
}

void MediaOutput::check(int result) const {
    ffmpeg::check(result, AVError::exportFailed);
    // A full disk shows only when the buffer is emptied.
    ffmpeg::check(format->pb->error, AVError::exportFailed);
}

void MediaOutput::finish() {
    ffmpeg::check(av_write_trailer(format), AVError::exportFailed);
    ffmpeg::check(avio_closep(&format->pb), AVError::exportFailed);
    if (QFileInfo::exists(target)) throw AVError::make(AVError::fileAlreadyExists);
    if (!QFile::rename(part, target)) throw AVError::make(AVError::exportFailed, "cannot be renamed");
    avformat_free_context(format);
    isFinished = true;
}
