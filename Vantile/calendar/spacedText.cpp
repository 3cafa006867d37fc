/*
 * Lays the kern over the first `size() - 1` characters: three letters get two gaps.
 */
#include "Vantile/calendar/spacedText.h"

NSAttributedString spacedText(const QString& text, const TextAttributes& attributes, double kern) {
    NSAttributedString spaced(text, attributes);
    if (kern != 0 && text.size() > 1) spaced.addAttributes({.kern = kern}, {0, text.size() - 1});
    return spaced;
}
