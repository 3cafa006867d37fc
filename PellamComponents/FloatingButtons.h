#pragma once

#include "platform/foundation/Object.h"
#include "platform/ui/UIButtonConfiguration.h"

#include <QString>

#include <functional>
#include <vector>

class UIButton;
class UIStackView;
class UIViewController;

// What a screen offers before all else. On a phone these buttons float at its foot; where there is room they stand at
// the end of the bar above it, so that nothing lies on a wall of pictures.
class FloatingButtons final : public Object {
public:
    // Of a screen in a navigation stack, which calls `layOut` whenever it is laid out.
    explicit FloatingButtons(UIViewController& screen);

    Ref<UIButton> add(const UIButtonConfiguration& look, const char* title, const char* symbol,
                      std::function<void()> action);
    // Shows the buttons of this moment, from left to right.
    void show(const std::vector<Ref<UIButton>>& buttons);
    void layOut();
    bool isInBar() const { return inBar; }

private:
    void place();

    UIViewController& screen;
    const Ref<UIStackView> foot;
    std::vector<Ref<UIButton>> shown;
    bool inBar = false;
};
