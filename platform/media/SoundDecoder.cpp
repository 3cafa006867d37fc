/*
 * Turns one stream of a media file into interleaved float samples of a wanted format, addressed by
 * their place in the file. A window of decoded samples is kept, beginning at `start`; a read that
 * lies in it or shortly after it decodes onwards, and one further off seeks and begins a new
 * window. Packets go through the codec, then the frames through the resampler to the end of the
 * window. The time stamp of the first frame after a seek gives the window its place, so nothing
 * may rely on `start` before that.
 */
#include "platform/media/SoundDecoder.h"

#include "platform/media/MediaFile.h"
#include "platform/media/MediaInput.h"

#include <algorithm>
#include <cstring>
#include <vector>

namespace {

// Decoders of sound need a run-up until they are exact, in seconds.
constexpr double runUp = 0.1;
// Time stamps are rounded; only a real gap is filled with silence.
constexpr double greatestRounding = 0.01;

} // namespace

struct SoundDecoder::State {
    State(const MediaFile& file, int stream, SoundFormat format)
        : input(file)
        , stream(stream)
        , unit(input->streams[stream]->time_base)
        , codec(openDecoder(file.stream(stream), unit, 1))
        , origin(file.origin())
        , format(format) {
        // The demuxer may skip the packets of all other streams.
        for (unsigned i = 0; i < input->nb_streams; ++i)
            input->streams[i]->discard = int(i) == stream ? AVDISCARD_DEFAULT : AVDISCARD_ALL;
    }

    qint64 end() const { return start + qint64(samples.size()) / format.channels; }

    void seek(qint64 target) {
        // For sample 96000 at 48000 a second this asks for 1.9 s, or 1900000 in units of
        // AV_TIME_BASE. Near the beginning it is held at 0, and the origin of the file is added
        // after that.
        const auto time = std::int64_t((double(target) / format.sampleRate - runUp) * AV_TIME_BASE);
        const std::int64_t ticks = av_rescale_q(std::max<std::int64_t>(time, 0) + origin, {1, AV_TIME_BASE}, unit);
        if (av_seek_frame(input.context(), stream, ticks, AVSEEK_FLAG_BACKWARD) < 0)
            av_seek_frame(input.context(), stream, 0, AVSEEK_FLAG_BACKWARD | AVSEEK_FLAG_ANY);
        avcodec_flush_buffers(codec.get());
        resampler = nullptr;
        samples.clear();
        // The seek may land after the target. As `known` is the target and not the place reached,
        // the next read there takes silence instead of seeking again.
        known = target;
        isOver = isPlaced = false;
    }

    // More samples at the end, or the end itself.
    void decode() {
        // Each call takes one step: a frame if the codec has one, otherwise a packet for it. When
        // the packets run out, an empty one makes the codec give up what it still holds, until it
        // reports its end.
        const int result = avcodec_receive_frame(codec.get(), frame.get());
        if (result == 0) {
            append(*frame);
            av_frame_unref(frame.get());
        } else if (result != AVERROR(EAGAIN)) {
            // The end, or an error that stops decoding until the next seek. The resampler still
            // holds some samples, and converting nothing brings them out.
            isOver = true;
            if (resampler) convert(nullptr, 0);
        } else if (input.read(stream, packet.get())) {
            avcodec_send_packet(codec.get(), packet.get());
            av_packet_unref(packet.get());
        } else {
            avcodec_send_packet(codec.get(), nullptr);
        }
    }

    void append(AVFrame& decoded) {
        // Must come before the conversion: it compares the time stamp with the end of what earlier
        // frames brought.
        place(decoded);
        if (!resampler || decoded.sample_rate != sourceRate || decoded.format != sourceFormat ||
            decoded.ch_layout.nb_channels != sourceChannels) {
            AVChannelLayout target;
            av_channel_layout_default(&target, format.channels);
            SwrContext* made = nullptr;
            swr_alloc_set_opts2(&made, &target, AV_SAMPLE_FMT_FLT, format.sampleRate, &decoded.ch_layout,
                                AVSampleFormat(decoded.format), decoded.sample_rate, 0, nullptr);
            resampler.reset(made);
            // A single channel is as loud on two.
            const std::vector<double> copies(std::size_t(format.channels), 1);
            // One row for each target channel, all with factor 1. It only counts when it is set
            // before swr_init.
            if (made && decoded.ch_layout.nb_channels == 1) swr_set_matrix(made, copies.data(), 1);
            if (!made || swr_init(made) < 0) {
                // This frame is left out, and the next one tries again because there is no
                // resampler.
                resampler = nullptr;
                return;
            }
            sourceRate = decoded.sample_rate;
            sourceFormat = decoded.format;
            sourceChannels = decoded.ch_layout.nb_channels;
        }
        convert(const_cast<const std::uint8_t**>(decoded.extended_data), decoded.nb_samples);
    }

