#pragma once

#include "platform/ui/UIControl.h"

// The capsule at the foot of the photo editor, with the ways to work on a photo.
class ModeToolbar final : public UIView {
public:
    enum class Mode { adjust, mask, crop, erase };

    explicit ModeToolbar(const std::vector<Mode>& modes);

    // Another mode was tapped. The toolbar waits to be told whether it is selected then.
    std::function<void(Mode)> onSelect;
    Mode selected() const { return chosen; }
    void select(Mode mode);

    void layoutSubviews() override;
    // Beside the capsule, touches go to what lies behind.
    bool pointInside(CGPoint point) const override;

private:
    class Segment;

    const Ref<UIView> backing;
    std::vector<Ref<Segment>> segments;
    Mode chosen = Mode::adjust;
};
