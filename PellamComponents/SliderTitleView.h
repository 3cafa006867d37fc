#pragma once

#include "platform/declarative/View.h"

// What the title of a slider says. Whoever owns it writes new values at any time.
class SliderTitleModel final : public ObservableObject {
public:
    explicit SliderTitleModel(const QString& title = {}, const QString& numberText = {})
        : title(title)
        , numberText(numberText) {}

    // A text, or the key of one.
    Published<QString> title;
    Published<QString> numberText;
    // Whether the setting has an effect; if not, the number is grey.
    Published<bool> isActive = true;
};

// "Length (05:00)": a tap on the number leads to where it is typed. With an action for it, a lock follows.
struct SliderTitleView {
    Ref<SliderTitleModel> model;
    std::function<void()> onNumberTap = {};
    std::function<void()> onLockTap = {};

    struct State : ObservableObject {
        Published<bool> isLocked = false;
    };
    View body(const Ref<State>& s) const;
};
