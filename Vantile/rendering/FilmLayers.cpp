/*
 * Works out the size of a film in the shape of its page, and builds the animated outline of its
 * clips. `clipOutline` turns each instruction into key frames for two animations on one shape
 * layer, the path and the fill colour, which share their key times. Those are fractions of the end
 * of the last instruction, so the instructions have to be in order of time.
 */
#include "Vantile/rendering/FilmLayers.h"

#include "PellamFoundation/media/Assets.h"
#include "Vantile/document/PageComposition.h"
#include "composition/ClipTransitionInstruction.h"
#include "composition/renderClipTransition.h"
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
    // Unturned clips have b and c near zero, quarter turns a and d. Both keep their edges parallel
    // to the page, so the bounding box can be cut to it; at other angles the shape stays whole.
    if (!isNothing(t.b, t.c) && !isNothing(t.a, t.d)) return shape;
    const CGRect seen = shape.boundingBox().intersection(page);
    return seen.isNull() || seen.isEmpty() ? CGPath() : CGPath::rect(seen);
}

} // namespace

CGSize filmSize(double pageRatio, const Ref<AVURLAsset>& film) {
    const CGSize size = film ? videoSize(*film) : CGSize{1080, 1080};
    const double longest = std::max(size.width, size.height);
    // A film of 1920 by 1080 gives 960 by 1920 for a page ratio of 0.5, and 1920 by 960 for 2.
    return pageRatio >= 1 ? CGSize{longest, longest / pageRatio} : CGSize{longest * pageRatio, longest};
}

Ref<CALayer> clipOutline(const ClipInstructions& clips, const CGRect& page, const UIColor& color, double width) {
    const auto outline = make<CAShapeLayer>();
    outline->setFillColor(color);
    outline->setStrokeColor(color);
    // A stroke lies half on each side of its path, so twice the width is needed to reach that far
    // outward.
    outline->setStroke({.lineWidth = 2 * width, .join = LineJoin::round});

    if (clips.instructions.empty()) return outline;
    CAKeyframeAnimation places(u"path"_s), fills(u"fillColor"_s);
    places.duration = fills.duration = clips.instructions.back()->timeRange().end().seconds();
    // The fill switches at its key times without blending, while the path moves on between them.
    fills.calculationMode = CAAnimationCalculationMode::discrete;
    const auto add = [&](double time, const CGPath& shape, const UIColor& fill) {
        places.keyTimes.push_back(time / places.duration);
        places.values.push_back(shape);
        // Each function shapes the way from its key to the next, so a slide can replace the latest
        // one for its own stretch.
        places.timingFunctions.push_back(CAMediaTimingFunction::linear());
        fills.values.push_back(fill);
    };
    for (const auto& instruction : clips.instructions) {
        const double start = instruction->timeRange().start.seconds(), end = instruction->timeRange().end().seconds();
        const auto& transition = instruction->transition();
        CGPath leaving, entering;
        for (const auto& clip : instruction->layers())
            (transition && clip.trackID == transition->toTrackID ? entering : leaving).append(shapeOn(page, clip));
        if (!transition) {
            add(start, leaving, color);
            add(end, leaving, color);
            continue;
        }
        // Now the clips don't cover all of their places, so there is only a rim. It slides with them, or else goes over
        // to the next one in the middle.
        const CGPoint way = slideOf(transition->type);
        if (way == CGPoint()) {
            // Between seconds 4 and 6 the first shape stays until 5. Two keys at that same moment
            // then swap the shapes without a morph.
            const double middle = (start + end) / 2;
            add(start, leaving, UIColor::clear());
            add(middle, leaving, UIColor::clear());
            add(middle, entering, UIColor::clear());
            add(end, entering, UIColor::clear());
            continue;
        }
        const double x = way.x * page.width(), y = way.y * page.height();
        // With a way of −1 across a page 1000 wide, the leaving clips end at −1000 and the
        // entering ones start at +1000. Both paths list the leaving clips first, so that their
        // points match when one path turns into the other.
        CGPath first = leaving, last = leaving.applying(CGAffineTransform::translation(x, y));
        first.append(entering.applying(CGAffineTransform::translation(-x, -y)));
        last.append(entering);
        add(start, first, UIColor::clear());
        // As the pictures do.
        places.timingFunctions.back() = {1.0 / 3, 0, 2.0 / 3, 1};
        add(end, last, UIColor::clear());
    }
    fills.keyTimes = places.keyTimes;
    outline->setPath(std::get<CGPath>(places.values.front()));
    for (CAKeyframeAnimation* animation : {&places, &fills}) {
        // A begin time of plain 0 would be taken by Core Animation as the current time.
        animation->beginTime = AVCoreAnimationBeginTimeAtZero;
        animation->fillMode = CAMediaTimingFillMode::both;
        animation->isRemovedOnCompletion = false;
        outline->add(*animation, animation->keyPath());
    }
    return outline;
}
