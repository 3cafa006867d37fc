#pragma once

#include "platform/declarative/LazyPlace.h"
#include "platform/ui/ListCell.h"
#include "platform/ui/SwipedCell.h"

class UIPanGestureRecognizer;

// An entry of a list in its group.
View ListRow(const View& contents, const LazyNeighbours& neighbours);

// Of the rows of a list, where they stand on another ground.
extern const EnvironmentKey<UIColor> rowSurface;

// The classic view behind it.
class RowView final : public ListCell {
public:
    RowView();

    void show(const LazyNeighbours& neighbours, const UIColor& background);
    // A button within is held down.
    void setPressed(bool isPressed);
    void setRemoval(std::function<void()> remove);
    Ref<UIView> hitTest(CGPoint point) override;
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;
    bool openMenu(CGPoint point) override;
    void layoutSubviews() override;

private:
    void swiped(UIPanGestureRecognizer& recognizer);

    std::function<void()> remove;
    Ref<UIPanGestureRecognizer> swipe;
    Ref<SwipedCell> open;
    const Ref<CALayer> line = make<CALayer>();
    UIColor surface;
};
