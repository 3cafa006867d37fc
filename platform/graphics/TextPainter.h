#pragma once

#include "platform/graphics/CTRun.h"

#include <functional>

class QBrush;
class QPainter;

// Puts runs of glyphs on a painter. All glyphs of a run are one shape: where see-through letters overlap, they get no
// darker. The points are those of the painter; `at` is the start of the line on the baseline.
class TextPainter {
public:
    // What a colour is to this painter. A pattern begins where the whole picture begins, not at every letter.
    using Brushes = std::function<QBrush(const UIColor&)>;

    TextPainter(QPainter& painter, Brushes brushes)
        : painter(painter)
        , brushes(std::move(brushes)) {}

    // Holds all that the run paints.
    static CGRect bounds(const CTRun& run, CGPoint at);

    void drawBackground(const CTRun& run, CGPoint at);
    // With shadow and strokes, but on the baseline itself.
    void drawLetters(const CTRun& run, CGPoint at);
    void drawLines(const CTRun& run, CGPoint at);

private:
    void drawShadow(const CTRun& run, CGPoint at, const NSShadow& shadow);
    void drawGlyphs(const CTRun& run, CGPoint at);
    void drawAttachment(const CTRun& run, CGPoint at);

    QPainter& painter;
    const Brushes brushes;
};
