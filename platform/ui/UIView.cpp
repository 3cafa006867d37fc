/*
 * Keeps a tree of views and the matching tree of layers in step; place and look are stored in the
 * layer, and changes that can be animated are written through AnimationBlock. Layout and painting
 * are marked first and done later: setNeedsLayout marks the view and the way up to the top,
 * layOutTree walks down the marked branches, and display paints when the layer calls for it.
 * Window, tint, safe area and margins are handed down as they change. Callbacks on the way may
 * rearrange the tree, so those walks go over copies of the children, and views in danger of being
 * dropped are held.
 */
#include "platform/ui/UIView.h"

#include "platform/foundation/Clock.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/UIViewContentMode.h"
#include "platform/layers/Projection.h"
#include "platform/layers/draw.h"
#include "platform/ui/AnimationBlock.h"
#include "platform/ui/PinLayout.h"
#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UIInteraction.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <array>

using namespace Qt::StringLiterals;

namespace {

// A view that lays itself out anew in its own layout gets so many attempts.
constexpr int mostPasses = 8;

// The layer of a view that may paint.
class ViewLayer final : public CALayer {
public:
    explicit ViewLayer(UIView* view)
        : view(view) {}

protected:
    void display() override {
        // The layer can be held for longer than its view, and then there is nothing to paint.
        if (const auto shown = view.lock()) shown->display();
    }

private:
    // Weak, because the view holds the layer, and holding each other would keep both forever.
    const Weak<UIView> view;
};

QTransform toSuperview(const CALayer& layer) {
    LayerValues values;
    values.bounds = layer.bounds();
    values.position = layer.position();
    values.anchorPoint = layer.anchorPoint();
    values.transform = layer.transform();
    return projection(values);
}

CGPoint fromSuperview(CGPoint point, const CALayer& layer) {
    if (!layer.transform().isIdentity()) return mapped(point, inverted(toSuperview(layer)));
    const CGRect& bounds = layer.bounds();
    // Without a transform, a subtraction does. With position (70, 50), bounds of 100 by 100 at the
    // origin and the anchor in the middle, (30, 10) becomes (10, 10). Bounds scrolled to y 200
    // make that (10, 210).
    return point - layer.position() +
           CGPoint{bounds.minX() + bounds.width() * layer.anchorPoint().x,
                   bounds.minY() + bounds.height() * layer.anchorPoint().y};
}

template <class Convert>
CGRect boxAround(const CGRect& rect, Convert convert) {
    // Starts from null, not from an empty rectangle at zero, which would pull the origin into the
    // box. All four corners count, as a turn can put any of them outermost.
    CGRect box = CGRect::null();
    for (const CGPoint corner : {CGPoint{rect.minX(), rect.minY()}, CGPoint{rect.maxX(), rect.minY()},
                                 CGPoint{rect.minX(), rect.maxY()}, CGPoint{rect.maxX(), rect.maxY()}})
        box = box.union_({convert(corner), {}});
    return box;
}

// As they are drawn: by depth, then by order.
std::vector<Ref<UIView>> fromFrontToBack(const std::vector<Ref<UIView>>& views) {
    std::vector<std::pair<double, std::size_t>> order;
    order.reserve(views.size());
    for (const auto& view : views)
        order.emplace_back(view->layer()->zPosition(), order.size());
    // The index settles equal depths: depths of 0, 5 and 0 give views 1, 2, 0, so the later of two
    // equals comes first.
    std::sort(order.begin(), order.end(), std::greater());
    std::vector<Ref<UIView>> result;
    result.reserve(views.size());
    for (const auto& place : order)
        result.push_back(views[place.second]);
    return result;
}

// Changes one direction of a frame by `change`, spread over what is flexible.
void resize(double& origin, double& length, double whole, double change, bool before, bool within, bool after) {
    if (!before && !within && !after) return;
    // A negative part counts as nothing, so it cannot turn the shares round.
    const std::array<double, 3> parts{before ? std::max(origin, 0.0) : 0, within ? std::max(length, 0.0) : 0,
                                      after ? std::max(whole - origin - length, 0.0) : 0};
    const double sum = parts[0] + parts[1] + parts[2];
    const double count = int(before) + int(within) + int(after);
    const auto share = [&](bool isFlexible, double part) {
        // Parts of 10, 30 and 60, all flexible, share a change of 50 as 5, 15 and 30. If the
        // flexible parts are all empty, they share equally. The share of the far side is not
        // stored; it is what remains.
        return !isFlexible ? 0 : sum > 0 ? change * part / sum : change / count;
    };
    origin += share(before, parts[0]);
    length += share(within, parts[1]);
}

} // namespace

