#pragma once

#include "platform/ui/ReadTogether.h"
#include "platform/ui/UIView.h"

#include <optional>
#include <vector>

class UIButton;
class UIScrollView;

// The shapes that a crop can have, lying or standing.
class AspectRatioBar final : public UIView, public ReadTogether {
public:
    AspectRatioBar();

    // Width / height; nothing for a free crop.
    std::function<void(std::optional<double> ratio)> onSelect;

    // Marks the shape that a crop has. `imageRatio` is that of the whole photo.
    void show(std::optional<double> ratio, double imageRatio);
    // Several rows in place of a long one.
    void setWraps(bool wraps);
    void layoutSubviews() override;

private:
    std::optional<double> ratioOf(std::size_t place, bool lies) const;
    void choose();
    void refresh();

    const Ref<UIButton> portrait, landscape;
    const Ref<UIScrollView> scroller;
    std::vector<Ref<UIButton>> buttons;
    double imageRatio = 1;
    // Nothing when the crop has a shape of its own.
    std::optional<std::size_t> selected = 0;
    bool isLandscape = false, isWrapped = false;
};
