#include "Vantile/toolbars/base/CaptionButton.h"

#include "OrvaneKit/BigAreaButton.h"
#include "platform/ui/UILabel.h"

CaptionButton::CaptionButton(const Ref<UIImage>& image, const QString& name, bool isNextStep)
    : UIView(CGRect({}, size))
    , button(make<BigAreaButton>())
    , label(make<UILabel>()) {
    constexpr double circle = size.width, wider = 8;
    UIButtonConfiguration look = isNextStep ? UIButtonConfiguration::nextStep() : UIButtonConfiguration::quiet();
    look.cornerRadius = circle / 2;
    look.contentInsets = {};
    look.minimumSize = {circle, circle};
    button->setConfiguration(look);
    button->setImage(image);
    button->setAccessibilityLabel(name);
    button->setFrame({0, 0, circle, circle});
    // The name belongs to it.
    button->hitInsets = {0, 0, circle - size.height, 0};

    setNameWidth(circle + 2 * wider);
    label->setFont(UIFont::system(11, UIFont::Weight::medium));
    label->setTextColor(UIColor::named(QStringLiteral("label")).withAlphaComponent(isNextStep ? 1 : 0.84));
    label->setTextAlignment(NSTextAlignment::center);
    label->setText(name);
    addSubview(label);
    addSubview(button);
}

void CaptionButton::setNameWidth(double width) {
    constexpr double height = 13;
    label->setFrame({(size.width - width) / 2, size.height - height, width, height});
}