// Made when a margin is first set; until then layoutMargins() reckons with these defaults.
struct UIView::Margins {
    UIEdgeInsets own{8, 8, 8, 8};
    bool preservesSuperview = false;
    bool followsSafeArea = true;
};

UIView::UIView(const CGRect& frame, const Ref<CALayer>& layer)
    : ownLayer(layer ? layer : make<ViewLayer>(this)) {
    // Goes straight to the layer, past AnimationBlock, so a view made during an animation starts
    // at its place.
    ownLayer->setFrame(frame);
}

UIView::~UIView() {
    // Children and recognisers may be held elsewhere and live on; their plain pointers back must
    // not outlast this view.
    for (const auto& child : children)
        child->parent = nullptr;
    for (const auto& recognizer : recognizers)
        recognizer->owner = nullptr;
}

// Place

CGRect UIView::frame() const {
    const CALayer& layer = *ownLayer;
    if (layer.transform().isIdentity()) return layer.frame();
    const QTransform transform = toSuperview(layer);
    // A view of 100 by 20 turned by a quarter has a frame of 20 by 100.
    return boxAround(layer.bounds(), [&](CGPoint corner) { return mapped(corner, transform); });
}

void UIView::setFrame(const CGRect& frame) {
    const CGPoint anchor = ownLayer->anchorPoint();
    CGSize size = frame.size;
    if (!transform().isIdentity()) {
        // The size that fills the box, which is exact unless the view is turned.
        CGAffineTransform back = transform().inverted();
        back.tx = back.ty = 0;
        // At a scale of 2, a frame 100 wide needs bounds 50 wide.
        size = applying(CGRect({}, size), back).size;
    }
    // The position is where the anchor falls in the frame: x 10 and width 100 with an anchor of
    // 0.5 give 60. The bounds keep their origin, and so what is scrolled stays scrolled.
    place({bounds().origin, size},
          {frame.origin.x + frame.size.width * anchor.x, frame.origin.y + frame.size.height * anchor.y});
}

void UIView::setBounds(const CGRect& bounds) {
    place(bounds, center());
}

void UIView::setCenter(CGPoint center) {
    place(bounds(), center);
}

void UIView::setTransform3D(const CATransform3D& transform) {
    // The block gets the old value, the new one and the way to set it, and so has both ends of an
    // animation.
    AnimationBlock::write(*ownLayer, AnimationBlock::Property::transform, ownLayer->transform(), transform,
                          [&] { ownLayer->setTransform(transform); });
}

void UIView::place(const CGRect& next, CGPoint center) {
    using Property = AnimationBlock::Property;
    // A copy, since the children are resized from the old size after the layer has taken the new
    // one.
    const CGRect before = bounds();
    if (before == next && ownLayer->position() == center) return;
    AnimationBlock::write(*ownLayer, Property::position, ownLayer->position(), center,
                          [&] { ownLayer->setPosition(center); });
    AnimationBlock::write(*ownLayer, Property::bounds, before, next, [&] { ownLayer->setBounds(next); });

    const Ref<UIView> alive(this);
    // A new origin alone, as in scrolling, asks for layout too; the picture and the children's
    // sizes depend on the size alone.
    if (!(before == next)) setNeedsLayout();
    if (!(before.size == next.size)) {
        // A view that never asked for painting has nothing to redo, and one with a content mode
        // lets the layer fit the picture it has.
        if (paints && !keepsPicture) setNeedsDisplay();
        // Counted by index against the present size, because resizing a child can change the list.
        for (std::size_t i = 0; autoresizesSubviews && i < children.size(); ++i) {
            const Ref<UIView> child = children[i];
            // Pins go before the resizing mask: a pinned child gets its place in layOut().
            if (child->resizing != 0 && child->ownPins.empty()) child->resizeWithParent(before.size, next.size);
        }
    }
    // A mere move counts as well, as it changes how much of the view the bars cover.
    updateSafeArea();
}

