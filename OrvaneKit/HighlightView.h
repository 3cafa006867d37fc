#pragma once

#include "platform/ui/UIView.h"

// Shrinks a little under a finger, and gets half clear if it should.
class HighlightView : public UIView {
public:
    explicit HighlightView(bool needHighlight = true, double scaleBy = 0.97);

    bool needHighlight;
    double scaleBy;
    // Whether the touch can be felt.
    bool withVibro = false;

    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void touchesCancelled(const UITouches& touches, const UIEvent& event) override;
};
