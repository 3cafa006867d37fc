#include "platform/ui/Pin.h"

#include "platform/ui/PinLayout.h"
#include "platform/ui/UIView.h"

#include <algorithm>
#include <cmath>
#include <optional>

Pin::Pin(UIView& view, Anchor own, const UIView* other, Anchor theirs, double constant)
    : view(&view)
    , own(own)
    , theirs(theirs)
    , other(other)
    , hasOther(other != nullptr)
    , distance(constant) {}

void Pin::setConstant(double constant) {
    if (distance == constant) return;
    distance = constant;
    if (const auto pinned = view.lock()) pinned->invalidateIntrinsicContentSize();
}

// One pass over the subviews of a view.
class PinLayout {
public:
    explicit PinLayout(UIView& parent)
        : parent(parent) {}

    void run() {
        const auto views = parent.subviews();
        for (const auto& view : views) {
            if (!parent.arranges(*view)) place(*view);
        }
    }

    static CGSize wantedSize(const UIView& view, std::optional<double> width) {
        std::optional<double> height;
        for (const auto& pin : view.pins()) {
            if (pin->hasOther) continue;
            if (pin->own == Anchor::width) width = pin->distance;
            if (pin->own == Anchor::height) height = pin->distance;
        }
        if (width && height) return {*width, *height};
        const CGSize natural = view.intrinsicContentSize();
        if (!height && width && natural.height != UIView::noIntrinsicMetric) height = view.intrinsicHeight(*width);
        return {width.value_or(natural.width), height.value_or(natural.height)};
    }

private:
    // What the pins say of one direction.
    struct Axis {
        std::optional<double> begin, end, middle, length;

        bool isFree() const { return !begin && !end && !middle; }
        bool needsLength() const {
            return !length && int(begin.has_value()) + end.has_value() + middle.has_value() < 2;
        }
        double lengthOr(double natural) const {
            if (length) return *length;
            if (begin && end) return std::max(*end - *begin, 0.0);
            if (begin && middle) return std::max(2 * (*middle - *begin), 0.0);
            if (end && middle) return std::max(2 * (*end - *middle), 0.0);
            return natural;
        }
        double start(double size, double now) const {
            if (begin) return *begin;
            if (end) return *end - size;
            if (middle) return *middle - size / 2;
            return now;
        }
    };

    void place(UIView& view) {
        if (view.pins().empty() || std::find(placed.begin(), placed.end(), &view) != placed.end()) return;
        placed.push_back(&view);
        Axis across, down;
        for (const auto& pin : view.pins())
            read(*pin, across, down);

        const CGRect now = view.frame();
        CGSize size = now.size;
        const CGSize natural = across.needsLength() || down.needsLength() ? view.intrinsicContentSize() : size;
        if (natural.width != UIView::noIntrinsicMetric) size.width = natural.width;
        size.width = across.lengthOr(size.width);
        if (natural.height != UIView::noIntrinsicMetric) size.height = natural.height;
        if (down.needsLength() && !across.needsLength() && natural.height != UIView::noIntrinsicMetric)
            size.height = view.intrinsicHeight(size.width);
        size.height = down.lengthOr(size.height);
        view.setFrame({{across.start(size.width, now.minX()), down.start(size.height, now.minY())}, size});
    }

    void read(const Pin& pin, Axis& across, Axis& down) {
        const bool isMeasure = pin.own == Anchor::width || pin.own == Anchor::height;
        double value = pin.distance;
        if (pin.hasOther) {
            const auto other = pin.other.lock();
            if (!other) return;
            if (other.get() != &parent) place(const_cast<UIView&>(*other));
            const CGRect rect = other.get() == &parent ? parent.bounds() : other->frame();
            value += pin.theirs < Anchor::leftMargin ? anchor(pin.theirs, rect)
                                                     : margin(pin.theirs, rect.inset(other->layoutMargins()));
        } else if (!isMeasure) {
            value += anchor(pin.theirs, parent.bounds());
        }
        switch (pin.own) {
        case Anchor::left:
            across.begin = value;
            break;
        case Anchor::right:
            across.end = value;
            break;
        case Anchor::centerX:
            across.middle = value;
            break;
        case Anchor::width:
            across.length = value;
            break;
        case Anchor::top:
            down.begin = value;
            break;
        case Anchor::bottom:
            down.end = value;
            break;
        case Anchor::centerY:
            down.middle = value;
            break;
        case Anchor::height:
            down.length = value;
            break;
        default:
            break;
        }
    }

    static double anchor(Anchor anchor, const CGRect& rect) {
        switch (anchor) {
        case Anchor::left:
            return rect.minX();
        case Anchor::right:
            return rect.maxX();
        case Anchor::centerX:
            return rect.midX();
        case Anchor::width:
            return rect.width();
        case Anchor::top:
            return rect.minY();
        case Anchor::bottom:
            return rect.maxY();
        case Anchor::centerY:
            return rect.midY();
        case Anchor::height:
            return rect.height();
        default:
            return 0;
        }
    }

    static double margin(Anchor margin, const CGRect& within) {
        return margin == Anchor::leftMargin    ? within.minX()
               : margin == Anchor::topMargin   ? within.minY()
               : margin == Anchor::rightMargin ? within.maxX()
                                               : within.maxY();
    }

    UIView& parent;
    // Siblings that others are pinned to come first.
    std::vector<const UIView*> placed;
};

CGSize wantedSize(const UIView& view, std::optional<double> givenWidth) {
    return PinLayout::wantedSize(view, givenWidth);
}

void placePinnedSubviews(UIView& view) {
    const auto& subviews = view.subviews();
    if (std::any_of(subviews.begin(), subviews.end(), [](const auto& each) { return !each->pins().empty(); }))
        PinLayout(view).run();
}
