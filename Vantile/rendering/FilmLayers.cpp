#include "Vantile/rendering/FilmLayers.h"

#include "PellamFoundation/media/Assets.h"
#include "Vantile/document/PageComposition.h"
#include "composition/ClipTransitionInstruction.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/media/AVAsset.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// What lies beyond the page is not seen, unless the clip is turned.
CGPath shapeOn(const CGRect& page, const ClipTransitionInstruction::Layer& clip) {
    constexpr double noticeable = 1e-6;
    const CGAffineTransform& t = clip.transform;
    const auto isNothing = [](double one, double other) { return std::fabs(one) + std::fabs(other) < noticeable; };
    const CGPath shape = clip.shape();
    if (!isNothing(t.b, t.c) && !isNothing(t.a, t.d)) return shape;
    const CGRect seen = shape.boundingBox().intersection(page);
    return seen.isNull() || seen.isEmpty() ? CGPath() : CGPath::rect(seen);
}

} // namespace

CGSize filmSize(double pageRatio, const Ref<AVURLAsset>& film) {
    const CGSize size = film ? videoSize(*film) : CGSize{1080, 1080};
    const double longest = std::max(size.width, size.height);
    return pageRatio >= 1 ? CGSize{longest, longest / pageRatio} : CGSize{longest * pageRatio, longest};
}

Ref<CALayer> clipOutline(const ClipInstructions& clips, const CGRect& page, const UIColor& color, double width) {
    const auto outline = make<CAShapeLayer>();
    outline->setFillColor(color);
    outline->setStrokeColor(color);
    outline->setStroke({.lineWidth = 2 * width, .join = LineJoin::round});

    CAKeyframeAnimation places(u"path"_s);
    for (const auto& instruction : clips.instructions) {
        CGPath shape;
        for (const auto& clip : instruction->layers())
            shape.append(shapeOn(page, clip));
        places.values.push_back(shape);
        places.keyTimes.push_back(instruction->timeRange().start.seconds());
        places.duration = instruction->timeRange().end().seconds();
    }
    if (places.values.empty()) return outline;
    for (double& time : places.keyTimes)
        time /= places.duration;
    outline->setPath(std::get<CGPath>(places.values.front()));
    places.calculationMode = CAAnimationCalculationMode::discrete;
    places.beginTime = AVCoreAnimationBeginTimeAtZero;
    places.fillMode = CAMediaTimingFillMode::both;
    places.isRemovedOnCompletion = false;
    outline->add(places, u"places"_s);
    return outline;
}
