#include "Vantile/catalogue/MenuButton.h"

#include "PellamFoundation/HexColors.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UIFeedbackGenerator.h"

using namespace Qt::StringLiterals;

MenuButton::MenuButton(const QString& title) {
    setTitle(localized(title));
    setHighlighted(false);
    addTarget(this, &MenuButton::pressed, UIControlEvents::touchUpInside);
}

void MenuButton::pressed() {
    UISelectionFeedbackGenerator().selectionChanged();
}

void MenuButton::setHighlighted(bool isHighlighted) {
    UIButton::setHighlighted(isHighlighted);
    setBackgroundColor(isHighlighted ? rgb(0x333333) : UIColor::named(u"menuButtonColor"_s));
}
