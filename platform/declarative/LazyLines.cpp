#include "platform/declarative/LazyLines.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr double unknownLength = 44;

} // namespace

void LazyLines::arrange(const std::vector<LazyEntry>& all, int columns, double nextSpacing) {
    entries = &all;
    spacing = nextSpacing;
    lines.clear();
    int taken = 0;
    for (std::size_t i = 0; i < all.size(); ++i) {
        const bool isRow = all[i].role == LazyEntry::Role::row;
        const int width = isRow ? std::clamp(all[i].columns, 1, columns) : columns;
        const bool isNew = lines.empty() || taken + width > columns || all[i].section != all[i - 1].section;
        if (isNew) {
            lines.push_back({.first = i});
            taken = 0;
        }
        ++lines.back().count;
        taken += width;
    }
    for (Line& line : lines) {
        const auto known = lengths.find(all[line.first].key);
        line.isMeasured = known != lengths.end();
        if (line.isMeasured) line.length = known->second;
    }
    measure();
}

bool LazyLines::setLength(std::size_t index, double length) {
    Line& line = lines[index];
    if (line.isMeasured && std::abs(line.length - length) < 0.01) return false;
    line.length = lengths[(*entries)[line.first].key] = length;
    line.isMeasured = true;
    return true;
}

void LazyLines::measure() {
    const auto usual = [&](const Line& line) -> std::optional<double>& {
        return usualLengths[std::size_t((*entries)[line.first].role)];
    };
    // Guessed once, from the first lines that are built: a guess that changes would move everything after them.
    std::array<double, 3> sums{}, counts{};
    for (const Line& line : lines) {
        if (!line.isMeasured || usual(line)) continue;
        sums[std::size_t((*entries)[line.first].role)] += line.length;
        ++counts[std::size_t((*entries)[line.first].role)];
    }
    for (std::size_t i = 0; i < sums.size(); ++i) {
        if (counts[i] > 0) usualLengths[i] = sums[i] / counts[i];
    }
    double place = 0;
    for (Line& line : lines) {
        if (!line.isMeasured) line.length = usual(line).value_or(unknownLength);
        line.start = place;
        place = line.end() + spacing;
    }
}

std::size_t LazyLines::lineAt(double place) const {
    const auto found =
        std::partition_point(lines.begin(), lines.end(), [place](const Line& line) { return line.end() <= place; });
    return std::size_t(found - lines.begin());
}

std::size_t LazyLines::lineOf(std::size_t entry) const {
    const auto after =
        std::partition_point(lines.begin(), lines.end(), [entry](const Line& line) { return line.first <= entry; });
    return std::size_t(after - lines.begin()) - 1;
}
