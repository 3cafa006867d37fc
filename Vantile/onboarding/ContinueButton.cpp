/*
 * Styles the continue button, pins it in the middle of the page's foot at 180 by 74 points and
 * returns it without an action, which is left to the caller.
 */
#include "Vantile/onboarding/ContinueButton.h"

#include "OrvaneKit/StyleObject.h"

Ref<BigAreaButton> addContinueButton(UIView& page) {
    const auto button = make<BigAreaButton>(true);
    style(button)
        .cornerRadius(24)
        .borderColor(UIColor::white().withAlphaComponent(0.9))
        .borderWidth(2.5)
        .title("onboarding3.continue")
        .font(UIFont::system(15, UIFont::Weight::bold).expanded())
        .titleColor(UIColor::white());
    button->pin(Anchor::width, 180);
    button->pin(Anchor::height, 74);
    button->pin(Anchor::centerX);
    button->pin(Anchor::bottom, -24);
    page.addSubview(button);
    return button;
}