void UIView::resizeWithParent(CGSize before, CGSize now) {
    using namespace UIViewAutoresizing;
    const bool isPlain = transform().isIdentity();
    const CGPoint anchor = ownLayer->anchorPoint();
    // A transformed view is resized by its box before the transform. The frame is the box around
    // the result, and taking that for the size would add the transform again.
    CGRect rect = isPlain
                      ? frame()
                      : CGRect({center().x - bounds().width() * anchor.x, center().y - bounds().height() * anchor.y},
                               bounds().size);
    resize(rect.origin.x, rect.size.width, before.width, now.width - before.width, resizing & flexibleLeftMargin,
           resizing & flexibleWidth, resizing & flexibleRightMargin);
    resize(rect.origin.y, rect.size.height, before.height, now.height - before.height, resizing & flexibleTopMargin,
           resizing & flexibleHeight, resizing & flexibleBottomMargin);
    if (isPlain) return setFrame(rect);
    setBounds({bounds().origin, rect.size});
    setCenter({rect.minX() + rect.width() * anchor.x, rect.minY() + rect.height() * anchor.y});
}

CGPoint UIView::convertTo(const UIView* view, CGPoint point) const {
    if (!view) {
        view = this;
        // No view stands for the topmost one, which is the window if the tree is in one.
        while (view->parent)
            view = view->parent;
    }
    return view == this ? point : ownLayer->convertPoint(point, *view->ownLayer);
}

CGPoint UIView::convertFrom(const UIView* view, CGPoint point) const {
    if (view) return view->convertTo(this, point);
    const UIView* top = this;
    while (top->parent)
        top = top->parent;
    // The same topmost view as in convertTo, so a point sent there and back returns to its place.
    return top->convertTo(this, point);
}

CGRect UIView::convertTo(const UIView* view, const CGRect& rect) const {
    return boxAround(rect, [&](CGPoint corner) { return convertTo(view, corner); });
}

CGRect UIView::convertFrom(const UIView* view, const CGRect& rect) const {
    return boxAround(rect, [&](CGPoint corner) { return convertFrom(view, corner); });
}

// Tree

void UIView::insertSubview(const Ref<UIView>& view, std::size_t index) {
    // The argument may be a reference into the very list from which the view is erased below.
    const Ref<UIView> added = view;
    const auto place = [&] {
        // An index past the end means in front of all.
        const auto at = children.begin() + std::ptrdiff_t(std::min(index, children.size()));
        const auto next = children.insert(at, added) + 1;
        // Layers that are no views' keep their places.
        if (next != children.end() && (*next)->ownLayer->superlayer() == ownLayer.get()) {
            ownLayer->insertSublayerBelow(added->ownLayer, *(*next)->ownLayer);
        } else {
            ownLayer->addSublayer(added->ownLayer);
        }
    };
    if (added->parent == this) {
        const auto now = std::find(children.begin(), children.end(), added);
        // Taking the view out moves what follows down by one: in A B C D, moving B to 3 inserts at
        // 2 and gives A C B D.
        if (std::size_t(now - children.begin()) < index) --index;
        children.erase(now);
        place();
        // A new order within the same parent is no move, so none of the move callbacks run.
        return;
    }
    if (added->ownWindow != ownWindow) {
        added->willMoveToWindow(ownWindow);
        // The focus is given up while the view is still in its old window.
        if (added->ownWindow) added->ownWindow->endEditing(*added);
    }
    added->willMoveToSuperview(this);
    // Read only now, since the calls above may have moved the view.
    if (UIView* former = added->parent) {
        former->willRemoveSubview(added);
        former->children.erase(std::find(former->children.begin(), former->children.end(), added));
        former->setNeedsLayout();
    }
    added->parent = this;
    place();
    // Comes before the window, so that didMoveToWindow() finds the insets of the new place.
    added->updateSafeArea();
    added->enterWindow(ownWindow);
    setNeedsLayout();
    // Marks set while the view was apart went no higher than its old top. Asking again carries
    // them to the new ancestors and the window.
    if (added->needsLayout || added->holdsLayout) added->setNeedsLayout();
    added->didMoveToSuperview();
    didAddSubview(added);
}

