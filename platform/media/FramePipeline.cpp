#include "platform/media/FramePipeline.h"

#include "platform/foundation/ThreadPool.h"
#include "platform/foundation/inParallel.h"
#include "platform/media/VideoEncoder.h"

#include <condition_variable>
#include <exception>
#include <map>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

struct FramePipeline::State {
    State(FrameRenderer& renderer, CMTime start, CMTime interval, qint64 count, int workers)
        : renderer(renderer)
        , start(start)
        , interval(interval)
        , count(count)
        , workers(renderer.isMadeInOrder() ? 1 : workers)
        , ahead(2 * workers + 4)
        , frames(renderer.pixels()) {}

    // The number of the next picture, as soon as there is room for it. Negative when there is nothing left to do.
    qint64 begin() {
        std::unique_lock guard(lock);
        changed.wait(guard, [&] { return isStopped || begun == count || begun < handedOn + ahead; });
        return isStopped || begun == count ? -1 : begun++;
    }

    void work() {
        std::optional<AmongMany> alone;
        if (workers >= ThreadPool::coreCount()) alone.emplace();
        try {
            const FrameRenderer::Composer composer(renderer);
            for (;;) {
                std::unique_lock inOrder(reading);
                const qint64 number = begin();
                if (number < 0) return;
                const FrameRenderer::Sources sources =
                    renderer.read(start + CMTime(interval.value * number, interval.timescale));
                inOrder.unlock();

                ffmpeg::Frame frame = composer.compose(sources, frames);
                const std::lock_guard guard(lock);
                finished[number] = std::move(frame);
                changed.notify_all();
            }
        } catch (...) {
            const std::lock_guard guard(lock);
            if (!error) error = std::current_exception();
            isStopped = true;
            changed.notify_all();
        }
    }

    FrameRenderer& renderer;
    const CMTime start, interval;
    const qint64 count;
    const int workers, ahead;
    const EncoderFrames frames;

    std::mutex reading;
    std::mutex lock;
    std::condition_variable changed;
    std::map<qint64, ffmpeg::Frame> finished;
    qint64 begun = 0, handedOn = 0;
    std::exception_ptr error;
    bool isStopped = false;
    std::vector<std::thread> threads;
};

FramePipeline::FramePipeline(FrameRenderer& renderer, CMTime start, CMTime interval, qint64 count, int workers)
    : state(std::make_unique<State>(renderer, start, interval, count, workers)) {
    for (int i = 0; i < state->workers; ++i)
        state->threads.emplace_back([state = state.get()] { state->work(); });
}

FramePipeline::~FramePipeline() {
    {
        const std::lock_guard guard(state->lock);
        state->isStopped = true;
        state->changed.notify_all();
    }
    for (std::thread& thread : state->threads)
        thread.join();
}

ffmpeg::Frame FramePipeline::next() {
    std::unique_lock guard(state->lock);
    if (state->handedOn == state->count) return nullptr;
    state->changed.wait(guard, [&] { return state->error || state->finished.contains(state->handedOn); });
    if (state->error) std::rethrow_exception(state->error);
    ffmpeg::Frame frame = std::move(state->finished.extract(state->handedOn).mapped());
    ++state->handedOn;
    state->changed.notify_all();
    return frame;
}
