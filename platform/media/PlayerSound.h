#pragma once

#include "platform/media/SoundOutput.h"
#include "platform/media/SoundRenderer.h"

#include <atomic>

// The sound of a film from one time on, until it is ended. While it can be heard, it is the clock of its player.
class PlayerSound final : public SoundSource {
public:
    // Made on the thread that edits the film.
    PlayerSound(const std::vector<Ref<AVAssetTrack>>& tracks, const Ref<AVMutableAudioMix>& mix,
                AVAudioTimePitchAlgorithm pitch, double start);

    // Opens the files, and then lets itself be heard.
    static void begin(const std::shared_ptr<PlayerSound>& sound, SoundOutput& output);
    void end() { hasEnded = true; }

    // How many seconds of it have been heard.
    double elapsed(const SoundOutput& output) const;

    bool addTo(float* samples, int count, qint64 position) override;

private:
    static constexpr qint64 notYet = -1;

    SoundRenderer film;
    qint64 next;
    std::atomic<qint64> begunAt = notYet;
    std::atomic<bool> hasEnded = false;
};
