#pragma once

#include <QtGlobal>

#include <memory>

class MediaFile;

// How samples are told apart: so many a second, for each channel, the channels next to each other.
struct SoundFormat {
    int sampleRate = 48000;
    int channels = 2;

    bool operator==(const SoundFormat&) const = default;
};

// Reads the sound of one stream, best in order. For one thread at a time.
class SoundDecoder {
public:
    // Throws when the file cannot be read any more.
    SoundDecoder(const std::shared_ptr<const MediaFile>& file, int stream, SoundFormat format);
    ~SoundDecoder();

    // The samples from `first` on, counted from the start of the file: silence before, after and where nothing can be
    // decoded. Valid until the next call.
    const float* read(qint64 first, int count);

private:
    struct State;
    const std::unique_ptr<State> state;
};
