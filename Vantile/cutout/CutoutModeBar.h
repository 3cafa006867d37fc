#pragma once

#include "PhotoEditorKit/CapsuleBar.h"

// Whether the brush takes away from the cut-out or brings back.
class CutoutModeBar final : public CapsuleBar {
public:
    enum class Mode { erase, restore };

    CutoutModeBar();

    std::function<void(Mode)> onMode;
    Mode mode() const { return Mode(chosenIndex()); }

protected:
    void tapped(int choice) override;
};
