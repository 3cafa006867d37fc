/*
 * Looks a face up by name on each call; when it is missing, font() still returns a usable font
 * while hasGlyphs() returns false, so callers can ask first.
 */
#include "Vantile/onboarding/flow/MotionFonts.h"

UIFont MotionFonts::font(const Face& face, double size) {
    return UIFont::named(QString::fromLatin1(face.postScript), size)
        .value_or(UIFont::system(size, UIFontWeight::black, face.script ? UIFontDesign::serif : UIFontDesign::rounded));
}

bool MotionFonts::hasGlyphs(const Face& face, const QString& text) {
    const auto font = UIFont::named(QString::fromLatin1(face.postScript), 12);
    QString letters = text;
    letters.remove(u' ');
    return font && !letters.isEmpty() && font->hasGlyphs(letters);
}
