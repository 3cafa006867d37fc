#include "platform/graphics/Blur.h"
#include "platform/layers/PixelSource.h"
#include "platform/layers/Projection.h"
#include "platform/layers/Scene.h"
#include "platform/layers/ShapeDrawing.h"

#include <algorithm>
#include <cmath>

namespace {

// The outlines of the layers around, the innermost first.
struct Clip {
    const Outline* outline;
    const Clip* outer;
};

// Where and when the sublayers of a layer are.
struct Place {
    QTransform toTarget;
    double time;
    // The bounds of the layer.
    CGRect container;
    // The pixels that are wanted.
    QRect area;
    const Clip* clips = nullptr;
    // From here outwards, clips are applied to the group as a whole.
    const Clip* ofGroup = nullptr;
};

// How much longer a point becomes, across and down the target.
struct Stretch {
    double x, y;
};

Stretch stretch(const QTransform& t, const CGRect& bounds) {
    const double u = bounds.midX(), v = bounds.midY(), w = u * t.m13() + v * t.m23() + t.m33();
    const double x = (u * t.m11() + v * t.m21() + t.m31()) / w, y = (u * t.m12() + v * t.m22() + t.m32()) / w;
    return {std::hypot(t.m11() - x * t.m13(), t.m21() - x * t.m23()) / std::abs(w),
            std::hypot(t.m12() - y * t.m13(), t.m22() - y * t.m23()) / std::abs(w)};
}

QRect grown(const QRect& rect, int reach) {
    return rect.isEmpty() ? rect : rect.adjusted(-reach, -reach, reach, reach);
}

int byte(double part) {
    return int(std::lround(std::clamp(part, 0.0, 1.0) * 255));
}

void add(Digest& digest, const QTransform& t) {
    for (const double value : {t.m11(), t.m12(), t.m13(), t.m21(), t.m22(), t.m23(), t.m31(), t.m32(), t.m33()})
        digest.add(value);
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

bool isOpaque(const Step& step) {
    if (step.opacity < 255 || step.hole) return false;
    if (const auto* color = std::get_if<ColorInk>(&step.ink)) return color->color >> 24 == 255;
    const auto* picture = std::get_if<PictureInk>(&step.ink);
    return picture && !picture->image->hasAlpha();
}

// Takes out what lies wholly behind a step that is about to follow. That saves work, and where both have the same soft
// edge, nothing of what is behind shines through.
void removeHidden(const Step& cover, std::vector<Step>& steps) {
    if (!isOpaque(cover)) return;
    const auto isHidden = [&](const Step& step) {
        return cover.area.contains(step.area) &&
               std::all_of(cover.outlines.begin(), cover.outlines.end(), [&](const Outline* edge) {
                   return std::any_of(step.outlines.begin(), step.outlines.end(),
                                      [&](const Outline* other) { return edge->contains(*other); });
               });
    };
    // Glass in between would miss it.
    const auto glass = std::find_if(steps.rbegin(), steps.rend(), [](const Step& step) { return step.readsBelow; });
    steps.erase(std::remove_if(glass.base(), steps.end(), isHidden), steps.end());
}

class Preparation {
public:
    Preparation(Scene& scene, const Slots& slots)
        : scene(scene)
        , slots(slots) {}

    void addRoot(const LayerNode& node, double time, const QTransform& toTarget, const QRect& area);

private:
    void addLayer(const LayerNode& node, const Place& place, std::vector<Step>& steps);
    void addContent(const LayerNode& node, const LayerValues& values, const Place& inside, const Outline& outline,
                    std::vector<Step>& steps);
    void addGroup(const LayerNode& node, const LayerValues& values, const Place& place, const QTransform& toTarget,
                  const Outline& outline, std::vector<Step>& steps);
    void addPicture(const LayerValues& values, const Ref<CGImage>& image, const Place& place, std::vector<Step>& steps);
    void addDrawing(const std::shared_ptr<const LayerDrawing>& drawing, const Digest& digest, const Place& place,
                    std::vector<Step>& steps);
    // The outline cuts the ink, unless the ink has edges of its own.
    void addStep(Step step, const Outline& outline, const Place& place, std::vector<Step>& steps, bool isCut = false);
    std::unique_ptr<Group> groupOf(std::vector<Step> steps);
    std::vector<PixelFilter> pixelFilters(const LayerValues& values, const QTransform& toTarget);

    const Outline& keep(Outline outline) { return scene.outlines.emplace_back(std::move(outline)); }

    Scene& scene;
    const Slots& slots;
};

void Preparation::addRoot(const LayerNode& node, double time, const QTransform& toTarget, const QRect& area) {
    LayerValues values = node.valuesAt(time);
    values.opacity = 1;
    values.compositingFilter.clear();
    const Place place{toTarget, time, values.bounds, area};
    const Outline& outline = keep(Outline(values.bounds, toTarget, values.cornerRadius, values.maskedCorners));
    scene.page = outline.area();
    addGroup(node, values, place, toTarget, outline, scene.steps);
}

void Preparation::addLayer(const LayerNode& node, const Place& place, std::vector<Step>& steps) {
    std::optional<LayerValues> animated;
    if (!node.animations.empty()) animated = node.valuesAt(place.time);
    if (const auto* gradient = std::get_if<GradientValues>(&node.values.kind); gradient && gradient->fillsContainer) {
        if (!animated) animated = node.values;
        animated->setFrame(place.container);
    }
    const LayerValues& values = animated ? *animated : node.values;
    if (values.isHidden || byte(values.opacity) == 0) return;

    const QTransform toTarget = projection(values) * place.toTarget;
    const Outline& outline = keep(Outline(values.bounds, toTarget, values.cornerRadius, values.maskedCorners));
    addGroup(node, values, place, toTarget, outline, steps);
}

// Decides whether the layer is painted apart, and adds it.
void Preparation::addGroup(const LayerNode& node, const LayerValues& values, const Place& place,
                           const QTransform& toTarget, const Outline& outline, std::vector<Step>& steps) {
    const CGBlendMode mode = blendModeNamed(values.compositingFilter);
    const bool isGlass = std::holds_alternative<BackdropValues>(values.kind);
    const bool hasShadow = values.shadowOpacity > 0 && values.shadowColor.alpha() > 0;
    const bool isFiltered = !values.filters.empty() && !isGlass;
    const bool isRound = values.masksToBounds && values.cornerRadius > 0;
    const bool isProjected = !toTarget.isAffine() && place.toTarget.isAffine() && !node.sublayers.empty();
    const bool isGroup = values.opacity < 1 || mode != CGBlendMode::normal || node.mask || hasShadow || isFiltered ||
                         isRound || isProjected;

    Place inside{toTarget, values.localTime(place.time), values.bounds, place.area, place.clips, place.ofGroup};
    const Clip clip{&outline, place.clips};
    if (values.masksToBounds) {
        inside.area &= outline.area();
        if (!outline.isAligned()) inside.clips = &clip;
    }
    if (inside.area.isEmpty()) return;
    if (!isGroup) return addContent(node, values, inside, outline, steps);

    auto group = std::make_unique<Group>();
    if (node.mask) {
        Place masking = inside;
        masking.clips = masking.ofGroup = nullptr;
        std::vector<Step> maskSteps;
        addLayer(*node.mask, masking, maskSteps);
        group->mask = groupOf(std::move(maskSteps));
        inside.area &= group->mask->area;
    }
    if (inside.area.isEmpty()) return;

    inside.ofGroup = inside.clips;
    const Stretch scale = stretch(toTarget, values.bounds);
    int reach = 0;
    if (isFiltered) {
        group->filters = pixelFilters(values, toTarget);
        for (const PixelFilter& filter : group->filters)
            reach += blurReach(std::max(filter.sigmaX, filter.sigmaY));
    }
    if (hasShadow) {
        const CGSize offset = values.shadowOffset;
        const CGPoint middle{values.bounds.midX(), values.bounds.midY()};
        const CGPoint moved =
            mapped(middle + CGPoint{offset.width, offset.height}, toTarget) - mapped(middle, toTarget);
        const UIColor color =
            values.shadowColor.withAlphaComponent(values.shadowColor.alpha() * std::min(values.shadowOpacity, 1.0));
        group->shadow = GroupShadow{color.premultipliedPixel(), values.shadowRadius * scale.x,
                                    values.shadowRadius * scale.y, QPointF(moved.x, moved.y), nullptr};
    }
    const int shadowReach = hasShadow ? blurReach(std::max(group->shadow->sigmaX, group->shadow->sigmaY)) : 0;
    const QPoint shadowOffset = hasShadow ? group->shadow->offset.toPoint() : QPoint();
    const QRect output = inside.area;
    if (hasShadow) {
        QRect source = grown(output.translated(-shadowOffset), shadowReach + 1);
        if (values.masksToBounds) source &= outline.area();
        if (values.shadowPath) {
            ShapeValues shape;
            shape.path = values.shadowPath;
            Place shadowPlace = inside;
            shadowPlace.area = source;
            shadowPlace.clips = shadowPlace.ofGroup = nullptr;
            std::vector<Step> shapeSteps;
            const auto drawing = std::make_shared<ShapeDrawing>(shape);
            addDrawing(drawing, drawing->digest(), shadowPlace, shapeSteps);
            group->shadow->shape = groupOf(std::move(shapeSteps));
        } else {
            inside.area |= source;
        }
    }
    inside.area = grown(inside.area, reach);
    addContent(node, values, inside, outline, group->steps);

    group->area = {};
    for (const Step& step : group->steps)
        group->area |= step.area;

    Step whole;
    whole.area = grown(group->area, reach);
    if (hasShadow) {
        const QRect shape = group->shadow->shape ? group->shadow->shape->area : whole.area;
        whole.area |= grown(shape.translated(shadowOffset), shadowReach + 1);
    }
    whole.area &= output;
    if (whole.area.isEmpty()) return;
    whole.opacity = byte(values.opacity);
    whole.mode = mode;
    for (const Clip* each = inside.clips; each != place.ofGroup; each = each->outer)
        whole.outlines.push_back(each->outline);

    // A single thing needs no canvas of its own.
    if (group->steps.size() == 1 && !group->mask && !group->shadow && group->filters.empty() &&
        group->steps[0].mode == CGBlendMode::normal) {
        Step only = std::move(group->steps[0]);
        only.area = whole.area;
        only.outlines.insert(only.outlines.end(), whole.outlines.begin(), whole.outlines.end());
        only.opacity = (only.opacity * whole.opacity + 127) / 255;
        only.mode = mode;
        for (const Outline* each : whole.outlines)
            only.digest.add(each->digest());
        only.digest.add(only.opacity);
        steps.push_back(std::move(only));
        return;
    }

    for (const Step& step : group->steps) {
        whole.digest.add(step.digest);
        whole.digest.add(int(step.mode));
        whole.readsBelow |= step.readsBelow;
    }
    add(whole.digest, group->filters);
    if (group->mask) {
        whole.digest.add(1);
        for (const Step& step : group->mask->steps) {
            whole.digest.add(step.digest);
            whole.digest.add(int(step.mode));
        }
    }
    if (const auto& shadow = group->shadow) {
        whole.digest.add(2);
        whole.digest.add(shadow->color);
        for (const double value : {shadow->sigmaX, shadow->sigmaY, shadow->offset.x(), shadow->offset.y()})
            whole.digest.add(value);
        if (shadow->shape) {
            for (const Step& step : shadow->shape->steps)
                whole.digest.add(step.digest);
        }
    }
    for (const Outline* each : whole.outlines)
        whole.digest.add(each->digest());
    whole.digest.add(whole.opacity);
    whole.ink = std::move(group);
    steps.push_back(std::move(whole));
}

std::unique_ptr<Group> Preparation::groupOf(std::vector<Step> steps) {
    auto group = std::make_unique<Group>();
    for (const Step& step : steps)
        group->area |= step.area;
    group->steps = std::move(steps);
    return group;
}

std::vector<PixelFilter> Preparation::pixelFilters(const LayerValues& values, const QTransform& toTarget) {
    const Stretch scale = stretch(toTarget, values.bounds);
    std::vector<PixelFilter> result;
    for (const CAFilter& filter : values.filters)
        result.push_back({filter.blurRadius * scale.x, filter.blurRadius * scale.y, filter.matrix});
    return result;
}

// Background, contents, sublayers, border.
void Preparation::addContent(const LayerNode& node, const LayerValues& values, const Place& inside,
                             const Outline& outline, std::vector<Step>& steps) {
    if (values.backgroundColor.isPattern()) {
        const auto drawing = std::make_shared<PatternDrawing>(values.backgroundColor, values.bounds);
        Step step;
        step.ink = DrawingInk{drawing, inside.toTarget};
        step.digest = drawing->digest();
        add(step.digest, inside.toTarget);
        addStep(std::move(step), outline, inside, steps);
    } else if (const Pixel color = values.backgroundColor.premultipliedPixel()) {
        Step step;
        step.ink = ColorInk{color};
        step.digest.add(color);
        addStep(std::move(step), outline, inside, steps);
    }

    if (const auto* gradient = std::get_if<GradientValues>(&values.kind); gradient && !gradient->colors.empty()) {
        Step step;
        step.ink = GradientInk{*gradient, values.bounds, inverted(inside.toTarget)};
        step.digest.add(int(gradient->type));
        for (const UIColor& color : gradient->colors) {
            for (const double value : {color.red(), color.green(), color.blue(), color.alpha()})
                step.digest.add(value);
        }
        for (const double location : gradient->locations)
            step.digest.add(location);
        for (const CGPoint point : {gradient->startPoint, gradient->endPoint}) {
            step.digest.add(point.x);
            step.digest.add(point.y);
        }
        add(step.digest, inside.toTarget);
        for (const double value :
             {values.bounds.minX(), values.bounds.minY(), values.bounds.width(), values.bounds.height()})
            step.digest.add(value);
        addStep(std::move(step), outline, inside, steps);
    }
    if (std::holds_alternative<BackdropValues>(values.kind) && !values.filters.empty()) {
        Step step;
        BackdropInk ink{pixelFilters(values, inside.toTarget), 0};
        for (const PixelFilter& filter : ink.filters)
            ink.reach += blurReach(std::max(filter.sigmaX, filter.sigmaY));
        add(step.digest, ink.filters);
        step.ink = std::move(ink);
        step.readsBelow = true;
        addStep(std::move(step), outline, inside, steps);
    }

    const auto handedIn = values.slot.isEmpty() ? slots.end() : slots.find(values.slot);
    if (const Ref<CGImage>& image = handedIn != slots.end() ? handedIn->second : values.contents)
        addPicture(values, image, inside, steps);

    if (const auto* shape = std::get_if<ShapeValues>(&values.kind); shape && shape->path) {
        const auto drawing = std::make_shared<ShapeDrawing>(*shape);
        addDrawing(drawing, drawing->digest(), inside, steps);
    }
    if (values.drawing) {
        Digest digest;
        digest.add(values.drawing->identity());
        addDrawing(values.drawing, digest, inside, steps);
    }

    for (const auto& sublayer : node.sublayers)
        addLayer(*sublayer, inside, steps);

    if (const Pixel color = values.borderColor.premultipliedPixel(); color && values.borderWidth > 0) {
        const CGRect within = values.bounds.insetBy(values.borderWidth, values.borderWidth);
        Step step;
        if (!within.isEmpty()) {
            step.hole =
                &keep(Outline(within, inside.toTarget, values.cornerRadius - values.borderWidth, values.maskedCorners));
            step.digest.add(step.hole->digest());
        }
        step.ink = ColorInk{color};
        step.digest.add(color);
        addStep(std::move(step), outline, inside, steps);
    }
}

void Preparation::addPicture(const LayerValues& values, const Ref<CGImage>& image, const Place& place,
                             std::vector<Step>& steps) {
    const CGRect &bounds = values.bounds, &shown = values.contentsRect;
    const double width = image->width() * shown.width(), height = image->height() * shown.height();
    if (!(width > 0 && height > 0)) return;
    CGSize size = bounds.size;
    switch (values.contentsGravity) {
    case ContentsGravity::resize:
        break;
    case ContentsGravity::center:
        size = CGSize{width, height} * (1 / values.contentsScale);
        break;
    case ContentsGravity::resizeAspect:
        size = CGSize{width, height} * std::min(bounds.width() / width, bounds.height() / height);
        break;
    case ContentsGravity::resizeAspectFill:
        size = CGSize{width, height} * std::max(bounds.width() / width, bounds.height() / height);
        break;
    }
    const CGRect frame(bounds.midX() - size.width / 2, bounds.midY() - size.height / 2, size.width, size.height);
    if (frame.isEmpty()) return;

    const QTransform toPicture =
        inverted(place.toTarget) * QTransform::fromTranslate(-frame.minX(), -frame.minY()) *
        QTransform::fromScale(width / frame.width(), height / frame.height()) *
        QTransform::fromTranslate(shown.minX() * image->width(), shown.minY() * image->height());
    const QRectF part(shown.minX() * image->width(), shown.minY() * image->height(), width, height);
    const QRect pixels = part.toAlignedRect() & QRect(0, 0, image->width(), image->height());
    if (pixels.isEmpty()) return;

    Step step;
    const CGPoint middle = mapped({frame.midX(), frame.midY()}, place.toTarget);
    step.ink = PictureInk{image, toPicture, pixels, {middle.x, middle.y}};
    step.digest.add(image->pixels().cacheKey());
    add(step.digest, toPicture);
    for (const int edge : {pixels.left(), pixels.top(), pixels.right(), pixels.bottom()})
        step.digest.add(edge);
    addStep(std::move(step), keep(Outline(frame, place.toTarget)), place, steps);
}

void Preparation::addDrawing(const std::shared_ptr<const LayerDrawing>& drawing, const Digest& digest,
                             const Place& place, std::vector<Step>& steps) {
    Step step;
    step.ink = DrawingInk{drawing, place.toTarget};
    step.digest = digest;
    add(step.digest, place.toTarget);
    addStep(std::move(step), keep(Outline(drawing->bounds(), place.toTarget)), place, steps, true);
}

void Preparation::addStep(Step step, const Outline& outline, const Place& place, std::vector<Step>& steps, bool isCut) {
    step.area = outline.area() & place.area;
    if (step.area.isEmpty()) return;
    // An edge that a clip cuts anyway would come out too thin if both were softened.
    isCut |= outline.isAligned();
    for (const Clip* clip = place.clips; clip && !isCut; clip = clip->outer)
        isCut = outline.contains(*clip->outline);
    if (!isCut) step.outlines.push_back(&outline);
    for (const Clip* clip = place.clips; clip != place.ofGroup; clip = clip->outer)
        step.outlines.push_back(clip->outline);
    for (const Outline* each : step.outlines)
        step.digest.add(each->digest());
    removeHidden(step, steps);
    steps.push_back(std::move(step));
}

// What glass behind glass can see grows with each pane.
QRect neededBehindGlass(const std::vector<Step>& steps, QRect needed, const QRect& page) {
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) {
        if (!step->readsBelow) continue;
        if (const auto* glass = std::get_if<BackdropInk>(&step->ink)) {
            needed |= grown(step->area & needed, glass->reach) & page;
        } else if (const auto* group = std::get_if<std::unique_ptr<Group>>(&step->ink)) {
            needed = neededBehindGlass((*group)->steps, needed, page);
        }
    }
    return needed;
}

} // namespace

Scene prepare(const LayerTree& tree, double time, const QTransform& toTarget, const QRect& area, const Slots& slots) {
    QRect wanted = area;
    for (;;) {
        Scene scene;
        scene.area = wanted;
        if (tree.root) Preparation(scene, slots).addRoot(*tree.root, time, toTarget, wanted);
        const QRect needed = neededBehindGlass(scene.steps, wanted, scene.page);
        if (needed == wanted) return scene;
        wanted = needed;
    }
}
