#pragma once

#include "platform/media/SoundDecoder.h"

#include <memory>
#include <mutex>
#include <vector>

// Something that is heard.
class SoundSource {
public:
    virtual ~SoundSource() = default;

    // Adds its next samples; `position` counts all that were ever asked for. False when nothing more will come. Called
    // on a thread where nobody may wait for anything.
    virtual bool addTo(float* samples, int count, qint64 position) = 0;
};

// Where everything that sounds comes together on its way to the ears.
class SoundOutput {
public:
    static constexpr SoundFormat format;

    // None on a computer without sound. The first call looks for it, which takes a moment. Any thread.
    static SoundOutput* current();
    // For tests: this one, or none.
    static void replace(SoundOutput* output);

    SoundOutput(const SoundOutput&) = delete;
    SoundOutput& operator=(const SoundOutput&) = delete;

    // Any thread.
    void add(const std::shared_ptr<SoundSource>& source);

    // How many of the samples that were ever asked for have reached the ears by now.
    virtual double heard() const = 0;

protected:
    SoundOutput() = default;
    virtual ~SoundOutput() = default;

    // After a silence, somebody wants to be heard. Any thread.
    virtual void wake() {}

    // Fills a block with the sum of all sources. False when there were none.
    bool mix(float* samples, int count);
    qint64 mixed() const;

private:
    mutable std::mutex lock;
    std::vector<std::shared_ptr<SoundSource>> sources;
    qint64 position = 0;
};
