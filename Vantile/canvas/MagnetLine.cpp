#include "Vantile/canvas/MagnetLine.h"

#include "platform/foundation/UserDefaults.h"

#include <algorithm>
#include <cmath>
#include <set>

using namespace Qt::StringLiterals;

namespace {

using Part = MagnetLine::Part;

constexpr unsigned startEdges = 1, middles = 2, endEdges = 4;

unsigned alignment(const QString& key) {
    return unsigned(UserDefaults::standard().object(key).integer().value_or(middles));
}

double place(Extent item, Part part) {
    return part == Part::start ? item.min : part == Part::middle ? item.middle() : item.max;
}

} // namespace

unsigned horizontalMagnetAlignment() {
    return alignment(u"HorizontalMagnetAlignment"_s);
}

unsigned verticalMagnetAlignment() {
    return alignment(u"VerticalMagnetAlignment"_s);
}

std::vector<MagnetLine> canvasLines(double length, double startInset, double endInset) {
    const auto line = [](Part part, double place) { return MagnetLine{part, place, place, false}; };
    return {line(Part::middle, length / 2), line(Part::start, length * startInset),
            line(Part::end, length - length * endInset)};
}

std::vector<MagnetLine> elementLines(Extent element, Extent onCanvas, unsigned alignment) {
    std::vector<MagnetLine> lines;
    const auto add = [&](unsigned wanted, Part part) {
        if (alignment & wanted) lines.push_back({part, place(element, part), place(onCanvas, part), true});
    };
    add(middles, Part::middle);
    add(startEdges, Part::start);
    add(endEdges, Part::end);
    return lines;
}

std::optional<CaughtLine> lineCrossed(const std::vector<MagnetLine>& lines, Extent item, double step) {
    for (const MagnetLine& line : lines) {
        const double way = line.place - place(item, line.part);
        if (way * (way - step) < 0) return CaughtLine{line, way};
    }
    return std::nullopt;
}

double elementHold(const std::vector<MagnetLine>& lines, double length, double usual) {
    // What is aligned already has one line.
    std::set<long> places;
    for (const MagnetLine& line : lines) {
        if (line.isOfElement) places.insert(std::lround(line.onCanvas));
    }
    return std::min(usual, length / 2 / double(std::max<std::size_t>(places.size(), 1)));
}