    // The first samples after a seek tell where they belong; later ones follow, unless the stream has a gap.
    void place(const AVFrame& decoded) {
        if (decoded.best_effort_timestamp == AV_NOPTS_VALUE) return;
        const double time = double(decoded.best_effort_timestamp) * av_q2d(unit) - double(origin) / AV_TIME_BASE;
        const auto begin = qint64(std::llround(time * format.sampleRate));
        if (!isPlaced) {
            start = begin;
            isPlaced = true;
            return;
        }
        // What the resampler still holds belongs between the end of the window and this frame, so
        // it is no gap. At 48000 a second, a gap of more than 480 and less than 480000 samples
        // becomes silence; after a larger jump, or one backwards, the samples simply follow on.
        const qint64 gap = begin - end() - (resampler ? swr_get_delay(resampler.get(), format.sampleRate) : 0);
        if (gap > qint64(greatestRounding * format.sampleRate) && gap < 10 * format.sampleRate)
            samples.resize(samples.size() + std::size_t(gap * format.channels));
    }

    void convert(const std::uint8_t** source, int count) {
        // This is an upper limit that includes what the resampler kept from earlier calls; the
        // window is cut back afterwards to what was really made.
        const int room = swr_get_out_samples(resampler.get(), count);
        if (room <= 0) return;
        const std::size_t old = samples.size();
        samples.resize(old + std::size_t(room) * std::size_t(format.channels));
        auto* target = reinterpret_cast<std::uint8_t*>(samples.data() + old);
        const int made = std::max(swr_convert(resampler.get(), &target, room, source, count), 0);
        samples.resize(old + std::size_t(made) * std::size_t(format.channels));
    }

    void forgetBefore(qint64 first) {
        // With `start` at 0, 60000 samples decoded and a read from 50000 on, 50000 are dropped and
        // `start` becomes 50000. At 48000 a second, fewer than 48000 would have stayed.
        const qint64 passed = std::min(first - start, qint64(samples.size()) / format.channels);
        // Moving what is left costs more than a little memory.
        if (passed < format.sampleRate) return;
        samples.erase(samples.begin(), samples.begin() + passed * format.channels);
        start += passed;
        // What was dropped is not silence: a read before this place has to seek.
        known = start;
    }

    // The order of these members matters: `unit` is read from `input`, and `codec` is opened with
    // `unit`.
    const MediaInput input;
    const int stream;
    const AVRational unit;
    const ffmpeg::Codec codec;
    const qint64 origin;
    const SoundFormat format;
    const ffmpeg::Packet packet{av_packet_alloc()};
    const ffmpeg::Frame frame{av_frame_alloc()};
    ffmpeg::Owner<SwrContext> resampler;
    int sourceRate = 0, sourceFormat = -1, sourceChannels = 0;

    // What is decoded, from `start` on.
    std::vector<float> samples;
    qint64 start = 0;
    // From here on, whatever comes before `start` is silence.
    qint64 known = 0;
    bool isPlaced = false;
    bool isOver = false;
    std::vector<float> result;
};

SoundDecoder::SoundDecoder(const std::shared_ptr<const MediaFile>& file, int stream, SoundFormat format)
    : state(std::make_unique<State>(*file, stream, format)) {}

SoundDecoder::~SoundDecoder() = default;

const float* SoundDecoder::read(qint64 first, int count) {
    State& s = *state;
    const qint64 last = first + count;
    // Places before 0 are silence and need no seek. Up to one second ahead, decoding onwards is
    // enough: with the end at 96000, a read at 140000 goes on and one at 150000 seeks.
    if (std::max<qint64>(first, 0) < s.known || first > s.end() + s.format.sampleRate) s.seek(first);
    while (!s.isOver && (!s.isPlaced || s.end() < last)) {
        // Done in the loop, so that a long way to `first` does not pile up samples.
        s.forgetBefore(first);
        s.decode();
    }

    s.result.assign(std::size_t(count) * std::size_t(s.format.channels), 0);
    // What the window does not cover stays 0. A read of 1024 from -100 on, with `start` at 0,
    // gives 100 silent samples and then 924 decoded ones.
    const qint64 from = std::max(first, s.start), to = std::min(last, s.end());
    if (from < to) {
        std::memcpy(s.result.data() + (from - first) * s.format.channels,
                    s.samples.data() + (from - s.start) * s.format.channels,
                    std::size_t((to - from) * s.format.channels) * sizeof(float));
    }
    return s.result.data();
}
