/*
 * Boils steps down to digests and rectangles, so that two scenes can be compared and no more than
 * needed is painted. Digests grow from the inside out: sealing a step takes in its ink, and a
 * group as ink brings the stored digests of its own steps. The steps of a group must therefore be
 * sealed before the step that holds the group, and later changes to either go unnoticed. The
 * needed area is found from front to back, as glass asks for more of what lies behind it; the
 * difference is found from back to front, as glass shows what changed below it.
 */
#include "platform/layers/Scene.h"

#include "platform/graphics/Blur.h"

#include <algorithm>

namespace {

// An empty rectangle must stay empty: a default QRect grown by 5 would turn into one of 10 x 10
// pixels.
QRect grown(const QRect& rect, int reach) {
    return rect.isEmpty() ? rect : rect.adjusted(-reach, -reach, reach, reach);
}

void add(Digest& digest, const QTransform& t) {
    for (const double value : {t.m11(), t.m12(), t.m13(), t.m21(), t.m22(), t.m23(), t.m31(), t.m32(), t.m33()})
        digest.add(value);
}

void add(Digest& digest, const QRect& rect) {
    for (const int edge : {rect.left(), rect.top(), rect.right(), rect.bottom()})
        digest.add(edge);
}

void add(Digest& digest, const std::vector<PixelFilter>& filters) {
    for (const PixelFilter& filter : filters) {
        digest.add(filter.sigmaX);
        digest.add(filter.sigmaY);
        for (const auto& row : filter.matrix) {
            for (const double value : row)
                digest.add(value);
        }
    }
}

void add(Digest& digest, const ColorInk& ink) {
    digest.add(ink.color);
}

void add(Digest& digest, const PictureInk& ink) {
    digest.add(ink.image->key());
    add(digest, ink.toPicture);
    add(digest, ink.part);
}

void add(Digest& digest, const GradientInk& ink) {
    digest.add(int(ink.gradient.type));
    for (const UIColor& color : ink.gradient.colors) {
        for (const double value : {color.red(), color.green(), color.blue(), color.alpha()})
            digest.add(value);
    }
    for (const double location : ink.gradient.locations)
        digest.add(location);
    const CGPoint start = ink.gradient.startPoint, end = ink.gradient.endPoint;
    for (const double value : {start.x, start.y, end.x, end.y, ink.bounds.minX(), ink.bounds.minY(), ink.bounds.width(),
                               ink.bounds.height()})
        digest.add(value);
    add(digest, ink.toLayer);
}

// The drawing is only a pointer, which may differ for equal content, so the digest of the content
// counts in its place.
void add(Digest& digest, const DrawingInk& ink) {
    digest.add(ink.content);
    add(digest, ink.toTarget);
}

void add(Digest& digest, const BackdropInk& ink) {
    add(digest, ink.filters);
    add(digest, ink.page);
}

void add(Digest& digest, const std::unique_ptr<SceneGroup>& group) {
    digest.add(group->digest());
}

// Mode and area are added here because the digest of a step leaves them out.
void add(Digest& digest, const std::vector<Step>& steps) {
    digest.add(steps.size());
    for (const Step& step : steps) {
        digest.add(step.digest);
        digest.add(int(step.mode));
        // Edges on whole pixels are known to the area alone.
        add(digest, step.area);
    }
}

const SceneGroup* isolatedGroup(const Step& step) {
    const auto* group = std::get_if<std::unique_ptr<SceneGroup>>(&step.ink);
    return group && (*group)->isIsolated ? group->get() : nullptr;
}

} // namespace

// Goes from the front step to the back one, so that each pane widens the area for those behind it.
// With a reach of 10, an area of 100 x 100 in the top left corner of a larger page, all under
// glass, becomes 110 x 110: the page cuts off what would stick out at the left and top.
QRect neededFor(QRect area, const std::vector<Step>& steps, const QRect& page) {
    // What glass behind glass can see grows with each pane.
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) {
        if (const auto* glass = std::get_if<BackdropInk>(&step->ink)) {
            area |= grown(step->area & area, reach(glass->filters)) & page;
        } else if (const auto* group = std::get_if<std::unique_ptr<SceneGroup>>(&step->ink);
                   group && (step->readsBelow || (*group)->isIsolated)) {
            area = neededFor(area, (*group)->steps, page);
        }
    }
    return area;
}

namespace {

// How far the glass in a step looks around itself.
int sight(const Step& step) {
    if (const auto* glass = std::get_if<BackdropInk>(&step.ink)) return reach(glass->filters);
    int result = 0;
    if (const auto* group = std::get_if<std::unique_ptr<SceneGroup>>(&step.ink)) {
        for (const Step& inner : (*group)->steps)
            result = std::max(result, sight(inner));
    }
    return result;
}

} // namespace

// The reaches add up because each filter works on the result of the one before. The larger sigma
// counts for both directions, so the result may be too wide but not too narrow.
int reach(const std::vector<PixelFilter>& filters) {
    int result = 0;
    for (const PixelFilter& filter : filters)
        result += blurSight(std::max(filter.sigmaX, filter.sigmaY));
    return result;
}

