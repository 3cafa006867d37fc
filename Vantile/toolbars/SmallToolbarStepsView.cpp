#include "Vantile/toolbars/SmallToolbarStepsView.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIFeedbackGenerator.h"

using namespace Qt::StringLiterals;

SmallToolbarStepsView::SmallToolbarStepsView()
    : backButton(make<UIButton>()) {
    backButton->setImage(UIImage::system(u"chevron.left"_s, {.pointSize = 16}));
    backButton->setTintColor(UIColor::white());
    backButton->setAccessibilityLabel(localized("editor.back"));
    backButton->on(UIControlEvents::touchUpInside, [this] { goBack(); });
    addSubview(backButton);
}

void SmallToolbarStepsView::showStep(const Ref<UIView>& step) {
    if (!steps.empty()) steps.back()->setHidden(true);
    steps.push_back(step);
    addSubview(step);
    setNeedsLayout();
}

bool SmallToolbarStepsView::goBack() {
    if (steps.size() < 2) return false;
    UISelectionFeedbackGenerator().selectionChanged();
    steps.back()->removeFromSuperview();
    steps.pop_back();
    steps.back()->setHidden(false);
    setNeedsLayout();
    return true;
}

void SmallToolbarStepsView::layoutSubviews() {
    constexpr double backWidth = 44;
    const double left = steps.size() < 2 ? 0 : backWidth;
    backButton->setHidden(left == 0);
    backButton->setFrame({0, 0, backWidth, bounds().height()});
    if (!steps.empty()) steps.back()->setFrame({left, 0, bounds().width() - left, bounds().height()});
}
