/*
 * Sets up a text view that is only read and whose words can be links; a selection is collapsed
 * once it is reported.
 */
#include "OrvaneKit/LinkTextView.h"

LinkTextView::LinkTextView(const CGRect& frame)
    : UITextView(frame) {
    setEditable(false);
    setScrollEnabled(false);
    UITextView::delegate = this;
}

void LinkTextView::addLinks(const std::map<QString, QString>& addressesByWord) {
    NSAttributedString text = attributedText();
    for (const auto& [word, address] : addressesByWord) {
        // An empty word would be found at 0, so it is treated as missing.
        const qsizetype place = word.isEmpty() ? -1 : text.string().indexOf(word);
        if (place >= 0)
            text.addAttributes({.underlineStyle = NSUnderlineStyle::single, .link = QUrl(address)},
                               {place, word.size()});
    }
    setAttributedText(text);
}

void LinkTextView::textViewDidChangeSelection(UITextView&) {
    // Should setting the range report a change again, the length is 0 by then and nothing more
    // happens.
    if (selectedRange().length > 0) setSelectedRange({selectedRange().location, 0});
}
