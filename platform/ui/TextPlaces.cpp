#include "platform/ui/TextPlaces.h"

#include <QTextBoundaryFinder>

namespace {

// Finds boundaries within one paragraph, since a finder looks at all that it gets.
class Finder {
public:
    Finder(QTextBoundaryFinder::BoundaryType type, const QString& text, qsizetype index)
        : paragraph(paragraphAt(text, index))
        , finder(type, text.constData() + paragraph.location, paragraph.length) {
        finder.setPosition(index - paragraph.location);
    }

    // Nothing beyond the paragraph.
    std::optional<qsizetype> next() { return place(finder.toNextBoundary()); }
    std::optional<qsizetype> previous() { return place(finder.toPreviousBoundary()); }
    bool isAt(QTextBoundaryFinder::BoundaryReason reason) const { return finder.boundaryReasons() & reason; }

    const NSRange paragraph;

private:
    std::optional<qsizetype> place(qsizetype found) const {
        return found < 0 ? std::nullopt : std::optional(paragraph.location + found);
    }

    QTextBoundaryFinder finder;
};

qsizetype afterBreak(const QString& text, qsizetype index) {
    if (index >= text.size()) return text.size();
    return index + (QStringView(text).sliced(index).startsWith(u"\r\n") ? 2 : 1);
}

qsizetype beforeBreak(const QString& text, qsizetype index) {
    if (index <= 0) return 0;
    return index - (QStringView(text).first(index).endsWith(u"\r\n") ? 2 : 1);
}

} // namespace

bool isLineBreak(QChar unit) {
    return unit == u'\n' || unit == u'\r' || unit == QChar::ParagraphSeparator || unit == QChar::LineSeparator;
}

NSRange paragraphAt(const QString& text, qsizetype index) {
    const auto place = text.begin() + index;
    const auto begin = std::find_if(std::reverse_iterator(place), text.rend(), isLineBreak).base();
    const auto end = std::find_if(place, text.end(), isLineBreak);
    return {begin - text.begin(), end - begin};
}

qsizetype letterAfter(const QString& text, qsizetype index) {
    return Finder(QTextBoundaryFinder::Grapheme, text, index).next().value_or(afterBreak(text, index));
}

qsizetype letterBefore(const QString& text, qsizetype index) {
    return Finder(QTextBoundaryFinder::Grapheme, text, index).previous().value_or(beforeBreak(text, index));
}

qsizetype endOfNextWord(const QString& text, qsizetype index) {
    while (index < text.size()) {
        Finder finder(QTextBoundaryFinder::Word, text, index);
        while (const auto end = finder.next()) {
            if (finder.isAt(QTextBoundaryFinder::EndOfItem)) return *end;
        }
        index = afterBreak(text, finder.paragraph.end());
    }
    return text.size();
}

qsizetype startOfPreviousWord(const QString& text, qsizetype index) {
    while (index > 0) {
        Finder finder(QTextBoundaryFinder::Word, text, index);
        while (const auto start = finder.previous()) {
            if (finder.isAt(QTextBoundaryFinder::StartOfItem)) return *start;
        }
        index = beforeBreak(text, finder.paragraph.location);
    }
    return 0;
}

NSRange wordAt(const QString& text, qsizetype index) {
    const NSRange paragraph = paragraphAt(text, index);
    if (paragraph.isEmpty()) return {index, 0};
    // Behind the last letter stands the caret with that.
    const qsizetype inside = std::min(index, paragraph.end() - 1);
    const qsizetype end = Finder(QTextBoundaryFinder::Word, text, inside).next().value_or(paragraph.end());
    const qsizetype start = Finder(QTextBoundaryFinder::Word, text, end).previous().value_or(paragraph.location);
    return {start, end - start};
}
