#pragma once

#include "platform/ui/UIView.h"

#include <optional>

class CAShapeLayer;
class UIImage;
class UIImageView;
class UILabel;

// A symbol on a disc. A ring around it tells how far that goes: clockwise and yellow for more, the other way and grey
// for less.
class RingTile final : public UIView {
public:
    static constexpr double iconSize = 24;

    struct Contents {
        Ref<UIImage> icon;
        UIColor iconColor = UIColor::white();
        double value = 0;
        // With this value the ring is full.
        double fullValue = 100;
        bool hasRing = true;
        bool isSelected = false;
        // The number takes the place of the symbol.
        bool showsValue = false;

        bool operator==(const Contents&) const = default;
    };

    RingTile();

    void show(const Contents& contents);
    void layoutSubviews() override;

private:
    void drawRing();

    const Ref<CAShapeLayer> surface, track, progress;
    const Ref<UIImageView> icon;
    const Ref<UILabel> number;
    std::optional<Contents> shown;
};
