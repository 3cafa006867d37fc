#include "Vantile/toolbars/GIFAnimationView.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/toolbars/PanelSlider.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int mostRepeats = 99;
constexpr double slowest = 0.25, fastest = 4;
constexpr double chipsTop = 24, chipHeight = 44, gap = 8, stepperTop = 88, stepper = 44, sliderTop = 160;

UIButtonConfiguration highChip() {
    UIButtonConfiguration look = UIButtonConfiguration::chip();
    look.cornerRadius = chipHeight / 2;
    return look;
}

Ref<UIButton> symbolButton(const char* name) {
    const auto button = make<UIButton>(UIButtonConfiguration::panelIcon());
    button->setImage(UIImage::system(QString::fromLatin1(name), symbolBox(20)));
    button->setAccessibilityLabel(QString::fromLatin1(name));
    return button;
}

} // namespace

GIFAnimationView::GIFAnimationView()
    : onceButton(make<UIButton>(highChip()))
    , foreverButton(make<UIButton>(highChip()))
    , minusButton(symbolButton("minus"))
    , plusButton(symbolButton("plus"))
    , repeatCountLabel(make<UILabel>())
    , descriptionLabel(make<UILabel>())
    , speedSlider(panelSlider(u"menu.speed"_s, slowest, fastest, [](double speed) { return decimalText(speed, 2); })) {
    onceButton->setTitle(localized("Count"));
    foreverButton->setTitle(localized("Forever"));
    onceButton->on(UIControlEvents::touchUpInside,
                   weakly(this, [](GIFAnimationView& self) { self.choose(float(self.count)); }));
    foreverButton->on(UIControlEvents::touchUpInside,
                      weakly(this, [](GIFAnimationView& self) { self.choose(repeatForeverValue); }));
    minusButton->on(UIControlEvents::touchUpInside,
                    weakly(this, [](GIFAnimationView& self) { self.choose(float(std::max(self.count - 1, 1))); }));
    plusButton->on(UIControlEvents::touchUpInside, weakly(this, [](GIFAnimationView& self) {
                       self.choose(float(std::min(self.count + 1, mostRepeats)));
                   }));
    speedSlider->additionalPoints = std::vector{1.0};
    // Typed in percent, since numbers are whole.
    speedSlider->valueMultiplier = 100;
    speedSlider->on(UIControlEvents::valueChanged, weakly(this, [](GIFAnimationView& self) {
                        if (self.model()) self.model()->modelChangeState = EditorPreviewModelState::editing;
                        if (self.speedChanged) self.speedChanged(self.speedSlider->value);
                    }));
    speedSlider->on(UIControlEvents::editingDidEnd, weakly(this, [](GIFAnimationView& self) {
                        if (self.model()) self.model()->modelChangeState = EditorPreviewModelState::finished;
                    }));
    repeatCountLabel->setFont(UIFont::system(22, UIFontWeight::bold));
    repeatCountLabel->setTextAlignment(NSTextAlignment::center);
    descriptionLabel->setText(localized("viewer.loop_forever"));
    descriptionLabel->setFont(UIFont::system(15));
    descriptionLabel->setTextColor(UIColor::named(u"secondaryLabel"_s));
    descriptionLabel->setTextAlignment(NSTextAlignment::center);
    for (const Ref<UIView>& view : std::vector<Ref<UIView>>{onceButton, foreverButton, minusButton, plusButton,
                                                            repeatCountLabel, descriptionLabel, speedSlider})
        addSubview(view);
    updateRepeatControls();
}

void GIFAnimationView::show(float repeatCount, double speed) {
    currentRepeatCount = repeatCount;
    speedSlider->value = speed;
    updateRepeatControls();
}

void GIFAnimationView::choose(float repeatCount) {
    currentRepeatCount = repeatCount;
    updateRepeatControls();
    if (repeatCountChanged) repeatCountChanged(repeatCount);
}

void GIFAnimationView::updateRepeatControls() {
    const bool isForever = currentRepeatCount == repeatForeverValue;
    if (!isForever) count = int(currentRepeatCount);
    foreverButton->setSelected(isForever);
    onceButton->setSelected(!isForever);
    repeatCountLabel->setText(QString::number(count));
    for (const Ref<UIView>& view : std::vector<Ref<UIView>>{repeatCountLabel, minusButton, plusButton})
        view->setHidden(isForever);
    descriptionLabel->setHidden(!isForever);
}

void GIFAnimationView::layoutSubviews() {
    const double above = safeAreaInsets().top, middle = bounds().midX();
    const CGSize once = onceButton->intrinsicContentSize(), forever = foreverButton->intrinsicContentSize();
    const double left = middle - (once.width + gap + forever.width) / 2;
    onceButton->setFrame({left, above + chipsTop, once.width, chipHeight});
    foreverButton->setFrame({left + once.width + gap, above + chipsTop, forever.width, chipHeight});
    minusButton->setFrame({middle - 80, above + stepperTop, stepper, stepper});
    plusButton->setFrame({middle + 80 - stepper, above + stepperTop, stepper, stepper});
    repeatCountLabel->setFrame({middle - 36, above + stepperTop, 72, stepper});
    descriptionLabel->setFrame({16, above + stepperTop, bounds().width() - 32, stepper});
    placeInPanel(*speedSlider, *this, above + sliderTop);
}
