#pragma once

#include <QtGlobal>

#include <algorithm>
#include <limits>

class Coder;

// Part of a text, in UTF-16 units.
struct NSRange {
    qsizetype location = 0;
    qsizetype length = 0;

    constexpr qsizetype end() const { return location + length; }
    constexpr bool isEmpty() const { return length <= 0; }
    constexpr bool contains(qsizetype index) const { return index >= location && index < end(); }

    // Stored ranges may reach beyond the text that they were made for, or have lost their sense.
    constexpr NSRange clipped(NSRange to) const {
        const qsizetype start = std::clamp(location, to.location, to.end());
        const bool isEndless = length > 0 && location > std::numeric_limits<qsizetype>::max() - length;
        const qsizetype stop = length <= 0 ? start : isEndless ? to.end() : std::min(end(), to.end());
        return {start, std::max<qsizetype>(stop - start, 0)};
    }

    bool operator==(const NSRange&) const = default;
};

// [location, length]
void code(Coder& c, NSRange& range);
