#pragma once

#include "platform/ui/UIViewController.h"

#include <utility>

// How fast or how long a clip plays, in a bubble or in a panel.
class ClipPaceViewController : public UIViewController {
public:
    // In a panel, with the usual values below the slider.
    bool staysOpen = false;

    // While it changes the clip itself it knows what it shows. Made anew, it would lose the keys and the slider's grip.
    bool isChangingClip() const { return isChanging; }

protected:
    void change(const auto& work) {
        const bool wasChanging = std::exchange(isChanging, true);
        work();
        isChanging = wasChanging;
    }

private:
    bool isChanging = false;
};
