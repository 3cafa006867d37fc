#pragma once

#include "platform/foundation/NumberTexts.h"
#include "platform/graphics/UIFont.h"
#include "platform/ui/UIView.h"

// A number whose digits roll when it changes, like those of a counter. It stands in the middle of the view.
class RollingNumberView final : public UIView {
public:
    // `text` writes the number; whatever is no digit in it just stands there.
    explicit RollingNumberView(std::function<QString(double)> text = wholeNumberText);
    ~RollingNumberView() override;

    void setValue(double value);
    void setFont(const UIFont& font);
    void setTextColor(const UIColor& color);

    CGSize intrinsicContentSize() const override;
    void layoutSubviews() override;
    QString accessibilityLabel() const override { return shown; }

private:
    class Cell;
    void rebuild();

    const std::function<QString(double)> text;
    QString shown;
    UIFont font;
    UIColor textColor = UIColor::white();
    std::vector<Ref<Cell>> cells;
};
