#pragma once

#include "PathText/GlyphRun.h"
#include "platform/graphics/CGBlendMode.h"
#include "platform/graphics/NSAttributedString.h"

class CGContext;

// A text whose letters stand on a path, from its start on. What is longer than the path piles up at its end.
class PathTextLayoutManager {
public:
    PathTextLayoutManager() = default;
    // Laid out at once.
    PathTextLayoutManager(const NSAttributedString& text, const CGPath& path);

    const NSAttributedString& text() const { return text_; }
    // Is seen once `needsLayout` is set, too.
    void setText(const NSAttributedString& text);
    const CGPath& path() const { return path_; }
    void setPath(const CGPath& path);

    bool needsGlyphGeneration = false;
    bool needsLayout = false;
    void generateGlyphsIfNeeded();
    void layoutIfNeeded();

    const std::vector<GlyphRun>& glyphRuns() const { return runs; }
    // In the order of the text.
    std::vector<PathBoxLocation> boxLocations() const;
    // As laid out last, around the lines of the letters. Null without letters.
    CGRect textBounds() const;
    // Holds all that is painted.
    CGRect inkBounds() const;

    // Patterns begin at the top left of the text bounds.
    void draw(CGContext& context, CGBlendMode blendMode, CGPoint offset);
    void paint(QPainter& painter) const;

private:
    NSAttributedString text_;
    CGPath path_;
    std::vector<GlyphRun> runs;
};