// Gradients, drawings, glass and groups count as not opaque, even where they happen to cover
// everything.
bool Step::isOpaque() const {
    if (opacity < 255 || hole || mode != CGBlendMode::normal) return false;
    if (const auto* color = std::get_if<ColorInk>(&ink)) return color->color >> 24 == 255;
    const auto* picture = std::get_if<PictureInk>(&ink);
    return picture && !picture->image->hasAlpha();
}

// Ink, outlines, hole and opacity must be final by now. Mode and area stay out of the digest, so
// whoever compares steps has to compare these as well.
void Step::seal() {
    digest = {};
    // The kind of ink goes first, so that two kinds with the same numbers still differ.
    digest.add(ink.index());
    std::visit([&](const auto& each) { add(digest, each); }, ink);
    for (const Outline* outline : outlines)
        digest.add(outline->digest());
    if (hole) digest.add(hole->digest());
    digest.add(opacity);

    readsBelow = std::holds_alternative<BackdropInk>(ink);
    if (const auto* group = std::get_if<std::unique_ptr<SceneGroup>>(&ink)) {
        const std::vector<Step>& inner = (*group)->steps;
        // Isolation ends the dependence: glass in an isolated group sees only that group, so the
        // step as a whole reads nothing from below.
        readsBelow = !(*group)->isIsolated &&
                     std::any_of(inner.begin(), inner.end(), [](const Step& step) { return step.readsBelow; });
    }
}

// Rounding moves the offset by up to half a pixel; the one extra pixel makes up for that.
QRect GroupShadow::cast(const QRect& area) const {
    return grown(area.translated(offset.toPoint()), blurReach(std::max(sigmaX, sigmaY)) + 1);
}

// The offset is rounded before it is negated, so this is exactly the opposite shift of the one in
// `cast`.
QRect GroupShadow::castInto(const QRect& area) const {
    return grown(area.translated(-offset.toPoint()), blurReach(std::max(sigmaX, sigmaY)) + 1);
}

// Keeps `area` in line with the steps, whose own areas must be set before.
void SceneGroup::setSteps(std::vector<Step> newSteps) {
    steps = std::move(newSteps);
    area = {};
    for (const Step& step : steps)
        area |= step.area;
}

// The order matters: filters spread the steps, the shadow falls from that result or from its own
// shape, and the mask cuts both at the end.
QRect SceneGroup::outputArea() const {
    QRect result = grown(area, reach(filters));
    if (shadow) result |= shadow->cast(shadow->shape ? shadow->shape->area : result);
    return mask ? result & mask->area : result;
}

Digest SceneGroup::digest() const {
    Digest result;
    add(result, steps);
    add(result, filters);
    if (shadow) {
        result.add(shadow->color);
        for (const double value : {shadow->sigmaX, shadow->sigmaY, shadow->offset.x(), shadow->offset.y()})
            result.add(value);
        if (shadow->shape) result.add(shadow->shape->digest());
    }
    if (mask) result.add(mask->digest());
    return result;
}

namespace {

// Walks both lists once, in step. From A B C to A C D, A and C find their match, B is passed over
// and D is new, so the result is the rectangle around B and D.
QRect difference(const std::vector<Step>& before, const std::vector<Step>& after) {
    // Only what changes in an isolated group has to be painted anew.
    const auto isSame = [](const Step& a, const Step& b) {
        // Two isolated groups match even if their digests differ; their steps are then compared
        // one by one below.
        return (isolatedGroup(a) && isolatedGroup(b)) || (a.digest == b.digest && a.mode == b.mode && a.area == b.area);
    };
    QRect changed;
    // Whatever comes in both, in the same order, stays.
    auto old = before.begin();
    for (const Step& step : after) {
        // The search starts after the last match, so a step that moved behind an earlier one finds
        // no match and counts as changed.
        const auto match = std::find_if(old, before.end(), [&](const Step& other) { return isSame(step, other); });
        if (match == before.end()) {
            changed |= step.area;
        } else {
            // Steps that were passed over are gone from the new scene, and what they covered shows
            // something else now.
            for (; old != match; ++old)
                changed |= old->area;
            if (const auto* group = isolatedGroup(step); group && step.digest != old->digest)
                changed |= difference(isolatedGroup(*old)->steps, group->steps);
            // Glass sees what lies below it: what comes later is none of its business.
            if (step.readsBelow && grown(step.area, sight(step)).intersects(changed)) changed |= step.area;
            ++old;
        }
    }
    // What is left of the old steps has no counterpart either.
    for (; old != before.end(); ++old)
        changed |= old->area;
    return changed;
}

} // namespace

QRect neededFor(const QRect& area, const Scene& scene) {
    return neededFor(area, scene.steps, scene.page);
}

QRect difference(const Scene& before, const Scene& after) {
    // With another area or page the steps cannot be compared pixel by pixel, so everything counts
    // as changed.
    if (before.area != after.area || before.page != after.page) return after.area;
    return difference(before.steps, after.steps);
}
