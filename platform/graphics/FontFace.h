#pragma once

#include "platform/graphics/CGPath.h"

#include <QString>

#include <atomic>
#include <memory>

struct hb_blob_t;
struct hb_face_t;
struct hb_font_t;
class ColorGlyphs;

struct GlyphOutline {
    CGPath path;
    // Holds the path; null for a glyph without one.
    CGRect box = CGRect::null();
};

// One face of a font file, for any thread: nothing in it changes, and glyph outlines are kept without a lock. Measures
// are in ems (1 = the point size), y grows downwards.
class FontFace {
public:
    // Reads nothing but the head of the file; the rest when it is needed. Nothing for what is no font.
    static std::shared_ptr<const FontFace> fromFile(const QString& path, int index = 0);
    // With its glyphs in colour.
    static std::shared_ptr<const FontFace> fromEmojiFile(const QString& path);
    // All faces of the file that can be used.
    static std::vector<std::shared_ptr<const FontFace>> fromBytes(const QByteArray& file);
    ~FontFace();

    const QString& postScriptName() const { return name; }
    // 100…900
    int weight() const { return weight_; }
    double ascent() const { return ascent_; }
    double descent() const { return descent_; }

    struct Line {
        // From the baseline.
        double top;
        double thickness;
    };
    const Line& underline() const { return underline_; }
    const Line& strikethrough() const { return strikethrough_; }

    // 0 = none.
    std::uint32_t glyph(char32_t letter) const;
    const GlyphOutline& outline(std::uint32_t glyph) const;
    // Only the emoji have them: all other fonts are written in the colour of the text.
    const ColorGlyphs* colors() const { return colors_.get(); }

    // For shaping; its measures are in units, y grows upwards.
    hb_font_t* font() const { return font_.get(); }
    double unitsPerEm() const { return unitsPerEm_; }

private:
    struct Release {
        void operator()(hb_font_t* font) const;
    };

    explicit FontFace(hb_face_t* face);
    static std::shared_ptr<FontFace> from(hb_blob_t* blob, int index);

    std::unique_ptr<hb_font_t, Release> font_;
    QString name;
    int weight_ = 400;
    double unitsPerEm_ = 1000;
    double ascent_ = 0;
    double descent_ = 0;
    Line underline_{};
    Line strikethrough_{};
    std::uint32_t glyphCount = 0;
    std::unique_ptr<std::atomic<const GlyphOutline*>[]> outlines;
    std::unique_ptr<const ColorGlyphs> colors_;
};
