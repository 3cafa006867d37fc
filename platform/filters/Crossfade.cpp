#include "platform/filters/Crossfade.h"

#include "platform/filters/EachPixel.h"

#include <algorithm>

namespace filters {

Pixels crossfade(const Sources& sources, std::size_t from, std::size_t to, const Pixels& parts) {
    constexpr float tiny = 1.0f / 1024;
    const float *const begin = parts.plane(3), *const end = begin + parts.count();
    const bool isFirst = std::all_of(begin, end, [](float part) { return part < tiny; }),
               isSecond = !isFirst && std::all_of(begin, end, [](float part) { return part > 1 - tiny; });
    if (isFirst || isSecond) {
        Pixels only = sources.read(isFirst ? from : to, parts.area());
        if (!only.isData) return only;
    }
    Pixels result = sources.read(from, parts.area(), Form::light);
    const Pixels other = sources.read(to, parts.area(), Form::light);
    eachPixel(result, [](Color a, Color b, Color part) { return mixed(a, b, part.alpha); }, other, parts);
    result.isOpaque = result.isOpaque && other.isOpaque;
    result.isData = result.isData && other.isData;
    return result;
}

} // namespace filters
