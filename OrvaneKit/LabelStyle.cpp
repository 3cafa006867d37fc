/*
 * Picks system fonts, and restyles a label by taking its text, adding attributes and setting it
 * again.
 */
#include "OrvaneKit/LabelStyle.h"

UIFont styling::systemFont(double size, UIFont::Weight weight, bool isRounded) {
    return UIFont::system(size, weight, isRounded ? UIFontDesign::rounded : UIFontDesign::default_);
}

// Starts from the plain text, so attributes set before are dropped.
void styling::strikeThrough(UILabel& label, NSUnderlineStyle style, const UIColor& color) {
    label.setAttributedText(
        NSAttributedString(label.text(), {.strikethroughStyle = style, .strikethroughColor = color}));
}

void styling::setLetterSpacing(UILabel& label, double spacing) {
    NSAttributedString text = label.attributedText();
    text.addAttributes({.kern = spacing});
    label.setAttributedText(text);
}

// The new paragraph style also carries an alignment, so the label's own is copied in; otherwise
// the default would replace it.
void styling::setLineSpacing(UILabel& label, double spacing) {
    NSAttributedString text = label.attributedText();
    text.addAttributes(
        {.paragraphStyle = NSParagraphStyle{.alignment = label.textAlignment(), .lineSpacing = spacing}});
    label.setAttributedText(text);
}
