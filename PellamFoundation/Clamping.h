#pragma once

#include <QtGlobal>

#include <algorithm>
#include <concepts>

// A value that stays within its range, whatever is assigned. To begin outside of it is a mistake in the program.
template <std::totally_ordered T>
class Clamping {
public:
    struct Range {
        T lowerBound;
        T upperBound;
    };

    Clamping(T initial, Range range)
        : value(initial)
        , range(range) {
        if (!(range.lowerBound <= initial && initial <= range.upperBound))
            qFatal("Clamping begins outside of its range");
    }

    Clamping& operator=(T next) {
        value = std::min(range.upperBound, std::max(range.lowerBound, next));
        return *this;
    }

    operator const T&() const { return value; }

private:
    T value;
    Range range;
};