void UIView::insertSubviewAbove(const Ref<UIView>& view, const UIView& sibling) {
    const auto place =
        std::find_if(children.begin(), children.end(), [&](const auto& each) { return each.get() == &sibling; });
    // A sibling that is not here gives an index past the end, which puts the view in front.
    insertSubview(view, std::size_t(place - children.begin()) + 1);
}

void UIView::insertSubviewBelow(const Ref<UIView>& view, const UIView& sibling) {
    const auto place =
        std::find_if(children.begin(), children.end(), [&](const auto& each) { return each.get() == &sibling; });
    insertSubview(view, std::size_t(place - children.begin()));
}

void UIView::bringSubviewToFront(const Ref<UIView>& view) {
    // A view with another parent is left where it is.
    if (view->parent == this) insertSubview(view, children.size());
}

void UIView::sendSubviewToBack(const Ref<UIView>& view) {
    if (view->parent == this) insertSubview(view, 0);
}

void UIView::removeFromSuperview() {
    UIView* const from = parent;
    if (!from) return;
    // The parent's list may hold the last reference, and the view is needed until the final call.
    const Ref<UIView> self(this);
    if (ownWindow) {
        willMoveToWindow(nullptr);
        ownWindow->endEditing(*this);
    }
    willMoveToSuperview(nullptr);
    // One of the calls may have done the work.
    if (parent != from) return;
    from->willRemoveSubview(self);
    from->children.erase(std::find(from->children.begin(), from->children.end(), self));
    parent = nullptr;
    // The layer may have been moved elsewhere meanwhile; then it is not this parent's to remove.
    if (ownLayer->superlayer() == from->ownLayer.get()) ownLayer->removeFromSuperlayer();
    enterWindow(nullptr);
    from->setNeedsLayout();
    // Without a parent, just the additional insets are left.
    updateSafeArea();
    didMoveToSuperview();
}

bool UIView::isDescendantOf(const UIView& view) const {
    // Starts with the view itself, which therefore counts as its own descendant.
    const UIView* each = this;
    while (each && each != &view)
        each = each->parent;
    return each;
}

void UIView::enterWindow(UIWindow* window) {
    if (ownWindow == window) return;
    ownWindow = window;
    const Ref<UIViewController> alive(controller);
    if (controller) controller->windowDidChange(window);
    const auto below = children;
    for (const auto& child : below)
        child->enterWindow(window);
    // Comes after the children, so they hear of the window before their parent does.
    didMoveToWindow();
}

Ref<UIView> UIView::viewWithTag(int wanted) {
    if (tag == wanted) return this;
    for (const auto& child : children) {
        if (auto found = child->viewWithTag(wanted)) return found;
    }
    return nullptr;
}

// Look

void UIView::setAlpha(double alpha) {
    alpha = std::clamp(alpha, 0.0, 1.0);
    AnimationBlock::write(*ownLayer, AnimationBlock::Property::opacity, ownLayer->opacity(), alpha,
                          [&] { ownLayer->setOpacity(alpha); });
}

void UIView::setHidden(bool isHidden) {
    if (this->isHidden() == isHidden) return;
    ownLayer->setHidden(isHidden);
    // Matters just to a parent that arranges its subviews, whose own size may now change.
    if (parent && parent->arranges(*this)) invalidateIntrinsicContentSize();
}

void UIView::setBackgroundColor(const UIColor& color) {
    AnimationBlock::write(*ownLayer, AnimationBlock::Property::backgroundColor, ownLayer->backgroundColor(), color,
                          [&] { ownLayer->setBackgroundColor(color); });
}

