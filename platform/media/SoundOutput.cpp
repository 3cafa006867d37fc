/*
 * Sums all sources that are playing into the blocks a device asks for, and keeps the one output
 * that the program shares. `add` puts a source into the list from any thread; `mix` moves the
 * position on, lets the sources add themselves to the block, and drops those that report their
 * end.
 */
#include "platform/media/SoundOutput.h"

#include "platform/media/Loudspeakers.h"

#include <algorithm>
#include <optional>

namespace {

std::mutex choosing;
// Empty means not looked for yet; a null pointer means there is no output.
std::optional<SoundOutput*> chosen;

} // namespace

SoundOutput* SoundOutput::current() {
    const std::lock_guard guard(choosing);
    if (!chosen) chosen = Loudspeakers::find();
    return *chosen;
}

void SoundOutput::replace(SoundOutput* output) {
    const std::lock_guard guard(choosing);
    chosen = output;
}

void SoundOutput::add(const std::shared_ptr<SoundSource>& source) {
    {
        const std::lock_guard guard(lock);
        sources.push_back(source);
    }
    // The lock is free again here, so `wake` may call `mixed`.
    wake();
}

qint64 SoundOutput::mixed() const {
    const std::lock_guard guard(lock);
    return position;
}

bool SoundOutput::mix(float* samples, int count) {
    std::vector<std::shared_ptr<SoundSource>> playing;
    qint64 from = 0;
    {
        const std::lock_guard guard(lock);
        // Sources work on a copy, without the lock, so `add` need not wait for them and none is
        // destroyed in the middle.
        playing = sources;
        from = position;
        position += count;
    }
    const std::size_t size = std::size_t(count) * std::size_t(format.channels);
    std::fill_n(samples, size, 0.0f);
    std::vector<std::shared_ptr<SoundSource>> ended;
    for (const std::shared_ptr<SoundSource>& source : playing) {
        if (!source->addTo(samples, count, from)) ended.push_back(source);
    }
    std::transform(samples, samples + size, samples, [](float sample) { return std::clamp(sample, -1.0f, 1.0f); });
    if (!ended.empty()) {
        const std::lock_guard guard(lock);
        // Removed one by one, as others may have been added in the meantime.
        std::erase_if(sources,
                      [&](const auto& source) { return std::find(ended.begin(), ended.end(), source) != ended.end(); });
    }
    return !playing.empty();
}
