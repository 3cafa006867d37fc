/*
 * Turns path text into a CGPath and back, and stores paths through a Coder as that same text
 * behind a version mark. Parsing is one pass over the bytes: read takes the letters, while point
 * and number move the same position on through the coordinates. A number that fails only lowers a
 * flag, which read checks after each command. Text that can't be read gives no path, and code
 * turns that into an exception.
 */
#include "platform/graphics/SvgPath.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/DecodingError.h"

#include <QLocale>

#include <charconv>

using namespace Qt::StringLiterals;

namespace {

// Keeps only pointers into the text, so the bytes must outlive it.
class Reader {
public:
    explicit Reader(QByteArrayView text)
        : at(text.data())
        , end(text.data() + text.size()) {}

    std::optional<CGPath> read() {
        CGPath path;
        char command = 0;
        for (skipGaps(); at != end; skipGaps()) {
            // Numbers that follow without a letter repeat the command; after a move they are lines.
            const bool isNamed = (*at >= 'A' && *at <= 'Z') || (*at >= 'a' && *at <= 'z');
            if (isNamed) {
                command = *at++;
            } else if (command == 'M') {
                command = 'L';
            }
            // Numbers at the very start end here too, since command is still 0.
            if (path.isEmpty() && command != 'M') return std::nullopt;
            // Z takes no numbers: after one, command is still Z but isNamed is false, which leads
            // to the last branch.
            if (command == 'Z' && isNamed) {
                path.closeSubpath();
            } else if (command == 'M' || command == 'L') {
                const CGPoint to = point();
                command == 'M' ? path.move(to) : path.addLine(to);
            } else if (command == 'Q') {
                const CGPoint control = point();
                // The text has the control point first, the call has it last, so it is read in a
                // statement of its own.
                path.addQuadCurve(point(), control);
            } else if (command == 'C') {
                const CGPoint control1 = point(), control2 = point();
                path.addCurve(point(), control1, control2);
            } else {
                return std::nullopt;
            }
            if (!isSound) return std::nullopt;
        }
        return path;
    }

private:
    void skipGaps() {
        while (at != end && (*at == ' ' || *at == ',' || *at == '\n' || *at == '\t' || *at == '\r'))
            ++at;
    }

    CGPoint point() {
        const double x = number();
        return {x, number()};
    }

    double number() {
        skipGaps();
        double value = 0;
        const auto [next, error] = std::from_chars(at, end, value);
        // from_chars also accepts inf and nan, hence isfinite. Once false, the flag stays false,
        // so a later number can't hide an earlier failure.
        isSound = isSound && error == std::errc() && std::isfinite(value);
        at = next;
        return value;
    }

    const char* at;
    const char* end;
    bool isSound = true;
};

constexpr char versionMark[] = "path 1 ";

} // namespace

std::optional<CGPath> pathFromSvg(QByteArrayView text) {
    return Reader(text).read();
}

QByteArray svgText(const CGPath& path) {
    QByteArray text;
    for (const auto& element : path.elements()) {
        // The kinds must count from 0 in the order of these letters.
        text += "MLQCZ"[element.kind];
        for (int i = 0; i < element.pointCount(); ++i) {
            for (const double value : {element.points[i].x, element.points[i].y})
                text += ' ' + QByteArray::number(value, 'g', QLocale::FloatingPointShortest);
        }
        text += ' ';
    }
    return text.trimmed();
}

void code(Coder& c, CGPath& path) {
    QByteArray bytes = c.isWriting() ? versionMark + svgText(path) : QByteArray();
    c.tuple(bytes);
    if (c.isWriting()) return;
    // sizeof counts the closing zero, so 7 bytes are skipped. An empty path is the mark alone and
    // reads back as empty.
    const auto read = bytes.startsWith(versionMark) ? pathFromSvg(QByteArrayView(bytes).sliced(sizeof versionMark - 1))
                                                    : std::nullopt;
    if (!read) throw c.corrupted(u"Not a path"_s);
    path = *read;
}
