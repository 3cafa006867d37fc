#include "Vantile/catalogue/PickerViewButton.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

PickerViewButton::PickerViewButton(const QString& text)
    : name(make<UILabel>()) {
    layer()->setCornerRadius(18);
    setClipsToBounds(true);
    adjustsImageWhenHighlighted = false;
    name->setText(localized(text));
    name->setAdjustsFontSizeToFitWidth(true);
    name->setMinimumScaleFactor(0.8);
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
    name->setTextColor(UIColor::named(QStringLiteral("label")));
    name->setTextAlignment(NSTextAlignment::center);
}

void PickerViewButton::setSample(const Ref<UIView>& view) {
    sample = view;
    sample->setUserInteractionEnabled(false);
    addSubview(sample);
    name->setFont(UIFont::system(11, UIFont::Weight::medium));
    name->setTextColor(UIColor::named(QStringLiteral("secondaryLabel")));
}

void PickerViewButton::setHighlighted(bool isHighlighted) {
    UIButton::setHighlighted(isHighlighted);
    const UIColor surface = UIColor::named(QStringLiteral("toolbarItemBackgroundColor"));
    setBackgroundColor(isHighlighted ? surface.withAlphaComponent(0.2) : surface);
}

void PickerViewButton::layoutSubviews() {
    UIButton::layoutSubviews();
    const CGSize size = bounds().size;
    if (icon) {
        icon->setFrame({(size.width - 28) / 2, 16, 28, 28});
        name->setFrame({4, 56, size.width - 8, 14});
    } else {
        sample->setFrame({14, 12, size.width - 28, 50});
        name->setFrame({14, size.height - 24, size.width - 28, 14});
    }
}
