/*
 * Draws shapes, gradients, plain colours, painted canvases and blur as leaves of the view tree.
 * Each kind has a constant node with the wanted values and a place that holds the UIView;
 * makePlace leads from one to the other, and show writes the node's values into the view or its
 * layer. A shape's path depends on its size, so it is also drawn again whenever it is arranged.
 * Fills, paths and a gradient's colours and locations go through AnimationBlock, but a shape that
 * follows a number gets keyframes of its own.
 */
#include "platform/declarative/Shape.h"

#include "platform/declarative/LeafPlace.h"
#include "platform/foundation/Clock.h"
#include "platform/layers/CAAnimation.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/AnimationBlock.h"
#include "platform/ui/UIVisualEffectView.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

struct Painting {
    UIColor fill;
    UIColor line;
    StrokeStyle style;
    // How far the path keeps from the edges of its room.
    double inset = 0;
};

class ShapeNode final : public Node {
public:
    ShapeNode(const Shape& shape, const std::optional<Painting>& painting)
        : shape(shape)
        , painting(painting) {}
    std::unique_ptr<Place> makePlace() const override;

    // It holds functions, which cannot be compared. That is why this node has no equals, unlike
    // those for colours and gradients.
    const Shape shape;
    // None: in the colour of the text.
    const std::optional<Painting> painting;
};

class ShapePlace final : public LeafPlace<UIView> {
public:
    // The view is made with a CAShapeLayer as its own layer; the static_cast in show relies on
    // that.
    ShapePlace()
        : LeafPlace(make<UIView>(CGRect(), make<CAShapeLayer>())) {
        // Touches go through to whatever lies behind, as with the other drawn leaves here.
        view->setUserInteractionEnabled(false);
    }

protected:
    void apply(const Node*) override { show(); }
    // Works out the path for the present bounds and writes everything to the layer. It runs after
    // a new node as well as after a new arrangement, so it must give the same result when nothing
    // has changed.
    void show() override {
        const Painting painting = as<ShapeNode>().painting.value_or(Painting{.fill = environment().foreground});
        auto& layer = static_cast<CAShapeLayer&>(*view->layer());
        const Shape& shape = as<ShapeNode>().shape;
        const CGRect room = view->bounds().insetBy(painting.inset, painting.inset);
        const CGPath path = shape.path(room);
        AnimationBlock::write(layer, AnimationBlock::Property::fillColor, layer.fillColor(), painting.fill,
                              [&] { layer.setFillColor(painting.fill); });
        layer.setStrokeColor(painting.line);
        layer.setStroke(painting.style);
        const UIViewAnimation* const how = AnimationBlock::animation();
        // A sweep needs an outline that follows a number, a running animation block, a number
        // other than the last one and a layer that is on show. In all other cases the path is
        // written in the ordinary way below.
        if (shape.pathOfNumber && how && shown != shape.number && layer.isShown()) {
            // The layer gets its final path first, because an animation only covers the layer's
            // own value and that value shows again once it ends. The sweep has to be built before
            // shown is overwritten, since it starts from there.
            layer.setPath(path);
            layer.add(sweep(shape, room, *how), u"path"_s);
            shown = shape.number;
            return;
        }
        shown = shape.number;
        AnimationBlock::write(layer, AnimationBlock::Property::path, layer.path().value_or(CGPath()), path,
                              [&] { layer.setPath(path); });
    }
    void arrange(const CGRect& area, const Proposal& proposal) override {
        // The view must have its new bounds before show reads them for the path.
        LeafPlace::arrange(area, proposal);
        show();
    }

private:
    CAKeyframeAnimation sweep(const Shape& shape, const CGRect& room, const UIViewAnimation& how) const;

    // The number of the last path written, where the next sweep starts. It already holds the
    // target while a sweep is still running.
    double shown = 0;
};

