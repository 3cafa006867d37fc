#pragma once

#include "platform/declarative/Stacks.h"
#include "platform/declarative/View.h"

#include <limits>

// Long rows, columns and grids. They build an entry when it comes near the part in sight and drop it, with its state,
// two screens away. The entries of a ForEach are such entries one by one.
View LazyVStack(const Alignment& alignment, double spacing, Views views);
inline View LazyVStack(double spacing, Views views) {
    return LazyVStack(Center, spacing, std::move(views));
}
inline View LazyVStack(Views views) {
    return LazyVStack(Center, 8, std::move(views));
}
View LazyHStack(const Alignment& alignment, double spacing, Views views);
inline View LazyHStack(double spacing, Views views) {
    return LazyHStack(Center, spacing, std::move(views));
}

// How wide the columns of a grid are.
struct GridItem {
    double minimum = 10;
    double maximum = std::numeric_limits<double>::infinity();
    // Stands for as many columns as there is room for.
    bool isAdaptive = false;

    static GridItem adaptive(double minimum, double maximum = std::numeric_limits<double>::infinity()) {
        return {minimum, maximum, true};
    }
    static GridItem fixed(double width) { return {width, width}; }
};
View LazyVGrid(std::vector<GridItem> columns, double spacing, Views views);

// Views that belong together, under a title. In a lazy column with pinned titles, the title stays in sight for as long
// as anything of its section does.
View Section(const View& header, Views views, const View& footer = {});
View Section(const char* header, Views views);
View LazyVStackWithPinnedHeaders(double spacing, Views views);
