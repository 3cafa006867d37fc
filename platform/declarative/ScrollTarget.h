#pragma once

#include "platform/graphics/Geometry.h"

#include <optional>

struct Environment;
class Identity;
class Place;
class UIScrollView;
class UIView;

// Something in a scroll view that is known by an identity, or holds such things.
class ScrollTarget {
public:
    // Where it lies in the contents of that scroll view.
    virtual std::optional<CGRect> reveal(const Identity& id, UIScrollView& in) = 0;

protected:
    ~ScrollTarget() = default;
};

// The room that the place takes in the scroll view, if it is in there.
std::optional<CGRect> frameIn(UIScrollView& scrollView, Place& place);

// What was said about a scroll view is not meant for those within it or on further screens.
void forgetScrolling(Environment& environment);

// Starts what pulling down would start, in the first view that offers it.
bool refreshWithin(const UIView& view);
