#pragma once

#include "platform/graphics/Geometry.h"
#include "platform/ui/IndexPath.h"

// Where something in a list has its place. Of a header or footer only the section counts.
struct ListElement {
    enum class Kind { header, cell, footer };

    IndexPath indexPath;
    CGRect frame;
    Kind kind = Kind::cell;
    // How much of it is seen.
    double alpha = 1;
};
