/*
 * Turns a number into text and feeds it to a rolling view: one method makes the view around the
 * formatter, another copies the present font, colour and value into it.
 */
#include "OrvaneKit/AnimateNumberText.h"

#include "platform/foundation/Format.h"

QString AnimateNumberTextFomatter::string(double value) const {
    const QString number = numberFormatter(value);
    return stringFormatter ? format(*stringFormatter, {number}) : number;
}

Ref<RollingNumberView> AnimateNumberText::makeUIView() const {
    // The closure holds its own reference to the formatter, so it does not depend on this struct.
    return make<RollingNumberView>([formatter = formatter](double value) { return formatter->string(value); });
}

void AnimateNumberText::updateUIView(RollingNumberView& view) const {
    view.setFont(font.withWeight(weight));
    view.setTextColor(textColor.get());
    view.setValue(value.get());
}

View AnimateTextView::body() const {
    return AnimateNumberText{.font = viewModel->font,
                             .weight = UIFont::Weight::black,
                             .value = viewModel->value,
                             .textColor = viewModel->textColor};
}