UIColor UIView::tintColor() const {
    const UIView* view = this;
    // The nearest tint on the way up wins; with none, the default below is used.
    while (view && !view->tint)
        view = view->parent;
    const UIColor color = view ? *view->tint : UIColor::named(u"systemYellow"_s);
    if (!isTintDimmed()) return color;
    // Dimmed, an opaque pure red becomes a grey of 0.3 at half the opacity.
    return UIColor::gray(0.3 * color.red() + 0.59 * color.green() + 0.11 * color.blue(), color.alpha() / 2);
}

bool UIView::isTintDimmed() const {
    const UIView* view = this;
    // Automatic means like the parent; if that holds up to the top, nothing is dimmed.
    while (view && view->tintMode == TintAdjustmentMode::automatic)
        view = view->parent;
    return view && view->tintMode == TintAdjustmentMode::dimmed;
}

void UIView::setTintAdjustmentMode(TintAdjustmentMode mode) {
    if (tintMode == mode) return;
    tintMode = mode;
    tellTintMode();
}

void UIView::tellTintMode() {
    tintColorDidChange();
    const auto below = children;
    for (const auto& child : below) {
        // A child with a mode of its own shields all that is below it.
        if (child->tintMode == TintAdjustmentMode::automatic) child->tellTintMode();
    }
}

void UIView::setTintColor(const std::optional<UIColor>& color) {
    if (tint == color) return;
    tint = color;
    tellTint();
}

void UIView::tellTint() {
    tintColorDidChange();
    const auto below = children;
    for (const auto& child : below) {
        // A child with its own tint sees no change, nor does what inherits from it.
        if (!child->tint) child->tellTint();
    }
}

void UIView::setMask(const Ref<UIView>& mask) {
    masking = mask;
    ownLayer->setMask(mask ? mask->ownLayer : nullptr);
}

void UIView::display() {
    const CGRect& rect = bounds();
    // Both notes are cleared before drawing, so a request made while drawing counts for the next
    // time. The old picture is used only if a part, and not the whole, is stale.
    const auto part = std::exchange(stale, nullptr);
    const Ref<CGImage> before = std::exchange(isAllStale, false) || !part ? nullptr : ownLayer->contents();
    const auto image = UIGraphicsImageRenderer(rect.size).image([&](CGContext& context) {
        // Drawing is done in the points of the bounds: scrolled to y 200, the picture begins
        // there.
        context.translateBy(-rect.minX(), -rect.minY());
        if (before) {
            make<UIImage>(before, screenScale)->draw(context, rect);
            // The old picture is laid down whole, then the stale part is cut out and cleared, so
            // the full draw() below changes nothing outside it.
            context.clip(*part);
            context.clear(*part);
        }
        draw(context, rect);
    });
    ownLayer->setContents(image ? image->cgImage() : nullptr);
}

void UIView::setNeedsDisplay() {
    // From now on a change of size repaints the view, unless it has a content mode.
    paints = isAllStale = true;
    ownLayer->setNeedsDisplay();
}

void UIView::setNeedsDisplayInRect(const CGRect& part) {
    if (isAllStale) return setNeedsDisplay();
    // Parts grow into one box: x 0 to 10 and x 90 to 100 repaint everything from 0 to 100.
    stale = std::make_unique<CGRect>(stale ? stale->union_(part) : part);
    ownLayer->setNeedsDisplay();
}

void UIView::setContentMode(UIViewContentMode mode) {
    keepsPicture = true;
    ownLayer->setContentsScale(screenScale);
    ownLayer->setContentsGravity(mode == UIViewContentMode::center            ? ContentsGravity::center
                                 : mode == UIViewContentMode::scaleAspectFit  ? ContentsGravity::resizeAspect
                                 : mode == UIViewContentMode::scaleAspectFill ? ContentsGravity::resizeAspectFill
                                                                              : ContentsGravity::resize);
}