// Samples the outline at 33 evenly spaced moments, both ends included. The curve is worked into
// the numbers themselves, so the animation needs no timing of its own: from 0.2 to 0.8 on a
// straight curve, step 16 draws the outline for 0.5. Blending only the first and last path would
// not follow the numbers between.
CAKeyframeAnimation ShapePlace::sweep(const Shape& shape, const CGRect& room, const UIViewAnimation& how) const {
    constexpr int steps = 32;
    CAKeyframeAnimation animation(u"path"_s);
    for (int i = 0; i <= steps; ++i)
        animation.values.push_back(
            shape.pathOfNumber(room, shown + (shape.number - shown) * how.curve(double(i) / steps)));
    animation.duration = how.duration;
    // A delay counts from now in the layer's own time. Zero leaves the start to Core Animation.
    animation.beginTime = how.delay > 0 ? view->layer()->convertTime(Clock::current().mediaTime()) + how.delay : 0;
    // The layer already has its final path, so during a delay the first keyframe must cover it;
    // otherwise the end would show before the sweep begins.
    animation.fillMode = CAMediaTimingFillMode::backwards;
    animation.repeatCount = how.repeatCount;
    animation.autoreverses = how.autoreverses;
    return animation;
}

std::unique_ptr<Place> ShapeNode::makePlace() const {
    return std::make_unique<ShapePlace>();
}

class GradientNode final : public Node {
public:
    explicit GradientNode(const GradientFill& gradient)
        : gradient(gradient) {}
    std::unique_ptr<Place> makePlace() const override;
    // The cast is unchecked: former has to be a GradientNode too. The same holds for the other
    // equals here.
    bool equals(const Node& former) const override {
        return static_cast<const GradientNode&>(former).gradient == gradient;
    }

    const GradientFill gradient;
};

class GradientPlace final : public LeafPlace<UIView> {
public:
    GradientPlace()
        : LeafPlace(make<UIView>(CGRect(), make<CAGradientLayer>())) {
        view->setUserInteractionEnabled(false);
    }

protected:
    void apply(const Node*) override { show(); }
    // Colours and locations are handed over with their former values, so they can animate. The
    // type and the two end points change at once.
    void show() override {
        const GradientFill& gradient = as<GradientNode>().gradient;
        auto& layer = static_cast<CAGradientLayer&>(*view->layer());
        layer.setType(gradient.type);
        AnimationBlock::write(layer, AnimationBlock::Property::colors, layer.colors(), gradient.colors,
                              [&] { layer.setColors(gradient.colors); });
        AnimationBlock::write(layer, AnimationBlock::Property::locations, layer.locations(), gradient.locations,
                              [&] { layer.setLocations(gradient.locations); });
        layer.setStartPoint(gradient.start);
        layer.setEndPoint(gradient.end);
    }
};

std::unique_ptr<Place> GradientNode::makePlace() const {
    return std::make_unique<GradientPlace>();
}

class ColorNode final : public Node {
public:
    explicit ColorNode(const UIColor& color)
        : color(color) {}
    std::unique_ptr<Place> makePlace() const override;
    bool equals(const Node& former) const override { return static_cast<const ColorNode&>(former).color == color; }

    const UIColor color;
};

class ColorPlace final : public LeafPlace<UIView> {
public:
    ColorPlace()
        : LeafPlace(make<UIView>()) {
        view->setUserInteractionEnabled(false);
    }

protected:
    void apply(const Node*) override { show(); }
    void show() override { view->setBackgroundColor(as<ColorNode>().color); }
};

std::unique_ptr<Place> ColorNode::makePlace() const {
    return std::make_unique<ColorPlace>();
}

class CanvasNode final : public Node {
public:
    explicit CanvasNode(std::function<void(CGContext&, CGSize)> paint)
        : paint(std::move(paint)) {}
    std::unique_ptr<Place> makePlace() const override;

    // A function cannot be compared, so there is no equals to tell that a canvas has stayed the
    // same.
    const std::function<void(CGContext&, CGSize)> paint;
};

class CanvasView final : public UIView {
public:
    void draw(CGContext& context, const CGRect& rect) override {
        // An empty function paints nothing. Otherwise it learns only the size of the rectangle,
        // not its origin.
        if (paint) paint(context, rect.size);
    }
    std::function<void(CGContext&, CGSize)> paint;
};

class CanvasPlace final : public LeafPlace<CanvasView> {
public:
    CanvasPlace()
        : LeafPlace(make<CanvasView>()) {
        view->setUserInteractionEnabled(false);
    }

protected:
    void apply(const Node*) override { show(); }
    void show() override {
        // The view keeps the function because drawing comes later, when UIKit asks for it; show
        // only marks the view as out of date.
        view->paint = as<CanvasNode>().paint;
        view->setNeedsDisplay();
    }
};

