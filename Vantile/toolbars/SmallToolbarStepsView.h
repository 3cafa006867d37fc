#pragma once

#include "Vantile/toolbars/SmallToolbarCustomView.h"

class UIButton;

// A panel in the strip that leads from one choice to the next. Each takes the place of the one before, to which there
// is a way back.
class SmallToolbarStepsView : public SmallToolbarCustomView {
public:
    SmallToolbarStepsView();

    bool goBack() override;
    void layoutSubviews() override;

protected:
    void showStep(const Ref<UIView>& step);

private:
    std::vector<Ref<UIView>> steps;
    const Ref<UIButton> backButton;
};
