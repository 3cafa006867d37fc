/*
 * Slides a list cell sideways to uncover a strip of action buttons. During a swipe, the finger's
 * way is turned into an uncovered width; on release, width and speed decide whether the cell
 * opens, closes or runs its first action. All of this ends in one method that moves the contents
 * and the strip together, either directly or inside an animation.
 */
#include "platform/ui/SwipedCell.h"

#include "platform/ui/UIButton.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double slideDuration = 0.25;
// So much of the cell has to be uncovered for the first action to run by itself.
constexpr double wholeSweep = 0.75;
// Points a second.
constexpr double flick = 300;

} // namespace

SwipedCell::SwipedCell(const Ref<ListCell>& cell, Side side, std::vector<UISwipeAction> given,
                       std::function<void()> settled)
    : swiped(cell)
    , side(side)
    , actions(std::move(given))
    , settled(std::move(settled))
    , clipped(cell->clipsToBounds()) {
    cell->setClipsToBounds(true);
    strip->setClipsToBounds(true);
    cell->addSubview(strip);
    for (std::size_t i = 0; i < actions.size(); ++i) {
        const UISwipeAction& action = actions[i];
        UIButtonConfiguration look;
        look.font = action.font;
        look.foregroundColor = UIColor::named(u"editorVCBackgroundColor"_s);
        look.backgroundColor = action.backgroundColor;
        look.cornerRadius = 0;
        look.minimumSize = {action.minimumWidth, 0};
        const auto button = make<UIButton>(look, action.title);
        button->on(UIControlEvents::touchUpInside, weakly(this, [i](SwipedCell& self) { self.run(i); }));
        openWidth += button->intrinsicContentSize().width;
        strip->addSubview(button);
    }
}

SwipedCell::~SwipedCell() {
    strip->removeFromSuperview();
    swiped->shiftContents(0);
    swiped->setClipsToBounds(clipped);
}

void SwipedCell::pull(double way) {
    // An opened cell starts from its open width, so that a second pull goes on from there. On the
    // right side a way of -50 uncovers 50 more.
    uncover(std::clamp(start + outward(way), 0.0, swiped->bounds().width()));
}

void SwipedCell::release(double velocity) {
    if (uncovered > swiped->bounds().width() * wholeSweep) return run(0);
    const double speed = outward(velocity);
    // A flick counts more than the place. With an open width of 160, a slow release opens beyond
    // 80, but a flick back closes even from 150.
    if (speed > flick || (speed > -flick && uncovered > openWidth / 2)) return open();
    close();
}

void SwipedCell::open() {
    start = openWidth;
    slideTo(openWidth);
}

void SwipedCell::close() {
    slideTo(0, weakly(this, [](SwipedCell& self) { self.settled(); }));
}

void SwipedCell::run(std::size_t action) {
    // The handler may drop the last outside reference, while the actions that hold it belong to
    // this object.
    const Ref<SwipedCell> alive(this);
    close();
    if (actions[action].handler) actions[action].handler();
}

void SwipedCell::slideTo(double width, std::function<void()> then) {
    UIView::animate(
        slideDuration, [&] { uncover(width); },
        [then = std::move(then)](bool) {
            if (then) then();
        });
}

// The buttons keep to the contents, and share what is more than they need.
void SwipedCell::uncover(double width) {
    uncovered = width;
    const CGSize size = swiped->bounds().size;
    const bool isRight = side == Side::right;
    swiped->shiftContents(isRight ? -width : width);
    strip->setFrame({isRight ? size.width - width : 0, 0, width, size.height});
    const double stretch = std::max(width / openWidth, 1.0);
    // Two buttons of 80 on the right, 80 uncovered: the first starts at 80, outside the strip, and
    // the second at 0, so the last action shows first. With 240 uncovered the stretch is 1.5, and
    // each gets 120.
    double reach = std::max(width, openWidth);
    for (const auto& button : strip->subviews()) {
        const double own = button->intrinsicContentSize().width * stretch;
        button->setFrame({isRight ? reach - own : width - reach, 0, own, size.height});
        reach -= own;
    }
}
