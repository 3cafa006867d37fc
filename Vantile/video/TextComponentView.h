#pragma once

#include "Vantile/video/ComponentView.h"
#include "platform/foundation/Token.h"

class CAGradientLayer;
class UIButton;
class UIImageView;
class UILabel;

// The bar of an element of the page, with its picture and its title, and how it comes and goes.
class TextComponentView final : public ComponentView {
public:
    explicit TextComponentView(const Ref<EditorPreviewModel>& model);

    void setSecondWidth(double width) override;
    // The title stays in sight.
    void setOffset(double offset) override;

    void layoutSubviews() override;

private:
    void follow();
    void updateSoon();
    void update();
    void placeTitle();

    const Ref<UIView> shade;
    // As wide as the animations are long.
    const Ref<CAGradientLayer> animationInLayer, animationOutLayer;
    const Ref<UIView> animationLoopView;
    const Ref<UIView> titleView;
    const Ref<UIImageView> imageView;
    const Ref<UILabel> label;
    const Ref<UIImageView> hiddenView;
    const Ref<UIButton> unlockButton;

    Tokens subscriptions;
    double secondWidth = 40, offset = 0;
    bool isWaiting = false;
};
