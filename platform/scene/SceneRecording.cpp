#include "platform/scene/SceneRecording.h"

#include "platform/foundation/CADisplayLink.h"
#include "platform/foundation/Clock.h"
#include "platform/layers/draw.h"
#include "platform/media/AVAssetWriter.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/scene/ARSCNView.h"

#include <algorithm>
#include <atomic>

namespace {

constexpr double frameRate = 30;
// Drawn later than this, a picture would only hold up the next.
constexpr int mostWaiting = 3;

CMTime filmTime(double seconds) {
    return CMTime::fromSeconds(seconds, 600);
}

} // namespace

struct SceneRecording::Film {
    Film(const QUrl& url, QSize size)
        : size(size)
        , writer(make<AVAssetWriter>(url, size)) {}

    const QSize size;
    const Ref<AVAssetWriter> writer;
    const DispatchQueue queue{"scene.recording", QualityOfService::userInitiated};
    std::atomic<int> waiting = 0;
    LayerTree latest;
};

SceneRecording::SceneRecording(const Ref<ARSCNView>& view, const QUrl& url, QSize size)
    : url(url)
    , view(view)
    , film(std::make_shared<Film>(url, size))
    , link(make<CADisplayLink>(weakly(this, [](SceneRecording& self, const CADisplayLink&) { self.takePicture(); }))) {
    if (!film->writer->startWriting()) throw film->writer->error().value();
    begin = Clock::current().mediaTime();
    takePicture();
}

SceneRecording::~SceneRecording() {
    link->invalidate();
}

double SceneRecording::elapsed() const {
    return Clock::current().mediaTime() - begin;
}

void SceneRecording::takePicture() {
    const bool isDue = lastPicture < 0 || elapsed() >= lastPicture + 0.9 / frameRate;
    if (isDue && film->waiting < mostWaiting) addPicture();
}

void SceneRecording::addPicture() {
    const double time = elapsed();
    const LayerTree tree = view->scene();
    if (tree == film->latest || time <= lastPicture) return;
    film->latest = tree;
    lastPicture = time;
    ++film->waiting;
    const CGSize shown = view->bounds().size;
    film->queue.async([film = film, tree, time, shown] {
        const double width = film->size.width(), height = film->size.height();
        const double scale = std::max(width / shown.width, height / shown.height);
        const CGSize part{width / scale, height / scale};
        QImage picture(film->size, QImage::Format_ARGB32_Premultiplied);
        draw(tree, 0, picture, scale,
             {(shown.width - part.width) / 2, (shown.height - part.height) / 2, part.width, part.height});
        film->writer->append(make<CVPixelBuffer>(std::move(picture)), filmTime(time));
        --film->waiting;
    });
}

Task<> SceneRecording::finish() {
    const Ref<SceneRecording> self(this);
    link->invalidate();
    if (!std::exchange(isFinished, true)) {
        // It ends with what is seen now.
        addPicture();
        const double end = std::max(elapsed(), lastPicture + 1 / frameRate);
        co_await continuation<void>([&](const Continuation<void>& written) {
            film->queue.async([film = film, end, written] {
                film->writer->endSession(filmTime(end));
                film->writer->finishWriting([written] { written.resume(); });
            });
        });
    }
    if (film->writer->status() != AVAssetWriterStatus::completed) throw film->writer->error().value();
}
