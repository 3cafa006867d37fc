#include "Vantile/collage/CollageFilm.h"

#include "PellamFoundation/media/Assets.h"
#include "Vantile/collage/CollageCanvasView.h"
#include "Vantile/collage/CollageContainerView.h"
#include "Vantile/collage/CollageMediaItemView.h"
#include "Vantile/collage/CollageMediaView.h"
#include "Vantile/items/CollageInfo.h"
#include "platform/graphics/CGImage.h"
#include "platform/layers/draw.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"
#include "platform/media/CVPixelBuffer.h"

#include <QTransform>

#include <algorithm>
#include <cmath>

namespace {

// Where a film runs in the collage.
struct FilmCell {
    CMPersistentTrackID track;
    QString slot;
    // From the stored picture to the upright one.
    CGAffineTransform turn;
    // How large a pixel of the film becomes.
    double scale;
};

// The collage at all times: the same canvas, with other pictures in its films.
class CollageInstruction final : public AVVideoCompositionInstruction {
public:
    CollageInstruction(CMTime duration, LayerTree canvas, std::vector<FilmCell> cells)
        : canvas(std::move(canvas))
        , cells(std::move(cells))
        , duration(duration) {}

    CMTimeRange timeRange() const override { return {CMTime::zero, duration}; }
    std::vector<CMPersistentTrackID> requiredSourceTrackIDs() const override {
        std::vector<CMPersistentTrackID> tracks;
        for (const FilmCell& cell : cells)
            tracks.push_back(cell.track);
        return tracks;
    }

    const LayerTree canvas;
    const std::vector<FilmCell> cells;

private:
    const CMTime duration;
};

Ref<CGImage> upright(const Ref<CGImage>& picture, const CGAffineTransform& turn) {
    if (turn.a == 1 && turn.d == 1) return picture;
    return make<CGImage>(picture->pixels().transformed(QTransform(turn.a, turn.b, turn.c, turn.d, 0, 0)));
}

class CollageCompositor final : public AVVideoCompositing {
public:
    void startVideoCompositionRequest(const Ref<AVAsynchronousVideoCompositionRequest>& request) override {
        const auto collage = as<CollageInstruction>(request->videoCompositionInstruction());
        Slots films;
        for (const FilmCell& cell : collage->cells) {
            if (const auto frame = request->sourceFrame(cell.track, cell.scale))
                films[cell.slot] = upright(frame->image(), cell.turn);
        }
        const Ref<CVPixelBuffer> buffer = request->renderContext()->newPixelBuffer();
        const CGRect canvas = collage->canvas.root->values.bounds;
        // Sides are whole numbers of pixels: rather a part of one is cut off than left empty.
        const double scale = std::max(buffer->width() / canvas.width(), buffer->height() / canvas.height());
        QImage picture(buffer->addressForOverwriting(), buffer->width(), buffer->height(), buffer->bytesPerRow(),
                       QImage::Format_ARGB32_Premultiplied);
        draw(collage->canvas, 0, picture, scale, canvas, films);
        request->finish(buffer);
    }
};

// The chosen part, as far as the film goes.
CMTimeRange shownPart(const CollageInfoItem& item) {
    const CMTimeRange all{CMTime::zero, videoDuration(*item.asset)};
    const CMTimeRange part = item.timeRange ? item.timeRange->intersection(all) : all;
    return part.duration > CMTime::zero ? part : all;
}

// Then the last picture, until `end`.
void play(const CMTimeRange& part, const AVAssetTrack& film, CMTime end, AVMutableCompositionTrack& track) {
    track.insertTimeRange(part, film, CMTime::zero);
    const CMTime moment = std::min(CMTime(1, 1000), part.duration), rest = end - part.duration;
    if (rest <= moment) return;
    track.insertTimeRange({part.end() - moment, moment}, film, part.duration);
    track.scaleTimeRange({part.duration, moment}, rest);
}

double scaleOf(const CollageMediaItemView& view, CGSize pixels) {
    const CGSize room = view.bounds().size;
    const CGAffineTransform t = view.transform();
    return std::min(room.width / pixels.width, room.height / pixels.height) * std::hypot(t.a, t.b);
}

} // namespace

CollageFilm::CollageFilm(CollageCanvasView& canvas, CGSize size, int framesPerSecond)
    : films(make<AVMutableComposition>())
    , pictures(make<AVMutableVideoComposition>()) {
    std::vector<Ref<CollageMediaItemView>> shown;
    CMTime duration = CMTime::zero;
    for (const auto& cell : canvas.containers) {
        const auto& view = cell->mediaView;
        if (!view->isVideo() || view->media()->asset->tracks(AVMediaType::video).empty()) continue;
        shown.push_back(view);
        duration = std::max(duration, shownPart(*view->media()).duration);
    }

    const double pixelsPerPoint = size.width / canvas.bounds().width();
    std::vector<FilmCell> cells;
    for (const auto& view : shown) {
        const auto source = view->media()->asset->tracks(AVMediaType::video).front();
        const auto track = films->addMutableTrack(AVMediaType::video);
        play(shownPart(*view->media()), *source, duration, *track);
        cells.push_back({.track = track->trackID(),
                         .slot = QStringLiteral("cell %1").arg(track->trackID()),
                         .turn = source->preferredTransform(),
                         .scale = scaleOf(*view, view->media()->mediaSize()) * pixelsPerPoint});
        view->mediaView->videoView->playerLayer->setSlot(cells.back().slot);
    }
    pictures->renderSize = size;
    pictures->frameDuration = {1, framesPerSecond};
    pictures->instructions = {make<CollageInstruction>(duration, canvas.result(), cells)};
    pictures->customVideoCompositorClass = [] { return make<CollageCompositor>(); };
}
