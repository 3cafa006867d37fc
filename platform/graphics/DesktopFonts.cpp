#include "platform/graphics/DesktopFonts.h"

#include "platform/foundation/Lazy.h"
#include "platform/graphics/FontFace.h"

#include <QFile>

#include <fontconfig/fontconfig.h>

#include <deque>

namespace {

struct Candidate {
    QString file;
    int index;
    const FcCharSet* letters;
    Lazy<const FontFace> face;
};

// Fonts that add no letter to those before them are left out. The list is never destroyed.
const std::deque<Candidate>& candidates() {
    static const auto& all = *[] {
        auto* found = new std::deque<Candidate>;
        FcPattern* wanted = FcPatternCreate();
        FcPatternAddBool(wanted, FC_SCALABLE, FcTrue);
        FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
        FcDefaultSubstitute(wanted);
        FcResult result = FcResultMatch;
        FcFontSet* sorted = FcFontSort(nullptr, wanted, FcTrue, nullptr, &result);
        FcPatternDestroy(wanted);
        for (int i = 0; sorted && i < sorted->nfont; ++i) {
            const FcPattern* font = sorted->fonts[i];
            FcChar8* file = nullptr;
            FcCharSet* letters = nullptr;
            FcBool hasOutlines = FcTrue;
            int index = 0;
            FcPatternGetBool(font, FC_OUTLINE, 0, &hasOutlines);
            FcPatternGetInteger(font, FC_INDEX, 0, &index);
            if (!hasOutlines || FcPatternGetString(font, FC_FILE, 0, &file) != FcResultMatch ||
                FcPatternGetCharSet(font, FC_CHARSET, 0, &letters) != FcResultMatch) {
                continue;
            }
            // The upper half of the index tells variants of one face.
            found->emplace_back(QFile::decodeName(reinterpret_cast<const char*>(file)), index & 0xFFFF,
                                FcCharSetCopy(letters));
        }
        if (sorted) FcFontSetDestroy(sorted);
        return found;
    }();
    return all;
}

} // namespace

const FontFace* desktopFace(std::u32string_view letters) {
    for (const Candidate& each : candidates()) {
        if (!std::ranges::all_of(letters, [&](char32_t letter) { return FcCharSetHasChar(each.letters, letter); }))
            continue;
        if (const auto& face = each.face.get([&] { return FontFace::fromFile(each.file, each.index); }))
            return face.get();
    }
    return nullptr;
}
