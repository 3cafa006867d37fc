#pragma once

#include "platform/declarative/LazyPlace.h"
#include "platform/ui/ListCell.h"
#include "platform/ui/SwipedCell.h"

class UIPanGestureRecognizer;

// An entry of a list in its group.
View ListRow(const View& contents, const LazyNeighbours& neighbours);

// Of the rows of a list, where they stand on another ground.
extern const EnvironmentKey<UIColor> rowSurface;
// What controls stand on, a step nearer than what is around them. For the body that is being built.
UIColor controlSurface();

// The classic view behind it.
class RowView final : public ListCell {
public:
    RowView();

    void show(const LazyNeighbours& neighbours, const UIColor& background);
    // Where the line below begins. Without one there is none above either.
    void setLine(std::optional<double> start);
    // A button within is held down.
    void setPressed(bool isPressed);
    void setRemoval(std::function<void()> remove);
    Ref<UIView> hitTest(CGPoint point) override;
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;
    bool openMenu(CGPoint point) override;
    void layoutSubviews() override;

private:
    void showLine();
    void swiped(UIPanGestureRecognizer& recognizer);

    std::function<void()> remove;
    Ref<UIPanGestureRecognizer> swipe;
    Ref<SwipedCell> open;
    const Ref<CALayer> line = make<CALayer>();
    std::optional<double> lineStart;
    LazyNeighbours neighbours;
    UIColor surface;
};
