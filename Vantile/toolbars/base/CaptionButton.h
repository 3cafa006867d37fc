#pragma once

#include "platform/ui/UIView.h"

class BigAreaButton;
class UIImage;
class UILabel;

// A round button over its name. The next step of the screen is yellow.
class CaptionButton final : public UIView {
public:
    static constexpr CGSize size{56, 77};

    CaptionButton(const Ref<UIImage>& image, const QString& name, bool isNextStep);

    // The name stands beside the symbol, in a row of the width of the view.
    void setIsRow(bool isRow);
    static constexpr double rowHeight = 52;

    const Ref<BigAreaButton> button;
    // Usually a little wider than the button.
    void setNameWidth(double width);

private:
    const Ref<UILabel> label;
    const bool isNextStep;
};
