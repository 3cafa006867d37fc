#pragma once

// Only for the files that read and write films.

#include "platform/media/AVError.h"

#include <memory>

// The libraries and the product's vocabulary share one name.
#define AVMediaType FFmpegMediaType
extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/channel_layout.h>
#include <libavutil/cpu.h>
#include <libavutil/display.h>
#include <libavutil/imgutils.h>
#include <libavutil/opt.h>
#include <libavutil/pixdesc.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}
#undef AVMediaType

namespace ffmpeg {

struct Release {
    void operator()(AVFrame* frame) const { av_frame_free(&frame); }
    void operator()(AVPacket* packet) const { av_packet_free(&packet); }
    void operator()(AVCodecContext* codec) const { avcodec_free_context(&codec); }
    void operator()(AVDictionary* dictionary) const { av_dict_free(&dictionary); }
    void operator()(SwrContext* resampler) const { swr_free(&resampler); }
    void operator()(SwsContext* scaler) const { sws_freeContext(scaler); }
};
template <class T>
using Owner = std::unique_ptr<T, Release>;

using Frame = Owner<AVFrame>;
using Packet = Owner<AVPacket>;
using Codec = Owner<AVCodecContext>;

// Throws for negative results.
int check(int result, AVError::Code code);

} // namespace ffmpeg