Ref<UIView> UIView::snapshotView(const CGRect& rect) {
    layoutIfNeeded();
    const double now = Clock::current().mediaTime();
    const CALayer* above = ownLayer->superlayer();
    // Rounded up to whole pixels: 10.2 points at a scale of 2 take 21.
    QImage pixels(int(std::ceil(rect.width() * screenScale)), int(std::ceil(rect.height() * screenScale)),
                  QImage::Format_ARGB32_Premultiplied);
    // A new QImage holds whatever was in memory, and places where nothing is drawn must be clear.
    pixels.fill(0);
    ::draw(snapshot(*ownLayer), above ? above->convertTime(now) : now, pixels, screenScale, rect);
    const auto view = make<UIView>(CGRect({}, rect.size));
    view->layer()->setContents(make<CGImage>(std::move(pixels)));
    return view;
}

void UIView::crossDissolve(const Ref<UIView>& view, double duration, const std::function<void()>& changes,
                           std::function<void(bool)> completion) {
    // Where nothing can fade, the changes are made at once, and the completion still goes the way
    // of an animation.
    if (!view->ownWindow || !view->parent || !areAnimationsEnabled() || duration <= 0) {
        changes();
        return animate(0, [] {}, std::move(completion));
    }
    const auto old = view->snapshotView();
    old->setUserInteractionEnabled(false);
    old->setTransform3D(view->ownLayer->transform());
    old->setCenter(view->center());
    // Just the layer of the picture joins the tree, so the parent's subviews stay the same.
    view->parent->ownLayer->insertSublayerAbove(old->ownLayer, *view->ownLayer);
    changes();
    // Settled before the fade, so that new places are not carried into the animation.
    view->layoutIfNeeded();
    // Read after the changes, which may set another alpha; the fade must end there.
    const double alpha = view->alpha();
    // The start at zero must not itself be animated, even if the caller is in an animation.
    performWithoutAnimation([&] { view->setAlpha(0); });
    animate(
        duration,
        [&] {
            old->setAlpha(0);
            view->setAlpha(alpha);
        },
        [old, completion = std::move(completion)](bool finished) {
            // Captured here, the picture lives until the fade is over.
            old->ownLayer->removeFromSuperlayer();
            if (completion) completion(finished);
        });
}

// Layout

void UIView::setNeedsLayout() {
    needsLayout = true;
    UIView* top = this;
    while (top->parent) {
        top = top->parent;
        // Says that something below waits, so that layOutTree finds the branch without searching
        // the others.
        top->holdsLayout = true;
    }
    // A tree outside a window is not scheduled; its marks wait until insertSubview passes them on.
    if (top->ownWindow == top) top->ownWindow->scheduleLayout();
}

void UIView::layoutIfNeeded() {
    UIView* highest = this;
    for (UIView* view = this; view; view = view->parent) {
        // The highest marked ancestor goes first, since its layout may change the size this view
        // has to fill.
        if (view->needsLayout) highest = view;
    }
    highest->layOutTree();
}

// Layout below may ask for another one here, when a view wants more room than it had.
void UIView::layOutTree() {
    const Ref<UIView> alive(this);
    for (int pass = 0; (needsLayout || holdsLayout) && pass < mostPasses; ++pass) {
        // The view itself comes before its children, because it gives them their frames.
        if (needsLayout) layOut();
        // Cleared before the children are visited, so a mark they set meanwhile leads to another
        // pass.
        if (!std::exchange(holdsLayout, false)) continue;
        const auto below = children;
        for (const auto& child : below) {
            // The layout of a sibling may have taken this child away.
            if (child->parent == this) child->layOutTree();
        }
    }
    // After the last attempt the marks are dropped, so views that keep asking each other cannot go
    // on forever.
    needsLayout = holdsLayout = false;
}

void UIView::layOut() {
    // Cleared first, so that a request from within the layout counts as a new one.
    needsLayout = false;
    const Ref<UIViewController> alive(controller);
    if (controller) controller->viewWillLayoutSubviews();
    // Pins are applied first, so layoutSubviews() sees the pinned frames and has the last word.
    placePinnedSubviews(*this);
    layoutSubviews();
    if (controller) controller->viewDidLayoutSubviews();
}

