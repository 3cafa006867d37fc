/*
 * Adds a drag gesture to a view by means of the GroupView around it. View::gesture wraps the view
 * in a DragNode, whose `show` gives the group one recogniser and from then on only exchanges the
 * gesture it reports to. The recogniser turns its movements into values for onChanged and onEnded.
 */
#include "platform/declarative/DragGesture.h"
#include "platform/declarative/GroupPlace.h"
#include "platform/ui/UIPanGestureRecognizer.h"

namespace {

// Takes the place of scrolling around it, and keeps its recogniser when the view is built anew.
class DragNode final : public GroupedNode {
public:
    DragNode(const View& content, const DragGesture& gesture)
        : GroupedNode(content)
        , gesture(std::make_shared<const DragGesture>(gesture)) {}

    void show(GroupView& group) const override {
        group.takesAllTouches = true;
        group.holdsTouches = true;
        if (!group.keeper) {
            const auto drag = make<Drag>();
            group.keeper = drag;
            group.addGestureRecognizer(drag);
        }
        // The cast relies on the keeper of this group having been made above.
        static_cast<Drag&>(*group.keeper).gesture = gesture;
    }

private:
    class Drag final : public UIPanGestureRecognizer {
    public:
        Drag() {
            addAction([this](UIGestureRecognizer&) { moved(); });
        }
        std::shared_ptr<const DragGesture> gesture;

    protected:
        void touchesBegan(const UITouches& touches, const UIEvent& event) override {
            UIPanGestureRecognizer::touchesBegan(touches, event);
            // With a distance below 1 the drag begins at the touch itself, before any movement.
            if (gesture->minimumDistance < 1) setState(State::began);
        }

    private:
        void moved() {
            // The functions called below may build the view anew and replace `gesture`, so this
            // one is kept until they return.
            const auto kept = gesture;
            const CGPoint way = translationIn(view()), speed = velocityIn(view()), place = locationIn(view());
            // The start is the place less the way. The last measure foretells where the drag would
            // run out: a way of 100 at a speed of 400 gives 200.
            const DragGesture::Value value{place, place - way, way, way + speed * 0.25};
            if (state() == State::began || state() == State::changed) {
                if (kept->onChanged) kept->onChanged(value);
            } else if (state() == State::ended || state() == State::cancelled) {
                if (kept->onEnded) kept->onEnded(value);
            }
        }
    };

    const std::shared_ptr<const DragGesture> gesture;
};

} // namespace

View View::gesture(const DragGesture& gesture) const {
    return View(std::make_shared<DragNode>(*this, gesture));
}
