#pragma once

#include "platform/graphics/UIColor.h"
#include "platform/ui/UIView.h"

#include <functional>
#include <optional>

// Short titles below each other at the edge of a list. A finger that comes to one is led there.
class SectionIndexView final : public UIView {
public:
    // `chosen` gets the number of the title.
    explicit SectionIndexView(std::function<void(int)> chosen);

    static constexpr double width = 24;

    const QStringList& titles() const { return all; }
    void setTitles(const QStringList& titles);
    // Without a colour of its own it has the tint of the list.
    void setColor(const std::optional<UIColor>& color);
    // At rest, and while a finger is on it.
    void setBackgrounds(const UIColor& resting, const std::optional<UIColor>& tracking);

    void layoutSubviews() override;
    void tintColorDidChange() override;
    Ref<UIView> hitTest(CGPoint point) override;
    bool yieldsToScrolling() const override { return false; }
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void touchesCancelled(const UITouches& touches, const UIEvent& event) override;

private:
    void follow(const UITouches& touches);
    void release();
    void showColors();

    const std::function<void(int)> chosen;
    QStringList all;
    std::optional<UIColor> color, tracking;
    UIColor resting;
    // From the first to the last line.
    double top = 0, length = 0;
    std::optional<int> latest;
};
