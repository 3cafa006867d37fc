#include "Vantile/toolbars/base/CaptionButton.h"

#include "OrvaneKit/BigAreaButton.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double circle = CaptionButton::size.width;

} // namespace

CaptionButton::CaptionButton(const Ref<UIImage>& image, const QString& name, bool isNextStep)
    : UIView(CGRect({}, size))
    , button(make<BigAreaButton>())
    , label(make<UILabel>())
    , isNextStep(isNextStep) {
    constexpr double wider = 8;
    button->setImage(image);
    button->setAccessibilityLabel(name);
    setNameWidth(circle + 2 * wider);
    label->setFont(UIFont::system(11, UIFont::Weight::medium));
    label->setTextColor(UIColor::named(u"label"_s).withAlphaComponent(isNextStep ? 1 : 0.84));
    label->setTextAlignment(NSTextAlignment::center);
    label->setText(name);
    addSubview(label);
    addSubview(button);
    setIsRow(false);
}

void CaptionButton::setIsRow(bool isRow) {
    UIButtonConfiguration look = isNextStep ? UIButtonConfiguration::nextStep() : UIButtonConfiguration::quiet();
    look.cornerRadius = isRow ? 14 : circle / 2;
    look.contentInsets = isRow ? UIEdgeInsets{0, 20, 0, 20} : UIEdgeInsets();
    look.imagePadding = 12;
    look.minimumSize = {circle, isRow ? rowHeight : circle};
    button->setConfiguration(look);
    button->setTitle(isRow ? label->text() : QString());
    button->setFrame(isRow ? bounds() : CGRect(0, 0, circle, circle));
    // The name belongs to it.
    button->hitInsets = isRow ? UIEdgeInsets() : UIEdgeInsets{0, 0, circle - size.height, 0};
    label->setHidden(isRow);
}

void CaptionButton::setNameWidth(double width) {
    constexpr double height = 13;
    label->setFrame({(size.width - width) / 2, size.height - height, width, height});
}
