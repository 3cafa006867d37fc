#pragma once

#include "platform/ui/UIView.h"

#include <functional>

class UIButton;

// The values that people want most, side by side below a slider. The present one is marked.
class QuickValues final : public UIView {
public:
    // The text says what a value is called.
    QuickValues(std::vector<double> values, const std::function<QString(double)>& text,
                std::function<void(double)> chosen);

    void show(double value);
    void layoutSubviews() override;

    static constexpr double height = 36;

private:
    const std::vector<double> values;
    std::vector<Ref<UIButton>> buttons;
};
