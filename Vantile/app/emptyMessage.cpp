/*
 * Builds a centred column of symbol, title and hint and returns it without a parent, so the caller
 * adds it to a view. The hint label stays the caller's: it is restyled here but its text is left
 * alone, so the wording can be set before or after.
 */
#include "Vantile/app/emptyMessage.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIStackView.h"

Ref<UIStackView> emptyMessage(const char* symbol, const char* text, const Ref<UILabel>& hint) {
    const auto sign = make<UIImageView>(UIImage::system(symbol, {.pointSize = 32}));
    sign->setTintColor(UIColor::named("secondaryLabel"));
    sign->setContentMode(UIViewContentMode::center);
    const auto title = make<UILabel>();
    title->setText(localized(text));
    title->setFont(UIFont::system(17, UIFont::Weight::semibold));
    hint->setFont(UIFont::system(15));
    hint->setTextColor(UIColor::named("secondaryLabel"));
    // Zero means no limit, so a long hint wraps instead of being cut off.
    hint->setNumberOfLines(0);
    for (const auto& label : {title, hint})
        label->setTextAlignment(NSTextAlignment::center);
    const auto message = make<UIStackView>(std::vector<Ref<UIView>>{sign, title, hint});
    message->setAxis(UIStackView::Axis::vertical);
    message->setSpacing(8);
    message->setUserInteractionEnabled(false);
    // The right inset is negative because it counts from the parent's right edge: a parent 390
    // wide leaves 390 - 48 - 48 = 294.
    message->pin(Anchor::left, 48);
    message->pin(Anchor::right, -48);
    message->pin(Anchor::centerY, -24);
    return message;
}
