#include "Vantile/collage/CollageExportVideoService.h"

#include "PellamFoundation/Rects.h"
#include "PellamFoundation/media/Assets.h"
#include "Vantile/collage/CollageCanvasView.h"
#include "Vantile/collage/CollageContainerView.h"
#include "Vantile/collage/CollageMaskEffect.h"
#include "Vantile/collage/CollageMediaItemView.h"
#include "Vantile/items/CollageInfo.h"
#include "composition/AVAssetTrackResource.h"
#include "composition/CompositionGenerator.h"
#include "composition/ImageOverlayItem.h"
#include "composition/ImageResource.h"
#include "composition/TrackItem.h"
#include "platform/filters/CIImage.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerTree.h"
#include "platform/media/AVAsset.h"

#include <algorithm>
#include <cmath>

namespace {

// A canvas that is shown at another size.
struct Stage {
    const CollageCanvasView& canvas;
    const CGSize size;

    CGSize view() const { return canvas.bounds().size; }
    double scale() const { return size.width / view().width; }

    // Two soft edges that only meet would let the ground through. As on the canvas.
    static constexpr double overlap = 1;

    // White where the cell is.
    Ref<CIImage> maskOf(const CollageContainerView& cell) const {
        const CGPath& path = cell.currentBezierPath();
        const CGRect reach = path.boundingBox().insetBy(-overlap / 2, -overlap / 2);
        const CGRect box = scaled(reach, scale(), scale()).integral().intersection({{}, size});
        QImage mask(int(box.width()), int(box.height()), QImage::Format_Grayscale8);
        mask.fill(Qt::black);
        {
            CGContext context(mask);
            context.translateBy(-box.minX(), -box.minY());
            context.scaleBy(scale(), scale());
            context.clip(CGPath::roundedRect({{}, view()}, canvas.layer()->cornerRadius()));
            context.fill(path, UIColor::white());
            context.stroke(path, UIColor::white(), {.lineWidth = overlap});
        }
        return make<CIImage>(make<CGImage>(mask))->transformed(CGAffineTransform::translation(box.minX(), box.minY()));
    }

    // As the film lies in its cell.
    Ref<VideoConfiguration> placeOf(const CollageContainerView& cell) const {
        const CollageMediaItemView& film = *cell.mediaView;
        const CGRect whole = aspectFitRect({{}, view()}, videoNaturalRatio(*film.media()->asset));
        const CGPoint middle = cell.mediaContainer->frame().origin + film.center();
        // One that just fills its cell has soft edges, too.
        const double shown =
            std::hypot(film.transform().a, film.transform().b) * std::min(whole.width(), whole.height());
        const double growth = 1 + 2 * overlap / std::max(shown, 1.0);
        const auto place = make<VideoConfiguration>();
        place->contentMode = BaseContentMode::custom;
        place->frame = scaled(centered(scaled(whole, growth, growth), middle), scale(), scale());
        place->transform = film.transform();
        place->videoViewSize = view();
        place->configurations = {make<CollageMaskEffect>(maskOf(cell))};
        return place;
    }
};

// The chosen part, as far as the film goes.
CMTimeRange shownPart(const CollageInfoItem& film) {
    const CMTimeRange all{CMTime::zero, videoDuration(*film.asset)};
    const CMTimeRange part = film.timeRange ? film.timeRange->intersection(all) : all;
    return part.duration > CMTime::zero ? part : all;
}

Ref<TrackItem> play(const Ref<AVURLAsset>& film, const CMTimeRange& part, const Ref<VideoConfiguration>& place) {
    const auto resource = make<AVAssetTrackResource>(film);
    resource->selectedTimeRange = part;
    const auto item = make<TrackItem>(resource);
    item->videoConfiguration = place;
    return item;
}

} // namespace

Task<Ref<CompositionGenerator>> CollageExportVideoService::makeFilm(CollageCanvasView& canvas, CGSize size,
                                                                    int framesPerSecond) {
    const auto timeline = make<Timeline>();
    timeline->renderSize = size;
    std::vector<const CollageContainerView*> cells;
    CMTime end = CMTime::zero;
    for (const auto& cell : canvas.containers) {
        const Ref<CollageInfoItem>& media = cell->mediaView->media();
        if (!cell->mediaView->isVideo() || media->asset->tracks(AVMediaType::video).empty()) continue;
        cells.push_back(cell.get());
        end = std::max(end, shownPart(*media).duration);
    }
    for (const CollageContainerView* cell : cells) {
        const Ref<AVURLAsset>& film = cell->mediaView->media()->asset;
        const CMTimeRange part = shownPart(*cell->mediaView->media());
        const Ref<VideoConfiguration> place = Stage{canvas, size}.placeOf(*cell);
        const auto playing = play(film, part, place);
        timeline->overlays.push_back(playing);
        // All sounds together.
        timeline->audios.push_back(playing);
        const CMTime moment = std::min(CMTime(1, 1000), part.duration), rest = end - part.duration;
        if (rest <= moment) continue;
        const auto last = play(film, {part.end() - moment, moment}, place);
        last->startTime = part.duration;
        last->setDuration(rest);
        timeline->overlays.push_back(last);
    }

    // All that stands still is one picture, with holes for the films.
    const Ref<UIImage> still = co_await onPool([tree = canvas.result(CollageCanvasView::Films::hidden),
                                                width = size.width] { return renderCollage(tree, width); });
    const auto above = make<ImageOverlayItem>(make<ImageResource>(make<CIImage>(still->cgImage()), end));
    above->videoConfiguration->frame = CGRect({}, size);
    const auto pictures = make<ImageCompositionGroupProvider>();
    pictures->imageCompositionProviders = {above};
    timeline->passingThroughVideoCompositionProvider = pictures;

    const auto generator = make<CompositionGenerator>(timeline);
    generator->compositionFrameRate = framesPerSecond;
    co_return generator;
}
