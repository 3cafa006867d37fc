#pragma once

#include "platform/ui/UIView.h"

#include <array>

// The ways to set a photo upright: around its middle, tilted backwards or forwards, and to the sides. In degrees.
enum class CropAxis { straighten, vertical, horizontal };

QString title(CropAxis axis);

// A tile for each axis. The selected one is what the ruler changes.
class CropToolsView final : public UIView {
public:
    CropToolsView();

    // Another tile was tapped, or the selected one again.
    std::function<void()> onSelect, onReselect;

    CropAxis selected() const { return chosen; }
    void select(CropAxis axis);
    void setValue(CropAxis axis, double value);
    // While the ruler moves, the selected tile shows its number.
    void setScrubbing(bool isScrubbing);

    void layoutSubviews() override;

private:
    class Tile;

    void refresh();

    std::array<Ref<Tile>, 3> tiles;
    std::array<double, 3> values{};
    CropAxis chosen = CropAxis::straighten;
    bool isScrubbing = false;
};
