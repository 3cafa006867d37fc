#pragma once

#include "platform/graphics/FontFace.h"
#include "platform/graphics/UIFont.h"

#include <span>

// All faces by name. The table of those that the program ships is read once; their files are opened when they are
// needed. Faces stay until the program ends, and everything may be asked on any thread.
class FontCatalogue {
public:
    static const FontCatalogue& shared();

    // Nothing for an unknown name.
    const FontFace* named(const QString& postScriptName) const;
    // Of the shipped families. Nothing for an unknown one.
    const FontFace* inFamily(const QString& family, UIFont::Weight weight) const;
    std::optional<QString> registerFont(const QByteArray& file, const QString& wanted) const;

    const FontFace& system(UIFont::Design design, UIFont::Weight weight) const;
    // Of the system's faces only.
    std::optional<UIFont::Weight> systemWeight(const FontFace& face) const;

    // The nearest face of the same family. Fonts that the program does not ship stay as they are.
    const FontFace& inWeight(const FontFace& face, UIFont::Weight weight) const;

    const FontFace& emoji() const;
    // The face that draws what `face` has no letter for; its own when nobody has one.
    const FontFace& substitute(const FontFace& face, std::u32string_view letters) const;

private:
    struct Content;

    FontCatalogue();
    ~FontCatalogue();

    const std::unique_ptr<Content> content;
};
