#pragma once

#include "platform/declarative/View.h"

// A card on which a whole number is typed. Shown and typed are values times `valueMultiplier`.
struct NumberInputAlert {
    // As it is shown.
    QString title;
    // Under the title. Without one it names the bounds.
    QString message = {};
    // Numbers that a tap writes into the field.
    std::vector<double> quickValues = {};
    double minValue = 0, maxValue = 1;
    double valueMultiplier = 1;
    // What stands in the field at first.
    std::optional<double> initialValue = {};
    // Only hears of values within the bounds.
    std::function<void(double)> onConfirm = {};

    struct State : ObservableObject {
        explicit State(const NumberInputAlert& alert);

        Published<QString> text;
        Published<bool> hasFocus = false;
    };
    View body(const Ref<State>& s) const;

    // The limits of what can be typed.
    std::int64_t lowestNumber() const;
    std::int64_t highestNumber() const;
};

// Above whatever a person sees. The card closes itself.
void present(const NumberInputAlert& alert);
