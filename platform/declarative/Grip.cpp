/*
 * Shows a handle that makes the list row around it follow the finger. `dragged` notes where the
 * finger is and starts or stops the scrolling at the edges; `carry` runs for each movement, and
 * again from that scrolling, and puts the row beneath the finger. When wayTo finds a neighbour
 * reached, `move` lets the owner change the order.
 */
#include "platform/declarative/Grip.h"

#include "platform/declarative/Animation.h"
#include "platform/declarative/ListRow.h"
#include "platform/declarative/Representable.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/EdgeScrolling.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIScrollView.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double size = 44;

// Carries the row in which it stands. When the row has passed half of its neighbour, the two change places.
class GripView final : public UIImageView {
public:
    GripView() {
        setImage(UIImage::system(u"grip"_s));
        setContentMode(UIViewContentMode::center);
        setUserInteractionEnabled(true);
        addGestureRecognizer(make<UIPanGestureRecognizer>(this, &GripView::dragged));
    }
    bool yieldsToScrolling() const override { return false; }

    std::function<void(int)> move;

private:
    void dragged(UIPanGestureRecognizer& drag) {
        using State = UIGestureRecognizer::State;
        UIView* const row = rowAround();
        if (!row) return;
        // Kept independent of the list, so that `carry` can convert it afresh after scrolling.
        hand = drag.locationIn(nullptr);
        if (drag.state() == State::began) {
            // Keeps the row from jumping to the finger: with its middle at 100 and the finger at
            // 110, this is -10, and a finger at 150 puts the middle at 140.
            hold = row->center().y - fingerIn(*row);
            row->layer()->setZPosition(1);
            UIView* list = row;
            while (list && !dynamic_cast<UIScrollView*>(list))
                list = list->superview();
            if (list)
                scrolling = make<EdgeScrolling>(static_cast<UIScrollView&>(*list),
                                                weakly(this, [](GripView& self) { self.carry(); }));
        }
        if (drag.state() == State::began || drag.state() == State::changed) {
            if (scrolling) scrolling->follow(hand);
            return carry();
        }
        // The end and a cancelled drag both come here. The row slides back from the finger to the
        // place the list has given it.
        if (scrolling) scrolling->stop();
        scrolling = nullptr;
        row->layer()->setZPosition(0);
        UIView::animate(0.2, [&] { row->setTransform({}); });
    }

    // The list may have moved on beneath the finger.
    void carry() {
        UIView* const row = rowAround();
        if (!row) return;
        const double middle = fingerIn(*row) + hold;
        if (const int way = wayTo(*row, middle); way != 0 && move)
            withAnimation(Animation::easeInOut(0.2), [&] { move(way); });
        // Reckoned from the row's present centre after `move`, and without animation, so that the
        // row does not lag behind the finger.
        UIView::performWithoutAnimation(
            [&] { row->setTransform(CGAffineTransform::translation(0, middle - row->center().y)); });
    }

    UIView* rowAround() {
        UIView* row = this;
        while (row && !dynamic_cast<RowView*>(row))
            row = row->superview();
        return row;
    }
    double fingerIn(const UIView& row) const { return row.superview()->convertFrom(nullptr, hand).y; }

    // One place up or down, when the row lies over the middle of its neighbour.
    static int wayTo(const UIView& row, double middle) {
        // These stand for a missing neighbour, so that the first row does not go up nor the last
        // one down.
        double above = -1e9, below = 1e9;
        for (const Ref<UIView>& other : row.superview()->subviews()) {
            if (other.get() == &row || !dynamic_cast<RowView*>(other.get())) continue;
            const double place = other->center().y;
            if (place < row.center().y) above = std::max(above, place);
            if (place > row.center().y) below = std::min(below, place);
        }
        // Nearer than half, so that the two do not change back at once.
        const double enough = row.bounds().height() * 0.4;
        // For rows of 50 with centres at 25, 75 and 125, the middle one goes up below 45 and down
        // beyond 105. Having gone up, it has its centre at 25 and returns only beyond 55, so a
        // finger trembling around 45 does not swap them to and fro.
        return middle < above + enough ? -1 : middle > below - enough ? 1 : 0;
    }

    // From the finger to the middle of the row.
    double hold = 0;
    CGPoint hand;
    Ref<EdgeScrolling> scrolling;
};

struct GripHandle {
    std::function<void(int)> move;

    Ref<GripView> makeUIView() const { return make<GripView>(); }
    void updateUIView(GripView& grip) const {
        // Replaced with each update, while the view itself, and with it a drag under way, stays.
        grip.move = move;
        grip.setTintColor(UIColor::named(u"tertiaryLabel"_s));
    }
};

} // namespace

View Grip(std::function<void(int)> move) {
    return View(GripHandle{std::move(move)}).frame(size, size);
}
