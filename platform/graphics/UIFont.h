#pragma once

#include <QString>

#include <functional>
#include <optional>

class FontFace;

enum class UIFontWeight { ultraLight, thin, light, regular, medium, semibold, bold, heavy, black };
enum class UIFontDesign { default_, rounded, serif, monospaced };

// A face at a size: a small immutable value for any thread. Nothing is hinted or rounded, so a text is as wide at 200
// points as twice the text at 100.
class UIFont {
public:
    using Weight = UIFontWeight;
    using Design = UIFontDesign;

    static UIFont system(double size, Weight weight = Weight::regular, Design design = Design::default_);
    // By PostScript name. Nothing when no such face is known.
    static std::optional<UIFont> named(const QString& postScriptName, double size);
    // The nearest weight that the program has of a family. Nothing when it ships no such family.
    static std::optional<UIFont> ofFamily(const QString& family, double size, Weight weight = Weight::regular);

    // Makes the faces of a font file (also of a collection) known by their names, at once and for every thread. The
    // PostScript name of the wanted one, or else of the first; nothing for bytes that are no font. A name that the
    // program ships keeps its face.
    static std::optional<QString> registerFont(const QByteArray& file, const QString& wanted = {});

    QString fontName() const;
    double pointSize() const { return size; }
    // Of the line: from its top down to the baseline, and on to its bottom.
    double ascent() const;
    double descent() const;
    double lineHeight() const { return ascent() + descent(); }

    UIFont withSize(double pointSize) const;
    // The system font of the same weight in another design; any other font stays as it is.
    UIFont withDesign(Design design) const;
    // The nearest weight that the program has of the family.
    UIFont withWeight(Weight weight) const;
    bool isBold() const;
    UIFont italic(bool isItalic = true) const;
    UIFont expanded() const;
    UIFont withMonospacedDigits() const;

    // Without the help of other fonts.
    bool hasGlyphs(const QString& text) const;
    // With the help of all fonts that there are. Otherwise boxes stand in place of some letters.
    bool canWrite(const QString& text) const;

    bool operator==(const UIFont&) const = default;

    // How much wider the letters of an expanded font are.
    static constexpr double expansion = 1.18;

    // For those who lay out and draw text.
    const FontFace& face() const { return *face_; }
    UIFont withFace(const FontFace& face) const;
    bool isItalic() const { return isItalic_; }
    bool isExpanded() const { return isExpanded_; }
    bool hasMonospacedDigits() const { return hasMonospacedDigits_; }

private:
    UIFont(const FontFace& face, double size);

    const FontFace* face_;
    double size;
    bool isItalic_ = false;
    bool isExpanded_ = false;
    bool hasMonospacedDigits_ = false;
};
