#include "platform/media/PlayerPictures.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/MainLoop.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/FrameRenderer.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <mutex>
#include <new>
#include <optional>

namespace {

constexpr int picturesAhead = 4;
// While the film runs. They decode in turn and compose side by side.
constexpr int workers = 2;

QSize shownSize(CGSize size, double longestSide) {
    const double scale = std::min(longestSide / std::max({size.width, size.height, 1.0}), 1.0);
    const auto side = [&](double length) { return std::max(int(std::lround(length * scale)), 1); };
    return {side(size.width), side(size.height)};
}

} // namespace

struct PlayerPictures::Film {
    Film(const AVAsset& asset, const Ref<AVMutableVideoComposition>& composition, double longestSide)
        : renderer(asset, composition, {.pixels = shownSize(FrameRenderer::size(asset, composition), longestSide)})
        , interval((composition ? composition : make<AVMutableVideoComposition>(asset))->frameDuration)
        , last(CMTime::positiveInfinity) {
        if (!interval.isNumeric() || interval <= CMTime::zero) interval = {1, 30};
        // Sound is often a little longer than the pictures, of which the last one then stays.
        if (composition && composition->customVideoCompositorClass) return;
        last = CMTime::zero;
        for (const Ref<AVAssetTrack>& track : asset.tracks(AVMediaType::video))
            last = std::max(last, track->timeRange().end());
    }

    qint64 numberAt(CMTime time) const { return qint64(std::floor(time.seconds() / interval.seconds() + 1e-6)); }
    CMTime timeOf(qint64 number) const { return {interval.value * number, interval.timescale}; }

    std::unique_ptr<FrameRenderer::Composer> takeComposer() {
        const std::lock_guard guard(lock);
        if (composers.empty()) return std::make_unique<FrameRenderer::Composer>(renderer);
        std::unique_ptr<FrameRenderer::Composer> composer = std::move(composers.back());
        composers.pop_back();
        return composer;
    }

    void giveBack(std::unique_ptr<FrameRenderer::Composer> composer) {
        const std::lock_guard guard(lock);
        composers.push_back(std::move(composer));
    }

    FrameRenderer renderer;
    CMTime interval;
    CMTime last;

private:
    std::mutex lock;
    std::vector<std::unique_ptr<FrameRenderer::Composer>> composers;
};

struct PlayerPictures::Work : std::enable_shared_from_this<Work> {
    // One picture to be made.
    struct Job {
        std::shared_ptr<Film> film;
        std::shared_ptr<Film> former;
        CMTime time;
        // One of the two counts.
        std::optional<int> request;
        qint64 number = 0;
    };

    // Called with the lock held, after everything that may give work.
    void callWorkers() {
        while (running < (isRunning && !film->renderer.isMadeInOrder() ? workers : 1) && hasWork()) {
            ++running;
            DispatchQueue::global(QualityOfService::userInteractive).async([self = shared_from_this()] {
                while (self->makeOne()) {
                }
            });
        }
    }

    bool hasWork() const { return wanted || (isRunning && following < film->numberAt(now) + picturesAhead); }

    std::optional<Job> begin() {
        const std::lock_guard guard(lock);
        if (isOver || !hasWork()) {
            --running;
            return std::nullopt;
        }
        Job job{.film = film, .former = std::exchange(former, nullptr), .time = {}, .request = {}};
        if (wanted) {
            job.time = *std::exchange(wanted, std::nullopt);
            job.request = requests;
        } else {
            following = std::max(following, film->numberAt(now));
            job.number = following++;
            job.time = film->timeOf(job.number);
        }
        return job;
    }

    bool makeOne() {
        std::unique_lock inOrder(reading, std::try_to_lock);
        if (!inOrder) {
            const ThreadPool::Blocking blocking;
            inOrder.lock();
        }
        const std::optional<Job> job = begin();
        if (!job) return false;
        Ref<CGImage> picture;
        try {
            if (job->former) job->film->renderer.takeFiles(job->former->renderer);
            const FrameRenderer::Sources sources = job->film->renderer.read(std::min(job->time, job->film->last));
            inOrder.unlock();
            std::unique_ptr<FrameRenderer::Composer> composer = job->film->takeComposer();
            picture = composer->compose(sources)->image();
            job->film->giveBack(std::move(composer));
        } catch (const Error&) {
            // What was shown before stays.
        } catch (const std::bad_alloc&) {
        }
        finish(*job, picture);
        return true;
    }

    void finish(const Job& job, const Ref<CGImage>& picture) {
        if (job.request) {
            MainLoop::post([self = shared_from_this(), picture, request = *job.request] {
                if (self->isOver || request <= self->delivered) return;
                self->delivered = request;
                // It may end the player.
                const Deliver deliver = self->deliver;
                deliver(picture, request == self->requests);
            });
            return;
        }
        const std::lock_guard guard(lock);
        if (job.film == film && picture) ready[job.number] = picture;
    }

    std::mutex reading;

    std::mutex lock;
    std::shared_ptr<Film> film;
    // Has the files open that `film` will go on with.
    std::shared_ptr<Film> former;
    int running = 0;
    bool isOver = false;

    std::optional<CMTime> wanted;
    int requests = 0;

    bool isRunning = false;
    CMTime now = CMTime::zero;
    qint64 following = 0;
    std::map<qint64, Ref<CGImage>> ready;

    // Main thread only.
    Deliver deliver;
    int delivered = 0;
};

PlayerPictures::PlayerPictures(const AVAsset& asset, const Ref<AVMutableVideoComposition>& composition,
                               double longestSide, Deliver deliver)
    : work(std::make_shared<Work>()) {
    work->film = std::make_shared<Film>(asset, composition, longestSide);
    work->deliver = std::move(deliver);
}

PlayerPictures::~PlayerPictures() {
    const std::lock_guard guard(work->lock);
    work->isOver = true;
    work->deliver = nullptr;
}

void PlayerPictures::setFilm(const AVAsset& asset, const Ref<AVMutableVideoComposition>& composition,
                             double longestSide) {
    const auto film = std::make_shared<Film>(asset, composition, longestSide);
    const std::lock_guard guard(work->lock);
    if (!work->former) work->former = work->film;
    work->film = film;
    work->ready.clear();
    work->following = film->numberAt(work->now);
}

void PlayerPictures::request(CMTime time) {
    const std::lock_guard guard(work->lock);
    work->wanted = time;
    ++work->requests;
    work->isRunning = false;
    work->now = time;
    work->ready.clear();
    work->following = work->film->numberAt(time) + 1;
    work->callWorkers();
}

Ref<CGImage> PlayerPictures::next(CMTime time) {
    const std::lock_guard guard(work->lock);
    work->isRunning = true;
    work->now = time;
    Ref<CGImage> newest;
    for (auto due = work->ready.begin(); due != work->ready.end() && due->first <= work->film->numberAt(time);
         due = work->ready.erase(due))
        newest = due->second;
    work->callWorkers();
    return newest;
}

void PlayerPictures::rest() {
    const std::lock_guard guard(work->lock);
    work->isRunning = false;
}
