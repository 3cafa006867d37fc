#pragma once

#include "platform/ui/UIView.h"

class UIStackView;

// A hint on glass near the foot of a screen. Any tap on it takes it away, for good.
class TutorialCardView final : public UIView {
public:
    // The symbol stands above the message; without a name there is none.
    TutorialCardView(const QString& message, const QString& iconSystemName, bool showsCloseButton);

    // `margin` from both sides, and `bottomInset` above another view, or above the foot of the container. Once it is
    // there, this only moves it, for a container of another size.
    void presentIn(UIView& container, double margin, const UIView* pinBottomTo = nullptr, double bottomInset = 0);
    void dismiss();
    // When it is gone. Whoever wants to hear it keeps the card until then.
    std::function<void()> onClose;

    CGSize intrinsicContentSize() const override;
    double intrinsicHeight(double width) const override;

private:
    const Ref<UIStackView> texts;
    bool didDismiss = false;
};
