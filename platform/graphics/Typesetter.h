#pragma once

#include "platform/graphics/Paragraph.h"
#include "platform/graphics/TextLayout.h"

// Cuts a text into lines and puts each in its place.
class Typesetter {
public:
    Typesetter(const NSAttributedString& text, const TextLayoutOptions& options, int maximumLines)
        : text(text)
        , options(options)
        , maximumLines(maximumLines) {}

    void run();

    std::vector<TextLine> lines;
    // The last line is the one behind a final line break.
    bool hasEmptyEnd = false;
    bool isTruncated = false;

private:
    struct Line {
        std::vector<CTRun> runs;
        NSRange range;
        bool isWrapped = false;
        // All but the spaces at the end, and what of those does not count.
        NSRange visible = {};
        double hanging = 0;
    };

    void addParagraph(const Paragraph& paragraph, NSRange range);
    std::size_t lineEnd(const std::vector<Paragraph::Letter>& letters, std::size_t begin) const;
    std::vector<CTRun> truncated(const Paragraph& paragraph, NSRange rest, bool hasMore) const;
    void addLine(const Paragraph& paragraph, Line line);

    const NSAttributedString& text;
    const TextLayoutOptions& options;
    const int maximumLines;
    bool startsParagraph = true;
};
