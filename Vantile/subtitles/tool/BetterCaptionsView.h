#pragma once

#include "platform/foundation/Token.h"
#include "platform/ui/UIView.h"

class CaptionModel;
class UIButton;
class UILabel;

// Offers to fetch what better captions need, and tells how far that is. Empty as soon as it is there, or without an
// engine that could use it.
class BetterCaptionsView final : public UIView {
public:
    explicit BetterCaptionsView(const Ref<CaptionModel>& model);
    ~BetterCaptionsView() override;

    void layoutSubviews() override;

    static constexpr double height = 32;

private:
    void update();
    void pressed();

    const Ref<CaptionModel> model;
    const Ref<UILabel> note;
    const Ref<UIButton> button;
    Tokens subscriptions;
};
