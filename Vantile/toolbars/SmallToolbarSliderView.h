#pragma once

#include "Vantile/toolbars/SmallToolbarCustomView.h"
#include "platform/foundation/Property.h"

#include <functional>

class SmallSlider;
class SmallToolbarCell;

// A number of an element: the way to its panel, and a slider. A whole drag is one step of undo.
class SmallToolbarSliderView final : public SmallToolbarCustomView {
public:
    SmallToolbarSliderView();

    const Ref<SmallToolbarCell> toolbarActionCell;
    const Ref<SmallSlider> sliderView;
    // Hears each value.
    std::function<void(double)> handler;
    // Keeps the slider with what the element has, which undo may change.
    void follow(const Property<double>& value);
    Token following;
    void show(double value);

    void layoutSubviews() override;

private:
    void sliderValueChanged();
    void sliderValueFinished();
};
