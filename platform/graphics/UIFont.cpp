/*
 * Pairs a face from the shared catalogue with a size and a few style flags. A value holds only a
 * pointer to its face, so a face must outlive the fonts that use it. Each modifier copies the
 * value and changes one part, so the italic, expanded and digit flags survive a change of face,
 * weight or size. A face's own measures are multiplied by the size.
 */
#include "platform/graphics/UIFont.h"

#include "platform/graphics/FontCatalogue.h"

#include <unicode/uchar.h>

namespace {

// White space, controls and default-ignorable code points such as the zero-width joiner leave no
// mark, so a reader misses nothing when a font has no glyph for them.
bool isSeen(char32_t letter) {
    const auto each = UChar32(letter);
    return !u_isUWhiteSpace(each) && !u_iscntrl(each) && !u_hasBinaryProperty(each, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

} // namespace

UIFont::UIFont(const FontFace& face, double size)
    : face_(&face)
    , size(size) {}

UIFont UIFont::system(double size, Weight weight, Design design) {
    return {FontCatalogue::shared().system(design, weight), size};
}

std::optional<UIFont> UIFont::named(const QString& postScriptName, double size) {
    const FontFace* face = FontCatalogue::shared().named(postScriptName);
    return face ? std::optional(UIFont(*face, size)) : std::nullopt;
}

std::optional<UIFont> UIFont::ofFamily(const QString& family, double size, Weight weight) {
    const FontFace* face = FontCatalogue::shared().inFamily(family, weight);
    return face ? std::optional(UIFont(*face, size)) : std::nullopt;
}

std::optional<QString> UIFont::registerFont(const QByteArray& file, const QString& wanted) {
    return FontCatalogue::shared().registerFont(file, wanted);
}

QString UIFont::fontName() const {
    return face_->postScriptName();
}

double UIFont::ascent() const {
    return face_->ascent() * size;
}

double UIFont::descent() const {
    return face_->descent() * size;
}

UIFont UIFont::withSize(double pointSize) const {
    UIFont font = *this;
    font.size = pointSize;
    return font;
}

UIFont UIFont::withDesign(Design design) const {
    const auto& catalogue = FontCatalogue::shared();
    const auto weight = catalogue.systemWeight(*face_);
    return weight ? withFace(catalogue.system(design, *weight)) : *this;
}

UIFont UIFont::withFace(const FontFace& face) const {
    UIFont font = *this;
    font.face_ = &face;
    return font;
}

UIFont UIFont::withWeight(Weight weight) const {
    return withFace(FontCatalogue::shared().inWeight(*face_, weight));
}

bool UIFont::isBold() const {
    // Semibold counts as bold: a face of weight 600 or 700 passes, one of 500 does not.
    constexpr int semibold = 600;
    return face_->weight() >= semibold;
}

UIFont UIFont::italic(bool isItalic) const {
    UIFont font = *this;
    font.isItalic_ = isItalic;
    return font;
}

UIFont UIFont::expanded() const {
    UIFont font = *this;
    font.isExpanded_ = true;
    return font;
}

UIFont UIFont::withMonospacedDigits() const {
    UIFont font = *this;
    font.hasMonospacedDigits_ = true;
    return font;
}

bool UIFont::hasGlyphs(const QString& text) const {
    // Glyph 0 stands for a missing letter. `toUcs4` joins surrogate pairs, so an emoji is looked
    // up as one letter and not as two halves. Empty text passes.
    return std::ranges::all_of(text.toUcs4(), [&](uint letter) { return face_->glyph(letter) != 0; });
}

bool UIFont::canWrite(const QString& text) const {
    // Composed first, so that an e followed by a combining acute is looked up as the single letter
    // é, which a face may have even when it lacks the loose accent.
    return std::ranges::all_of(text.normalized(QString::NormalizationForm_C).toUcs4(), [&](uint each) {
        const char32_t letter = each;
        // A substitute is sought last, only for a visible letter that this face lacks.
        return face_->glyph(letter) != 0 || !isSeen(letter) ||
               FontCatalogue::shared().substitute(*face_, {&letter, 1}).glyph(letter) != 0;
    });
}