std::unique_ptr<Place> CanvasNode::makePlace() const {
    return std::make_unique<CanvasPlace>();
}

class MaterialNode final : public Node {
public:
    explicit MaterialNode(UIBlurEffect::Style style)
        : style(style) {}
    std::unique_ptr<Place> makePlace() const override;
    bool equals(const Node& former) const override { return static_cast<const MaterialNode&>(former).style == style; }

    const UIBlurEffect::Style style;
};

class MaterialPlace final : public LeafPlace<UIVisualEffectView> {
public:
    MaterialPlace()
        : LeafPlace(make<UIVisualEffectView>()) {
        view->setUserInteractionEnabled(false);
    }

protected:
    void apply(const Node*) override { show(); }
    void show() override { view->setEffect(UIBlurEffect{as<MaterialNode>().style}); }
};

std::unique_ptr<Place> MaterialNode::makePlace() const {
    return std::make_unique<MaterialPlace>();
}

// Without a painting the shape takes the text colour, which is looked up at each show and not
// stored here.
View painted(const Shape& shape, const std::optional<Painting>& painting) {
    return View(std::make_shared<ShapeNode>(shape, painting));
}

} // namespace

View::View(const UIColor& color)
    : content(std::make_shared<ColorNode>(color)) {}

View GradientFill::body() const {
    return View(std::make_shared<GradientNode>(*this));
}

// The lambda for path copies sweep before pathOfNumber takes it over by move. This rests on path
// being declared before pathOfNumber in the class, since members are initialised in that order.
Shape::Shape(double number, std::function<CGPath(const CGRect&, double)> sweep)
    : path([number, sweep](const CGRect& rect) { return sweep(rect, number); })
    , number(number)
    , pathOfNumber(std::move(sweep)) {}

View Shape::body() const {
    return painted(*this, {});
}

View Shape::fill(const UIColor& color) const {
    return painted(*this, Painting{.fill = color});
}

// Here the gradient is the view and the shape merely clips it, so no ShapeNode is made for the
// fill.
View Shape::fill(const GradientFill& gradient) const {
    return View(gradient).clipShape(*this);
}

View Shape::stroke(const UIColor& color, const StrokeStyle& style) const {
    return painted(*this, Painting{.line = color, .style = style});
}

// A line is drawn half to each side of its path, so the path moves in by half the width. With
// width 4 in a room of 100 by 50, the path measures 96 by 46 and the line ends exactly at the
// edges.
View Shape::strokeBorder(const UIColor& color, double width) const {
    return painted(*this, Painting{.line = color, .style = {.lineWidth = width}, .inset = width / 2});
}

Shape Rectangle() {
    return Shape(CGPath::rect, 0);
}

Shape RoundedRectangle(double cornerRadius) {
    return Shape(
        [cornerRadius](const CGRect& rect) {
            // The radius never exceeds half the shorter side: 20 in a room of 100 by 30 becomes
            // 15. The cornerRadius kept in the shape is the one asked for, without this limit.
            return CGPath::roundedRect(rect, std::min({cornerRadius, rect.width() / 2, rect.height() / 2}));
        },
        cornerRadius);
}

Shape Capsule() {
    // Infinity always falls to half the shorter side, for example 20 in a room of 100 by 40.
    // Whoever reads cornerRadius has to expect infinity.
    return RoundedRectangle(std::numeric_limits<double>::infinity());
}

Shape Ellipse() {
    return Shape(CGPath::oval);
}

Shape Circle() {
    return Shape([](const CGRect& rect) {
        const double size = std::min(rect.width(), rect.height());
        // Centred in the room: 100 by 60 gives a circle of 60 that starts 20 from the left edge
        // and 0 from the top.
        return CGPath::oval({rect.midX() - size / 2, rect.midY() - size / 2, size, size});
    });
}

View Material(UIBlurEffect::Style style) {
    return View(std::make_shared<MaterialNode>(style));
}

View Canvas(std::function<void(CGContext&, CGSize)> paint) {
    return View(std::make_shared<CanvasNode>(std::move(paint)));
}
