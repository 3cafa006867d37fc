#pragma once

#include "platform/declarative/Stacks.h"
#include "platform/declarative/View.h"

// A part of something longer. Across, it is as large as its contents.
View ScrollView(Axis axis, const View& contents, bool showsIndicators = true);
inline View ScrollView(const View& contents) {
    return ScrollView(Axis::vertical, contents);
}
