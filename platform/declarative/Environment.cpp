#include "platform/declarative/Environment.h"

#include "platform/declarative/Building.h"

#include <array>

UIFont fontOf(TextStyle style) {
    struct Measure {
        double size;
        UIFontWeight weight = UIFontWeight::regular;
    };
    static constexpr std::array<Measure, 11> measures{{{34, UIFontWeight::medium},
                                                       {28},
                                                       {22},
                                                       {20},
                                                       {17, UIFontWeight::semibold},
                                                       {17},
                                                       {16},
                                                       {15},
                                                       {13},
                                                       {12},
                                                       {11}}};
    const Measure& measure = measures[style];
    return UIFont::system(measure.size, measure.weight);
}

const Environment& env() {
    static const Environment& usual = *new Environment;
    return Building::current ? Building::current->environment() : usual;
}
