#pragma once

#include "platform/declarative/LazyPlace.h"

// An entry of a list in its group.
View ListRow(const View& contents, const LazyNeighbours& neighbours);

// Of the rows of a list, where they stand on another ground.
extern const EnvironmentKey<UIColor> rowSurface;

// The classic view behind it.
class RowView final : public UIView {
public:
    RowView();

    void show(const LazyNeighbours& neighbours, const UIColor& background);
    // A button within is held down.
    void setPressed(bool isPressed);
    Ref<UIView> hitTest(CGPoint point) override;
    void layoutSubviews() override;

private:
    const Ref<CALayer> line = make<CALayer>();
    UIColor surface;
};
