#pragma once

#include "platform/ui/UIButton.h"

// Shrinks a little and gets half clear under a finger. That it was taken away, as by a list that scrolls, can be felt.
class HighlightButton : public UIButton {
public:
    explicit HighlightButton(bool shouldHighlight = true, bool shouldVibro = true);

    // Without it nothing is felt either.
    bool shouldHighlight;
    bool shouldVibro;

    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void touchesCancelled(const UITouches& touches, const UIEvent& event) override;

private:
    void show(double scale);
};
