#include "Vantile/catalogue/PickerViewButton.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

PickerViewButton::PickerViewButton(const QString& text)
    : name(make<UILabel>()) {
    layer()->setCornerRadius(18);
    setClipsToBounds(true);
    adjustsImageWhenHighlighted = false;
    name->setText(localized(text));
    name->setAdjustsFontSizeToFitWidth(true);
    name->setMinimumScaleFactor(0.7);
    addSubview(name);
    setAccessibilityLabel(name->text());
    setHighlighted(false);
}

void PickerViewButton::setIcon(const Ref<UIImage>& image) {
    icon = make<UIImageView>(image);
    icon->setTintColor(UIColor::white());
    icon->setContentMode(UIViewContentMode::scaleAspectFit);
    addSubview(icon);
    name->setFont(UIFont::system(11, UIFont::Weight::medium));
    name->setTextColor(UIColor::named(u"label"_s));
    name->setTextAlignment(NSTextAlignment::center);
}

void PickerViewButton::setSample(const Ref<UIView>& view) {
    sample = view;
    sample->setUserInteractionEnabled(false);
    addSubview(sample);
    name->setFont(UIFont::system(11, UIFont::Weight::medium));
    name->setTextColor(UIColor::named(u"secondaryLabel"_s));
}

void PickerViewButton::setHighlighted(bool isHighlighted) {
    UIButton::setHighlighted(isHighlighted);
    const UIColor surface = UIColor::named(u"toolbarItemBackgroundColor"_s);
    setBackgroundColor(isHighlighted ? surface.withAlphaComponent(0.2) : surface);
}

void PickerViewButton::layoutSubviews() {
    UIButton::layoutSubviews();
    const CGSize size = bounds().size;
    if (icon) {
        icon->setFrame({(size.width - 28) / 2, 16, 28, 28});
        name->setFrame({1, 56, size.width - 2, 14});
    } else {
        // Drawn for a phone's card. In a narrower one all of it is smaller.
        constexpr double drawnWidth = 150, height = 50;
        const double scale = std::min(1.0, (size.width - 28) / drawnWidth);
        sample->setTransform({});
        sample->setFrame({14, 12, drawnWidth, height});
        sample->setCenter({14 + drawnWidth * scale / 2, 12 + height / 2});
        sample->setTransform(CGAffineTransform::scale(scale, scale));
        name->setFrame({14, size.height - 24, size.width - 28, 14});
    }
}
