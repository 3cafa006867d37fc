#pragma once

#include "platform/graphics/UIColor.h"
#include "platform/graphics/UIFont.h"
#include "platform/ui/ListCell.h"

#include <functional>

using namespace Qt::StringLiterals;

class UIButton;

// Something to do with an item, which a swipe uncovers. Afterwards the cell slides back.
struct UISwipeAction {
    QString title;
    std::function<void()> handler;
    UIColor backgroundColor = UIColor::named(u"systemRed"_s);
    UIFont font = UIFont::system(13, UIFont::Weight::bold);
    double minimumWidth = 80;
};

// A cell whose contents are pulled aside, with actions in the place that they leave. All is as before once the object
// is gone.
class SwipedCell final : public Object {
public:
    // Where the actions lie, the first of them outermost.
    enum class Side { left, right };

    // `settled` is called when the cell is closed again.
    SwipedCell(const Ref<ListCell>& cell, Side side, std::vector<UISwipeAction> actions, std::function<void()> settled);
    ~SwipedCell() override;

    const Ref<ListCell>& cell() const { return swiped; }
    // How far the finger has gone from where the cell was.
    void pull(double way);
    // Stays open, closes, or does the first action at once when it was pulled almost all the way.
    void release(double velocity);
    void open();
    void close();
    // Whether a view belongs to the actions.
    bool offers(const UIView& view) const { return view.isDescendantOf(*strip); }

private:
    // Positive where the finger uncovers more.
    double outward(double way) const { return side == Side::right ? -way : way; }
    void run(std::size_t action);
    void uncover(double width);
    void slideTo(double width, std::function<void()> then = {});

    const Ref<ListCell> swiped;
    const Side side;
    const std::vector<UISwipeAction> actions;
    const std::function<void()> settled;
    const Ref<UIView> strip = make<UIView>();
    const bool clipped;
    double openWidth = 0;
    double start = 0;
    double uncovered = 0;
};