Ref<Pin> UIView::pin(Anchor own, double constant) {
    ownPins.push_back(make<Pin>(*this, own, nullptr, own, constant));
    if (parent) parent->setNeedsLayout();
    return ownPins.back();
}

Ref<Pin> UIView::pin(Anchor own, const UIView& other, Anchor theirs, double constant) {
    ownPins.push_back(make<Pin>(*this, own, &other, theirs, constant));
    if (parent) parent->setNeedsLayout();
    return ownPins.back();
}

void UIView::pinToEdges(const UIEdgeInsets& insets) {
    pin(Anchor::left, insets.left);
    pin(Anchor::top, insets.top);
    // Offsets run to the right and down, so an inset of 8 is -8 at these two edges.
    pin(Anchor::right, -insets.right);
    pin(Anchor::bottom, -insets.bottom);
}

void UIView::pinToMargins() {
    // The view must have a parent already; it is used here without a test.
    pin(Anchor::left, *parent, Anchor::leftMargin);
    pin(Anchor::top, *parent, Anchor::topMargin);
    pin(Anchor::right, *parent, Anchor::rightMargin);
    pin(Anchor::bottom, *parent, Anchor::bottomMargin);
}

void UIView::removePins() {
    ownPins.clear();
}

void UIView::invalidateIntrinsicContentSize() {
    // A size matters to the parent only if pins or its arranging make use of it.
    if (!parent || (ownPins.empty() && !parent->arranges(*this))) return;
    parent->setNeedsLayout();
    // The size of an arranging parent rests on its subviews, so the news climbs on from there.
    if (parent->arranges(*this)) parent->invalidateIntrinsicContentSize();
}

void UIView::sizeToFit() {
    const CGSize size = sizeThatFits(bounds().size);
    const CGRect now = frame();
    // A plain view keeps its upper left corner, a transformed one its centre.
    if (transform().isIdentity()) return setFrame({now.origin, size});
    setBounds({bounds().origin, size});
}

void UIView::setAdditionalSafeAreaInsets(const UIEdgeInsets& insets) {
    if (additionalSafeArea == insets) return;
    additionalSafeArea = insets;
    updateSafeArea();
}

void UIView::updateSafeArea() {
    UIEdgeInsets next = additionalSafeArea;
    const UIEdgeInsets above = parent ? parent->safeAreaForSubviews() : UIEdgeInsets();
    if (!(above == UIEdgeInsets())) {
        const CGRect place = frame(), room = parent->bounds();
        // A view that slides in from a side without bars is not covered there.
        const auto covered = [](double bar, double way) { return bar > 0 ? std::max(bar - way, 0.0) : 0; };
        // A bar of 50 covers 30 of a view that begins at 20, and nothing of one that begins at 60.
        next.top += covered(above.top, place.minY() - room.minY());
        next.left += covered(above.left, place.minX() - room.minX());
        next.bottom += covered(above.bottom, room.maxY() - place.maxY());
        next.right += covered(above.right, room.maxX() - place.maxX());
    }
    const bool isChanged = !(next == safeArea);
    // Ends the walk where there was no inset and still is none. Insets that stay the same are
    // still passed on, as the children's places may differ.
    if (!isChanged && next == UIEdgeInsets()) return;
    safeArea = next;
    if (isChanged) {
        safeAreaInsetsDidChange();
        if (roomAtEdges && roomAtEdges->followsSafeArea) marginsMayHaveChanged();
        setNeedsLayout();
    }
    const auto below = children;
    for (const auto& child : below)
        child->updateSafeArea();
}

UIView::Margins& UIView::ownMargins() {
    if (!roomAtEdges) roomAtEdges = std::make_unique<Margins>();
    return *roomAtEdges;
}

