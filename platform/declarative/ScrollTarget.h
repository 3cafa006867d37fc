#pragma once

#include "platform/graphics/Geometry.h"

#include <optional>

class Identity;
class Place;
class UIScrollView;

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
