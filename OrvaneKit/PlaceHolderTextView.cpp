/*
 * Keeps the placeholder as real text in the view and recognizes it by comparing with hint, so
 * text() returns it while nothing is written. Editing swaps it for a greeting, and ending with no
 * text brings it back.
 */
#include "OrvaneKit/PlaceHolderTextView.h"

#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

PlaceHolderTextView::PlaceHolderTextView(const CGRect& frame)
    : UITextView(frame) {
    UITextView::delegate = this;
}

void PlaceHolderTextView::setPlaceholder(const QString& text) {
    // Set first, because setText() compares with it to choose the faint colour.
    hint = text;
    setText(text);
}

void PlaceHolderTextView::setText(const QString& text) {
    UITextView::setText(text);
    setTextColor(UIColor::named(text == hint ? u"tertiaryLabel"_s : u"label"_s));
    setFont(UIFont::system(16.3, UIFont::Weight::regular, UIFont::Design::rounded));
}

void PlaceHolderTextView::textViewDidBeginEditing(UITextView&) {
    if (text() == hint) setText(localized("feedbackForm.helloText"));
    // Told after the swap, so the delegate gets the greeting and not the placeholder.
    if (const auto told = notesTextViewDelegate.lock()) told->placeHolderTextViewDidBeginEditing(text());
}

void PlaceHolderTextView::textViewDidEndEditing(UITextView&) {
    if (text().isEmpty()) setText(hint);
}

void PlaceHolderTextView::textViewDidChange(UITextView&) {
    if (const auto told = notesTextViewDelegate.lock()) told->placeHolderTextViewDidChange(text());
}
