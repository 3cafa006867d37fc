#pragma once

#include "platform/graphics/CTRun.h"
#include "platform/graphics/NSAttributedString.h"

#include <span>

class CGContext;
class TextPainter;

struct TextLayoutOptions {
    static constexpr double unlimited = std::numeric_limits<double>::max();

    double width = unlimited;
    // Lines that do not fit are left out; one always stays.
    double height = unlimited;
    // 0 = as many as it takes.
    int maximumLines = 0;
    // What becomes of the last line when the text does not end there.
    NSLineBreakMode lineBreakMode = NSLineBreakMode::byWordWrapping;
    // How letters would look that are typed into an empty text.
    TextAttributes typingAttributes = {};
};

struct TextLine {
    // As wide as there is room, and what of it the letters take.
    CGRect rect;
    CGRect usedRect;
    // With the line break.
    NSRange range;
    // Where the letters begin, on the baseline.
    CGPoint origin;
    // The text goes on in the next line without a line break.
    bool isWrapped = false;
    // From left to right.
    std::vector<CTRun> runs;
};

// A text in lines: the one way in which text is measured and drawn, on the screen and in what is exported. Immutable,
// for any thread. Twice the size of the font in twice the width gives the same lines.
class TextLayout {
public:
    using Options = TextLayoutOptions;

    explicit TextLayout(const NSAttributedString& text, const Options& options = {});
    // Makes the letters smaller, down to `minimumScale`, until the whole text has room.
    static TextLayout shrunkToFit(const NSAttributedString& text, const Options& options, double minimumScale);

    const NSAttributedString& text() const { return text_; }
    // Without the empty line behind a final line break.
    std::span<const TextLine> lines() const { return {all.data(), all.size() - (hasEmptyEnd ? 1 : 0)}; }
    // Of all lines, the empty one too. Zero for an empty text. In a wide container, centred text lies far to the right.
    const CGRect& usedRect() const { return used; }
    bool isTruncated() const { return isTruncated_; }
    // One line alone, where it stands among the others.
    TextLayout line(std::size_t index) const;

    void draw(CGContext& context, CGPoint at) const;
    // Holds all that is painted: letters may reach beyond their line.
    CGRect inkBounds() const;
    void paint(TextPainter& painter, CGPoint at) const;

    // At the end of a wrapped line and the start of the next stands one index, but not one caret.
    enum class Affinity { downstream, upstream };
    struct Position {
        qsizetype index = 0;
        Affinity affinity = Affinity::downstream;

        bool operator==(const Position&) const = default;
    };
    // Without width.
    CGRect caretRect(Position position) const;
    Position position(CGPoint nearest) const;
    // What a selection covers, from top to bottom.
    std::vector<CGRect> rects(NSRange range) const;

private:
    TextLayout() = default;

    NSAttributedString text_;
    std::vector<TextLine> all;
    bool hasEmptyEnd = false;
    bool isTruncated_ = false;
    CGRect used;
};
