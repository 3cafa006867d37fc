#include "platform/media/AVAssetImageGenerator.h"

#include "platform/foundation/ThreadPool.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVError.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/FrameRenderer.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <limits>
#include <mutex>
#include <new>
#include <thread>
#include <utility>

namespace {

// In seconds. A strip may always be so inexact.
constexpr double leastLeeway = 1;

// Where the times lie further apart than keyframes, each has one that is nearest to no other.
double leewayAt(const std::vector<CMTime>& sorted, std::size_t index) {
    double distance = std::numeric_limits<double>::infinity();
    if (index > 0) distance = std::min(distance, (sorted[index] - sorted[index - 1]).seconds());
    if (index + 1 < sorted.size()) distance = std::min(distance, (sorted[index + 1] - sorted[index]).seconds());
    return std::isfinite(distance) ? std::max(distance / 2, leastLeeway) : leastLeeway;
}

// Each run holds a decoder with its pictures. More of them than cores would only keep the main loop from processor and
// memory. For what somebody waits for there is a place more.
class Runs {
public:
    static Runs& shared() {
        static Runs& only = *new Runs;
        return only;
    }

    void add(bool isUrgent, std::function<void()> run) {
        const std::lock_guard guard(lock);
        (isUrgent ? urgent : others).push_back(std::move(run));
        if (threads >= ThreadPool::coreCount() + int(isUrgent)) return;
        ++threads;
        std::thread([this] { work(); }).detach();
    }

private:
    void work() {
        std::unique_lock guard(lock);
        while (!urgent.empty() || (!others.empty() && threads <= ThreadPool::coreCount())) {
            auto& next = urgent.empty() ? others : urgent;
            std::function<void()> run = std::move(next.front());
            next.pop_front();
            guard.unlock();
            std::exchange(run, nullptr)();
            guard.lock();
        }
        --threads;
    }

    std::mutex lock;
    std::deque<std::function<void()>> urgent, others;
    int threads = 0;
};

} // namespace

// A copy of the film, with the generator's settings of the moment.
struct AVAssetImageGenerator::Film {
    Film(const AVAsset& asset, const Ref<AVMutableVideoComposition>& composition, const FrameRenderer::Options& options)
        : last(std::max(asset.duration() - CMTime(1, 1000), CMTime::zero))
        , renderer(asset, composition, options)
        , composer(renderer) {}

    // The last picture stands for all later times.
    Ref<CGImage> picture(CMTime time, double leeway) {
        const FrameRenderer::Sources sources = renderer.read(std::clamp(time, CMTime::zero, last), leeway);
        if (sources.frames.empty() && !sources.instruction) throw AVError::make(AVError::noImageAtTime);
        return composer.compose(sources)->image();
    }

    const CMTime last;
    FrameRenderer renderer;
    const FrameRenderer::Composer composer;
};

AVAssetImageGenerator::AVAssetImageGenerator(const Ref<AVAsset>& asset)
    : asset_(asset) {}

bool AVAssetImageGenerator::isExact() const {
    return !requestedTimeToleranceBefore.isPositiveInfinity() || !requestedTimeToleranceAfter.isPositiveInfinity();
}

std::unique_ptr<AVAssetImageGenerator::Film> AVAssetImageGenerator::film() const {
    FrameRenderer::Options options{.pixels = {}, .decodingThreads = 1, .isUpright = appliesPreferredTrackTransform};
    const CGSize full = FrameRenderer::size(*asset_, videoComposition, options.isUpright);
    const double fitting = std::min({maximumSize.width > 0 ? maximumSize.width / full.width : 1,
                                     maximumSize.height > 0 ? maximumSize.height / full.height : 1, 1.0});
    const auto side = [&](double length) { return std::max(int(std::lround(length * fitting)), 1); };
    if (full.width > 0 && full.height > 0) options.pixels = {side(full.width), side(full.height)};
    return std::make_unique<Film>(*asset_, videoComposition, options);
}

Ref<CGImage> AVAssetImageGenerator::copyCGImage(CMTime time) const {
    return film()->picture(time, isExact() ? 0 : leastLeeway);
}

void AVAssetImageGenerator::generateCGImagesAsynchronously(const std::vector<CMTime>& times, Handler handler) {
    std::vector<CMTime> sorted = times;
    std::sort(sorted.begin(), sorted.end());
    // Whoever wants a single picture waits for it.
    const bool hurries = isUrgent || sorted.size() == 1;
    Runs::shared().add(hurries, [self = Ref(this), begun = cancellations.load(), isExact = isExact(),
                                 sorted = std::move(sorted), film = std::shared_ptr(film()),
                                 handler = std::move(handler)] {
        using Result = AVAssetImageGeneratorResult;
        for (std::size_t i = 0; i < sorted.size(); ++i) {
            const auto fail = [&](Result result, const Error& error) { handler(sorted[i], nullptr, result, error); };
            if (self->cancellations != begun) {
                fail(Result::cancelled, AVError::make(AVError::operationCancelled));
                continue;
            }
            Ref<CGImage> image;
            try {
                image = film->picture(sorted[i], isExact ? 0 : leewayAt(sorted, i));
            } catch (const Error& error) {
                fail(Result::failed, error);
                continue;
            } catch (const std::bad_alloc&) {
                fail(Result::failed, AVError::make(AVError::unknown, "out of memory"));
                continue;
            }
            handler(sorted[i], image, Result::succeeded, {});
        }
    });
}

void AVAssetImageGenerator::cancelAllCGImageGeneration() {
    ++cancellations;
}
