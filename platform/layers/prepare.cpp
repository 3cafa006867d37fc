#include "platform/layers/Projection.h"
#include "platform/layers/Scene.h"
#include "platform/layers/ShapeDrawing.h"

#include <algorithm>
#include <cmath>

namespace {

// The outlines that clip, the innermost first.
struct Clip {
    const Outline* outline;
    const Clip* outer;
};

// The inside of a layer: where and when its sublayers are.
struct Place {
    QTransform toTarget;
    double time = 0;
    CGRect bounds;
    // The pixels that are wanted.
    QRect area;
    const Clip* clips = nullptr;
    // From here outwards, clips cut the group as a whole.
    const Clip* ofGroup = nullptr;
    // Only alpha counts.
    bool isMask = false;
    // An animation carries the layer: soft edges move more smoothly than whole pixels.
    bool isMoving = false;
    // Of all that lies over what is behind it as one picture.
    QRect page = {};
};

// How much longer a point becomes across and down the target, in the middle of the bounds.
CGSize stretch(const Place& place) {
    const QTransform& t = place.toTarget;
    const double u = place.bounds.midX(), v = place.bounds.midY(), w = u * t.m13() + v * t.m23() + t.m33();
    const double x = (u * t.m11() + v * t.m21() + t.m31()) / w, y = (u * t.m12() + v * t.m22() + t.m32()) / w;
    return {std::hypot(t.m11() - x * t.m13(), t.m21() - x * t.m23()) / std::abs(w),
            std::hypot(t.m12() - y * t.m13(), t.m22() - y * t.m23()) / std::abs(w)};
}

// Values may come from damaged files: what is no number counts as the lower limit.
double limited(double value, double low, double high) {
    return std::min(std::max(low, value), high);
}

// In pixels. More could not be told from an even colour, but would take memory.
double sigma(double radius, double scale) {
    return limited(radius * scale, 0, 600);
}

int byte(double part) {
    return int(std::lround(limited(part, 0, 1) * 255));
}

// The compositing filter of a layer that lies over what is behind it as one picture.
constexpr auto asOne = u"sourceOverCompositing";

bool isGlass(const LayerValues& values) {
    return std::holds_alternative<BackdropValues>(values.kind);
}

bool hasShadow(const LayerValues& values) {
    return values.shadowOpacity > 0 && values.shadowColor.alpha() > 0;
}

std::vector<PixelFilter> pixelFilters(const LayerValues& values, const Place& inside) {
    const CGSize scale = stretch(inside);
    std::vector<PixelFilter> result;
    for (const CAFilter& filter : values.filters)
        result.push_back(
            {sigma(filter.blurRadius, scale.width), sigma(filter.blurRadius, scale.height), filter.matrix});
    return result;
}

// Where contents lie in the bounds.
CGRect frameOfContents(const LayerValues& values, CGSize pixels) {
    const CGRect& bounds = values.bounds;
    const double across = bounds.width() / pixels.width, down = bounds.height() / pixels.height;
    double zoom = 1;
    switch (values.contentsGravity) {
    case ContentsGravity::resize:
        return bounds;
    case ContentsGravity::center:
        zoom = 1 / values.contentsScale;
        break;
    case ContentsGravity::resizeAspect:
        zoom = std::min(across, down);
        break;
    case ContentsGravity::resizeAspectFill:
        zoom = std::max(across, down);
        break;
    }
    const CGSize size = pixels * zoom;
    return {bounds.midX() - size.width / 2, bounds.midY() - size.height / 2, size.width, size.height};
}

// Takes out what lies wholly behind a step that is about to follow. That saves work, and where both have the same soft
// edge, nothing of what is behind shines through.
void removeHidden(const Step& cover, std::vector<Step>& steps) {
    if (!cover.isOpaque()) return;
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

    void addRoot(const LayerNode& node, double time, const QTransform& toTarget);

private:
    using Steps = std::vector<Step>;

    // The outline of a layer. Most layers only hold others, and nobody asks for theirs.
    class Edge {
    public:
        Edge(Preparation& preparation, const LayerValues& values, const Place& inside)
            : preparation(preparation)
            , values(values)
            , inside(inside) {}
        const Outline& operator*() const {
            if (!outline) {
                outline = &preparation.keepEdge(
                    Outline(values.bounds, inside.toTarget, values.cornerRadius, values.maskedCorners), values, inside);
            }
            return *outline;
        }

    private:
        Preparation& preparation;
        const LayerValues& values;
        const Place& inside;
        mutable const Outline* outline = nullptr;
    };

    void addLayer(const LayerNode& node, const Place& place, Steps& steps);
    void addPlaced(const LayerNode& node, const LayerValues& values, Place inside, const Place& place, Steps& steps);
    void addGroup(const LayerNode& node, const LayerValues& values, const Place& inside, const Place& place,
                  const Edge& edge, Steps& steps);
    void addIsolated(const LayerNode& node, const LayerValues& values, const Place& inside, const Edge& edge,
                     Steps& steps);
    GroupShadow shadow(const LayerValues& values, const Place& inside, const QRect& wanted);

    void addContent(const LayerNode& node, const LayerValues& values, const Place& inside, const Edge& edge,
                    Steps& steps);
    void addBackground(const LayerValues& values, const Place& inside, const Edge& edge, Steps& steps);
    void addPicture(const LayerValues& values, const Ref<CGImage>& image, const Place& inside, Steps& steps);
    void addDrawing(std::shared_ptr<const LayerDrawing> drawing, const Digest& content, const Place& inside,
                    Steps& steps, CGBlendMode mode = CGBlendMode::normal);
    void addBorder(const LayerValues& values, const Place& inside, const Edge& edge, Steps& steps);

    // The outline cuts the ink, unless the ink has edges of its own.
    void add(Step step, const Outline& outline, const Place& inside, Steps& steps, bool isCut = false);
    void addSealed(Step step, Steps& steps);

    const Outline& keep(Outline outline) { return scene.outlines.emplace_back(std::move(outline)); }
    // The edge of a part of a layer that may have neighbours. A border must be equally wide on all sides.
    const Outline& keepEdge(Outline outline, const LayerValues& values, const Place& inside) {
        if (!inside.isMoving && values.borderWidth == 0) outline.snap();
        return keep(std::move(outline));
    }

    Scene& scene;
    const Slots& slots;
};

void Preparation::addRoot(const LayerNode& node, double time, const QTransform& toTarget) {
    LayerValues values = node.valuesAt(time);
    values.opacity = 1;
    values.compositingFilter.clear();
    const Place place{.toTarget = toTarget, .time = time, .bounds = values.bounds, .area = scene.area};
    scene.page = Outline(values.bounds, toTarget).area();
    Place inside{toTarget, values.localTime(time), values.bounds, scene.area};
    inside.page = scene.page;
    addPlaced(node, values, inside, place, scene.steps);
}

void Preparation::addLayer(const LayerNode& node, const Place& place, Steps& steps) {
    std::optional<LayerValues> changed;
    bool isMoving = place.isMoving;
    if (!node.animations.empty()) {
        changed = node.valuesAt(place.time);
        isMoving |= changed->position != node.values.position || changed->bounds != node.values.bounds ||
                    changed->transform != node.values.transform;
    }
    const auto* gradient = std::get_if<GradientValues>(&node.values.kind);
    if (gradient && gradient->fillsContainer) {
        if (!changed) changed = node.values;
        changed->setFrame(place.bounds);
    }
    const LayerValues& values = changed ? *changed : node.values;
    if (values.isHidden || byte(values.opacity) == 0) return;
    addPlaced(node, values,
              {projection(values) * place.toTarget, values.localTime(place.time), values.bounds, place.area,
               place.clips, place.ofGroup, place.isMask, isMoving, place.page},
              place, steps);
}

// A plain layer adds its content to that of its parent. Others are painted apart first.
void Preparation::addPlaced(const LayerNode& node, const LayerValues& values, Place inside, const Place& place,
                            Steps& steps) {
    const Edge edge(*this, values, inside);
    const Clip clip{values.masksToBounds ? &*edge : nullptr, place.clips};
    if (clip.outline) {
        inside.area &= clip.outline->area();
        if (!clip.outline->isAligned()) inside.clips = &clip;
    }
    if (inside.area.isEmpty()) return;

    const bool isRound = values.masksToBounds && values.cornerRadius > 0;
    // In a group there would be nothing with which its contents could blend.
    const auto blends = [](const auto& sublayer) {
        return blendModeNamed(sublayer->values.compositingFilter) != CGBlendMode::normal;
    };
    const bool isTurnedInDepth = !inside.toTarget.isAffine() && place.toTarget.isAffine() && !node.sublayers.empty() &&
                                 std::ranges::none_of(node.sublayers, blends);
    const bool isGroup = values.opacity < 1 || node.mask || isRound || isTurnedInDepth || hasShadow(values) ||
                         (!values.filters.empty() && !isGlass(values)) ||
                         blendModeNamed(values.compositingFilter) != CGBlendMode::normal;
    if (isGroup) {
        addGroup(node, values, inside, place, edge, steps);
    } else if (values.compositingFilter == asOne) {
        addIsolated(node, values, inside, edge, steps);
    } else {
        addContent(node, values, inside, edge, steps);
    }
}

void Preparation::addGroup(const LayerNode& node, const LayerValues& values, const Place& inside, const Place& place,
                           const Edge& edge, Steps& steps) {
    auto group = std::make_unique<SceneGroup>();
    QRect wanted = inside.area;
    if (node.mask) {
        Place masking = inside;
        masking.clips = masking.ofGroup = nullptr;
        masking.isMask = true;
        Steps maskSteps;
        addLayer(*node.mask, masking, maskSteps);
        group->mask = std::make_unique<SceneGroup>();
        group->mask->setSteps(std::move(maskSteps));
        wanted &= group->mask->area;
        if (wanted.isEmpty()) return;
    }
    if (!isGlass(values)) group->filters = pixelFilters(values, inside);

    Place apart = inside;
    apart.ofGroup = inside.clips;
    apart.area = wanted;
    if (hasShadow(values)) {
        group->shadow = shadow(values, inside, wanted);
        const QRect source = group->shadow->castInto(wanted);
        if (!group->shadow->shape) apart.area |= values.masksToBounds ? source & (*edge).area() : source;
    }
    const int reach = ::reach(group->filters);
    apart.area.adjust(-reach, -reach, reach, reach);
    Steps content;
    addContent(node, values, apart, edge, content);
    group->setSteps(std::move(content));

    // A single thing needs no canvas of its own.
    const bool isSingle = group->steps.size() == 1 && !group->mask && !group->shadow && group->filters.empty() &&
                          group->steps[0].mode == CGBlendMode::normal;
    const QRect area = group->outputArea() & wanted;
    Step whole;
    if (isSingle) {
        whole = std::move(group->steps[0]);
    } else {
        whole.ink = std::move(group);
    }
    whole.area = area;
    whole.opacity = (whole.opacity * byte(values.opacity) + 127) / 255;
    whole.mode = blendModeNamed(values.compositingFilter);
    for (const Clip* clip = inside.clips; clip != place.ofGroup; clip = clip->outer)
        whole.outlines.push_back(clip->outline);
    addSealed(std::move(whole), steps);
}

void Preparation::addIsolated(const LayerNode& node, const LayerValues& values, const Place& inside, const Edge& edge,
                              Steps& steps) {
    Steps content;
    Place apart = inside;
    apart.page = Outline(values.bounds, inside.toTarget).area();
    addContent(node, values, apart, edge, content);
    // Only what lies below the last one that looks behind itself has to be apart.
    const auto looksBehind = [](const Step& step) { return step.readsBelow || step.mode != CGBlendMode::normal; };
    const auto rest = std::find_if(content.rbegin(), content.rend(), looksBehind).base();
    if (rest != content.begin()) {
        auto group = std::make_unique<SceneGroup>();
        group->isIsolated = true;
        group->setSteps({std::make_move_iterator(content.begin()), std::make_move_iterator(rest)});
        Step whole;
        whole.area = group->area;
        whole.ink = std::move(group);
        addSealed(std::move(whole), steps);
    }
    for (auto step = rest; step != content.end(); ++step) {
        removeHidden(*step, steps);
        steps.push_back(std::move(*step));
    }
}

GroupShadow Preparation::shadow(const LayerValues& values, const Place& inside, const QRect& wanted) {
    const CGSize scale = stretch(inside), offset = values.shadowOffset;
    const CGPoint middle{values.bounds.midX(), values.bounds.midY()};
    const CGPoint moved =
        mapped(middle + CGPoint{offset.width, offset.height}, inside.toTarget) - mapped(middle, inside.toTarget);
    constexpr double farthest = 4096;
    const double alpha = values.shadowColor.alpha() * limited(values.shadowOpacity, 0, 1);
    GroupShadow shadow{values.shadowColor.withAlphaComponent(alpha).premultipliedPixel(),
                       sigma(values.shadowRadius, scale.width),
                       sigma(values.shadowRadius, scale.height),
                       {limited(moved.x, -farthest, farthest), limited(moved.y, -farthest, farthest)},
                       nullptr};
    if (values.shadowPath) {
        ShapeValues shape;
        shape.path = values.shadowPath;
        const auto drawing = std::make_shared<ShapeDrawing>(shape);
        Place apart = inside;
        apart.area = shadow.castInto(wanted);
        apart.clips = apart.ofGroup = nullptr;
        Steps steps;
        addDrawing(drawing, drawing->digest(), apart, steps);
        shadow.shape = std::make_unique<SceneGroup>();
        shadow.shape->setSteps(std::move(steps));
    }
    return shadow;
}

void Preparation::addContent(const LayerNode& node, const LayerValues& values, const Place& inside, const Edge& edge,
                             Steps& steps) {
    addBackground(values, inside, edge, steps);
    const auto handedIn = values.slot.isEmpty() ? slots.end() : slots.find(values.slot);
    if (const Ref<CGImage>& image = handedIn != slots.end() ? handedIn->second : values.contents)
        addPicture(values, image, inside, steps);
    if (const auto* shape = std::get_if<ShapeValues>(&values.kind); shape && shape->path) {
        const auto drawing = std::make_shared<ShapeDrawing>(*shape);
        // In a mask a picture may fill a hole of the path. Where their soft edges meet they add up, or a seam would
        // show.
        const CGBlendMode mode = inside.isMask && values.contents ? CGBlendMode::plusLighter : CGBlendMode::normal;
        addDrawing(drawing, drawing->digest(), inside, steps, mode);
    }
    if (values.drawing) {
        Digest content;
        content.add(values.drawing->identity());
        addDrawing(values.drawing, content, inside, steps);
    }
    for (const auto& sublayer : node.sublayers)
        addLayer(*sublayer, inside, steps);
    addBorder(values, inside, edge, steps);
}

void Preparation::addBackground(const LayerValues& values, const Place& inside, const Edge& edge, Steps& steps) {
    // Under a border that hides it the ground may end early; at the very edge its colour would show through.
    const double border = values.borderWidth / 2;
    const CGRect withinBorder = values.bounds.insetBy(border, border);
    const bool endsEarly = border > 0 && values.borderColor.alpha() >= 1 && !withinBorder.isEmpty();
    const auto fill = [&](Step::Ink ink) {
        Step step;
        step.ink = std::move(ink);
        const Outline& end =
            endsEarly ? keep(Outline(withinBorder, inside.toTarget, values.cornerRadius - border, values.maskedCorners))
                      : *edge;
        add(std::move(step), end, inside, steps);
    };
    if (values.backgroundColor.isPattern()) {
        const auto drawing = std::make_shared<PatternDrawing>(values.backgroundColor, values.bounds);
        fill(DrawingInk{drawing, drawing->digest(), inside.toTarget});
    } else if (values.backgroundColor.alpha() > 0) {
        fill(ColorInk{values.backgroundColor.premultipliedPixel()});
    }
    if (const auto* gradient = std::get_if<GradientValues>(&values.kind); gradient && !gradient->colors.empty())
        fill(GradientInk{*gradient, values.bounds, inverted(inside.toTarget)});
    if (!isGlass(values) || values.filters.empty()) return;
    // Nobody sees through a mask: there glass just covers.
    inside.isMask ? fill(ColorInk{0xFFFFFFFF}) : fill(BackdropInk{pixelFilters(values, inside), inside.page});
}

void Preparation::addPicture(const LayerValues& values, const Ref<CGImage>& image, const Place& inside, Steps& steps) {
    const CGRect shown(values.contentsRect.minX() * image->width(), values.contentsRect.minY() * image->height(),
                       values.contentsRect.width() * image->width(), values.contentsRect.height() * image->height());
    const QRect part = QRectF(shown.minX(), shown.minY(), shown.width(), shown.height()).toAlignedRect() &
                       QRect(0, 0, image->width(), image->height());
    const CGRect frame = frameOfContents(values, shown.size);
    if (part.isEmpty() || frame.isEmpty()) return;

    const QTransform toPicture = inverted(inside.toTarget) * QTransform::fromTranslate(-frame.minX(), -frame.minY()) *
                                 QTransform::fromScale(shown.width() / frame.width(), shown.height() / frame.height()) *
                                 QTransform::fromTranslate(shown.minX(), shown.minY());
    const CGPoint middle = mapped({frame.midX(), frame.midY()}, inside.toTarget);
    Step step;
    step.ink = PictureInk{image, toPicture, part, {middle.x, middle.y}};
    add(std::move(step), keepEdge(Outline(frame, inside.toTarget), values, inside), inside, steps);
}

void Preparation::addDrawing(std::shared_ptr<const LayerDrawing> drawing, const Digest& content, const Place& inside,
                             Steps& steps, CGBlendMode mode) {
    const Outline& outline = keep(Outline(drawing->bounds(), inside.toTarget));
    Step step;
    step.mode = mode;
    step.ink = DrawingInk{std::move(drawing), content, inside.toTarget};
    add(std::move(step), outline, inside, steps, true);
}

void Preparation::addBorder(const LayerValues& values, const Place& inside, const Edge& edge, Steps& steps) {
    const double width = values.borderWidth;
    if (width <= 0 || values.borderColor.alpha() <= 0) return;
    Step step;
    step.ink = ColorInk{values.borderColor.premultipliedPixel()};
    const CGRect within = values.bounds.insetBy(width, width);
    if (!within.isEmpty())
        step.hole = &keep(Outline(within, inside.toTarget, values.cornerRadius - width, values.maskedCorners));
    add(std::move(step), *edge, inside, steps);
}

void Preparation::add(Step step, const Outline& outline, const Place& inside, Steps& steps, bool isCut) {
    step.area = outline.area() & inside.area;
    if (step.area.isEmpty()) return;
    // An edge that a clip cuts anyway would come out too thin if both were softened.
    isCut |= outline.isAligned();
    for (const Clip* clip = inside.clips; clip && !isCut; clip = clip->outer)
        isCut = outline.contains(*clip->outline);
    if (!isCut) step.outlines.push_back(&outline);
    for (const Clip* clip = inside.clips; clip != inside.ofGroup; clip = clip->outer)
        step.outlines.push_back(clip->outline);
    addSealed(std::move(step), steps);
}

void Preparation::addSealed(Step step, Steps& steps) {
    if (step.area.isEmpty()) return;
    step.seal();
    removeHidden(step, steps);
    steps.push_back(std::move(step));
}

} // namespace

Scene prepare(const LayerTree& tree, double time, const QTransform& toTarget, const QRect& area, const Slots& slots) {
    QRect wanted = area;
    for (;;) {
        Scene scene;
        scene.area = wanted;
        if (tree.root) Preparation(scene, slots).addRoot(*tree.root, time, toTarget);
        const QRect needed = neededFor(wanted, scene);
        if (needed == wanted) return scene;
        wanted = needed;
    }
}