UIEdgeInsets UIView::layoutMargins() const {
    const Margins now = roomAtEdges ? *roomAtEdges : Margins();
    UIEdgeInsets room = now.own;
    if (now.followsSafeArea) {
        // An own margin of 8 under a safe area of 44 makes 52.
        room = {room.top + safeArea.top, room.left + safeArea.left, room.bottom + safeArea.bottom,
                room.right + safeArea.right};
    }
    if (!now.preservesSuperview || !parent) return room;
    const CGRect place = frame(), around = parent->bounds().inset(parent->layoutMargins());
    // Margins reach at least as far in as the parent's: with 20 there and this view at x 5, the
    // left one is 15 or more.
    return {std::max(room.top, around.minY() - place.minY()), std::max(room.left, around.minX() - place.minX()),
            std::max(room.bottom, place.maxY() - around.maxY()), std::max(room.right, place.maxX() - around.maxX())};
}

void UIView::setLayoutMargins(const UIEdgeInsets& next) {
    // The exchange stores the new value and gives back the old one to compare.
    if (std::exchange(ownMargins().own, next) == next) return;
    marginsMayHaveChanged();
}

void UIView::setPreservesSuperviewLayoutMargins(bool preserves) {
    if (std::exchange(ownMargins().preservesSuperview, preserves) != preserves) marginsMayHaveChanged();
}

void UIView::setInsetsLayoutMarginsFromSafeArea(bool insets) {
    if (std::exchange(ownMargins().followsSafeArea, insets) != insets) marginsMayHaveChanged();
}

void UIView::marginsMayHaveChanged() {
    layoutMarginsDidChange();
    setNeedsLayout();
    const auto below = children;
    for (const auto& child : below) {
        // Other children do not look at the margins of their parent.
        if (child->roomAtEdges && child->roomAtEdges->preservesSuperview) child->marginsMayHaveChanged();
    }
}

// Touches

Ref<UIView> UIView::hitTest(CGPoint point) {
    // A view that fails here hides its whole branch, so a child that sticks out gets no touch
    // beyond its parent's edge.
    if (!takesTouches || isHidden() || alpha() < 0.01 || !pointInside(point)) return nullptr;
    for (const auto& child : fromFrontToBack(children)) {
        // The point is in this view's own points and is converted one level at a time on the way
        // down.
        if (auto hit = child->hitTest(fromSuperview(point, *child->ownLayer))) return hit;
    }
    return this;
}

void UIView::addGestureRecognizer(const Ref<UIGestureRecognizer>& recognizer) {
    // Held, because removing it from its former view may destroy the reference that was passed.
    const Ref<UIGestureRecognizer> added = recognizer;
    if (added->owner) added->owner->removeGestureRecognizer(added);
    added->owner = this;
    recognizers.push_back(added);
}

void UIView::removeGestureRecognizer(const Ref<UIGestureRecognizer>& recognizer) {
    const auto place = std::find(recognizers.begin(), recognizers.end(), recognizer);
    if (place == recognizers.end()) return;
    const Ref<UIGestureRecognizer> removed = *place;
    recognizers.erase(place);
    // Cancelled while it still has its view, which what it calls may ask for.
    removed->cancel();
    removed->owner = nullptr;
}

bool UIView::openMenu(CGPoint point) {
    // A copy, as opening a menu may add or remove interactions. The first that opens one ends the
    // search.
    const auto asked = ownInteractions;
    return std::any_of(asked.begin(), asked.end(), [&](const auto& each) { return each->openMenu(point); });
}

void UIView::addInteraction(const Ref<UIInteraction>& interaction) {
    const Ref<UIInteraction> added = interaction;
    if (added->view()) added->view()->removeInteraction(added);
    added->moveTo(this);
    ownInteractions.push_back(added);
}

void UIView::removeInteraction(const Ref<UIInteraction>& interaction) {
    const auto place = std::find(ownInteractions.begin(), ownInteractions.end(), interaction);
    if (place == ownInteractions.end()) return;
    const Ref<UIInteraction> removed = *place;
    ownInteractions.erase(place);
    removed->moveTo(nullptr);
}

UIResponder* UIView::nextResponder() const {
    // A controller comes between its view and the parent, and has to lead on from there itself.
    if (controller) return controller;
    return parent;
}
