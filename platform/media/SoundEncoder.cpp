/*
 * Encodes interleaved float samples as AAC and writes the packets to a media output. The
 * constructor opens the encoder and adds its stream to the output; then come the blocks through
 * `encode`, in order, and at last `finish`, which brings out what the encoder still holds. Time is
 * counted in samples, so no time stamps are passed in.
 */
#include "platform/media/SoundEncoder.h"

SoundEncoder::SoundEncoder(MediaOutput& output)
    : output(output) {
    const AVCodec* encoder = avcodec_find_encoder(AV_CODEC_ID_AAC);
    if (!encoder) throw AVError::make(AVError::exportFailed, "no AAC encoder");
    codec.reset(avcodec_alloc_context3(encoder));
    codec->sample_rate = format.sampleRate;
    codec->sample_fmt = AV_SAMPLE_FMT_FLTP;
    codec->time_base = {1, format.sampleRate};
    codec->bit_rate = 192'000;
    av_channel_layout_default(&codec->ch_layout, format.channels);
    // Like the other settings, this has to be made before the encoder is opened.
    if (output.needsGlobalHeader()) codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    ffmpeg::check(avcodec_open2(codec.get(), encoder, nullptr), AVError::exportFailed);

    AVCodecParameters* parameters = avcodec_parameters_alloc();
    // Taken after opening, when the encoder has filled in its own data as well.
    avcodec_parameters_from_context(parameters, codec.get());
    stream = output.addStream(*parameters, codec->time_base);
    avcodec_parameters_free(&parameters);
}

void SoundEncoder::encode(const float* samples, int count) {
    // The frame was emptied after the last block, so it is described anew each time.
    frame->format = codec->sample_fmt;
    frame->nb_samples = count;
    frame->sample_rate = format.sampleRate;
    av_channel_layout_copy(&frame->ch_layout, &codec->ch_layout);
    ffmpeg::check(av_frame_get_buffer(frame.get(), 0), AVError::exportFailed);
    for (int channel = 0; channel < format.channels; ++channel) {
        // The encoder wants a plane for each channel, the caller has them side by side: L R L R
        // becomes L L and R R.
        auto* target = reinterpret_cast<float*>(frame->extended_data[channel]);
        for (int i = 0; i < count; ++i)
            target[i] = samples[i * format.channels + channel];
    }
    // In units of one sample: after a first block of 1024, the second begins at 1024.
    frame->pts = position;
    position += count;
    const int result = avcodec_send_frame(codec.get(), frame.get());
    av_frame_unref(frame.get());
    ffmpeg::check(result, AVError::exportFailed);
    writePackets();
}

void SoundEncoder::finish() {
    ffmpeg::check(avcodec_send_frame(codec.get(), nullptr), AVError::exportFailed);
    writePackets();
}

void SoundEncoder::writePackets() {
    for (;;) {
        const int result = avcodec_receive_packet(codec.get(), packet.get());
        // Either the encoder wants more samples first, or it was told to finish and is empty.
        if (result == AVERROR(EAGAIN) || result == AVERROR_EOF) return;
        ffmpeg::check(result, AVError::exportFailed);
        output.write(stream, packet.get(), codec->time_base);
    }
}
