#pragma once

#include "platform/graphics/Bitmap.h"
#include "platform/layers/Digest.h"
#include "platform/layers/LayerDrawing.h"
#include "platform/layers/LayerTree.h"
#include "platform/layers/Outline.h"
#include "platform/layers/draw.h"

#include <QTransform>

#include <deque>
#include <memory>
#include <optional>
#include <variant>
#include <vector>

// What a tree comes down to at one time and size: a short list of things to paint from back to front, with every
// animation worked out and nothing in it that cannot be seen. `prepare` makes it, `difference` compares two, `painted`
// gives the pixels.

struct ColorInk {
    Pixel color;
};

struct PictureInk {
    Ref<CGImage> image;
    // From the target to the pixels of the picture, of which a part shows.
    QTransform toPicture;
    QRect part;
    // Where in the target it should look best when perspective makes it shrink unevenly.
    QPointF middle;
};

struct GradientInk {
    GradientValues gradient;
    CGRect bounds;
    QTransform toLayer;
};

struct DrawingInk {
    std::shared_ptr<const LayerDrawing> drawing;
    Digest content;
    QTransform toTarget;
};

// A filter in the pixels of the target.
struct PixelFilter {
    double sigmaX = 0;
    double sigmaY = 0;
    CAFilter::ColorMatrix matrix;
};
int reach(const std::vector<PixelFilter>& filters);

// Glass: what has been painted so far, changed.
struct BackdropInk {
    std::vector<PixelFilter> filters;
    // What lies beyond it does not shine in.
    QRect page;
};

struct SceneGroup;

struct Step {
    using Ink = std::variant<ColorInk, PictureInk, GradientInk, DrawingInk, BackdropInk, std::unique_ptr<SceneGroup>>;

    Ink ink;
    // The pixels that may change.
    QRect area;
    // What cuts the ink. Edges on whole pixels are left to the area.
    std::vector<const Outline*> outlines;
    // Stays free.
    const Outline* hole = nullptr;
    // 0…255
    int opacity = 255;
    CGBlendMode mode = CGBlendMode::normal;

    // Hides whatever lies behind it, but for its soft edges.
    bool isOpaque() const;

    // Works out the rest, once the step is complete.
    void seal();
    // Of all that the pixels depend on, but for the mode.
    Digest digest;
    // The result depends on what was painted before, not only on how it mixes with it.
    bool readsBelow = false;
};

struct GroupShadow {
    Pixel color;
    double sigmaX;
    double sigmaY;
    QPointF offset;
    // In place of the shape of the group: what it would be.
    std::unique_ptr<SceneGroup> shape;

    // Where the shadow of what lies in an area may fall, and what may throw a shadow into one.
    QRect cast(const QRect& area) const;
    QRect castInto(const QRect& area) const;
};

// Painted apart, then as one.
struct SceneGroup {
    std::vector<Step> steps;
    // What blends in it, and its glass, see nothing of what lies behind the group. It has no more than its steps.
    bool isIsolated = false;
    // The pixels that the steps may change.
    QRect area;
    std::vector<PixelFilter> filters;
    std::optional<GroupShadow> shadow;
    std::unique_ptr<SceneGroup> mask;

    void setSteps(std::vector<Step> newSteps);
    // Where anything may show when all is done.
    QRect outputArea() const;
    Digest digest() const;
};

struct Scene {
    std::vector<Step> steps;
    QRect area;
    // What glass can see of the target.
    QRect page;
    // Steps point to these.
    std::deque<Outline> outlines;
};

// `toTarget` leads from the root's bounds to the target, of which `area` is wanted. Glass needs more of what lies
// behind it, so the area of the scene may be larger.
Scene prepare(const LayerTree& tree, double time, const QTransform& toTarget, const QRect& area, const Slots& slots);

// How much must be painted to see an area, since glass looks around itself.
QRect neededFor(QRect area, const std::vector<Step>& steps, const QRect& page);
QRect neededFor(const QRect& area, const Scene& scene);

// The pixels that may differ between two pictures of one area.
QRect difference(const Scene& before, const Scene& after);
