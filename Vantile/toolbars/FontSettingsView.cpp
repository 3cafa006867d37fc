#include "Vantile/toolbars/FontSettingsView.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/toolbars/AlignmentView.h"
#include "Vantile/toolbars/PanelSlider.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIButton.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 16, top = 8, rowHeight = 44, firstSlider = 64, sliderStep = 82;
constexpr double widestSpacing = 100, smallest = 0.1, usual = 0.5, largest = 1.5, pointsOfSize = 200;

UIButtonConfiguration round() {
    UIButtonConfiguration look = UIButtonConfiguration::panelIcon();
    look.cornerRadius = rowHeight / 2;
    return look;
}

} // namespace

FontSettingsView::FontSettingsView()
    : alignmentView(make<AlignmentView>())
    , letterSpacingSlider(panelSlider(u"toolbar.letter_spacing"_s, -widestSpacing, widestSpacing, integerText))
    , lineSpacingSlider(panelSlider(u"toolbar.line_spacing"_s, -widestSpacing, widestSpacing, integerText))
    , fontSizeSlider(panelSlider(u"toolbar.font_size"_s, smallest, largest,
                                 [](double value) { return integerText(value * pointsOfSize); }))
    , automaticButton(make<UIButton>(round())) {
    fontSizeSlider->valueMultiplier = pointsOfSize;
    fontSizeSlider->additionalPoints = std::vector{usual};
    letterSpacingSlider->additionalPoints = std::vector{0.0};
    lineSpacingSlider->additionalPoints = std::vector{0.0};
    prepare(*letterSpacingSlider, [this] {
        if (letterSpacingChanged) letterSpacingChanged(letterSpacingSlider->value);
    });
    prepare(*lineSpacingSlider, [this] {
        if (lineSpacingChanged) lineSpacingChanged(lineSpacingSlider->value);
    });
    prepare(*fontSizeSlider, [this] {
        if (fontSizeChanged) fontSizeChanged(false, fontSizeSlider->value);
    });
    automaticButton->setImage(UIImage::system(u"textformat.size"_s, symbolBox(20)));
    automaticButton->setAccessibilityLabel(u"textformat.size"_s);
    automaticButton->on(UIControlEvents::touchUpInside, weakly(this, [](FontSettingsView& self) {
                            if (self.fontSizeChanged)
                                self.fontSizeChanged(!self.automaticButton->isSelected(), self.fontSizeSlider->value);
                        }));
    addSubview(alignmentView);
    addSubview(automaticButton);
}

void FontSettingsView::prepare(BigSlider& slider, const std::function<void()>& tell) {
    slider.on(UIControlEvents::valueChanged, weakly(this, [tell](FontSettingsView& self) {
                  if (self.model()) self.model()->modelChangeState = EditorPreviewModelState::editing;
                  tell();
              }));
    slider.on(UIControlEvents::editingDidEnd, weakly(this, [](FontSettingsView& self) {
                  if (self.model()) self.model()->modelChangeState = EditorPreviewModelState::finished;
              }));
    addSubview(Ref<UIView>(&slider));
}

void FontSettingsView::bind(const Published<double>& fontSize, const Published<bool>& automaticFontSize) {
    subscriptions = {};
    subscriptions.add(
        fontSize.sink(weakly(this, [](FontSettingsView& self, double size) { self.fontSizeSlider->value = size; })));
    subscriptions.add(automaticFontSize.sink(weakly(this, [](FontSettingsView& self, bool isAutomatic) {
        self.automaticButton->setSelected(isAutomatic);
        self.fontSizeSlider->isIgnored = isAutomatic;
    })));
}

void FontSettingsView::layoutSubviews() {
    const double above = safeAreaInsets().top;
    const double side = rowHeight, width = bounds().width() - 2 * margin;
    alignmentView->setFrame({margin, above + top, width - side - 12, side});
    automaticButton->setFrame({margin + width - side, above + top, side, side});
    double y = above + firstSlider;
    for (const Ref<BigSlider>& slider : {letterSpacingSlider, lineSpacingSlider, fontSizeSlider}) {
        if (slider->isHidden()) continue;
        placeInPanel(*slider, *this, y);
        y += sliderStep;
    }
}
