#pragma once

#include "platform/declarative/View.h"

// A strip from black through all hues to white, with a thumb on it.
struct HueSlider {
    Binding<UIColor> selectedColor;

    struct State : ObservableObject {
        explicit State(const HueSlider& slider);
        Published<double> position;
    };
    View body(const Ref<State>& s) const;
};
