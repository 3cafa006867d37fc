#pragma once

#include "PhotoEditorKit/CapsuleBar.h"

// The ways to work on a photo, at the foot of the photo editor.
class ModeToolbar final : public CapsuleBar {
public:
    enum class Mode { adjust, mask, crop, erase };

    explicit ModeToolbar(const std::vector<Mode>& modes);

    // Another mode was tapped. The toolbar waits to be told whether it is selected then.
    std::function<void(Mode)> onSelect;
    Mode selected() const { return modes[std::size_t(chosenIndex())]; }
    void select(Mode mode);

protected:
    void tapped(int choice) override;

private:
    const std::vector<Mode> modes;
};
