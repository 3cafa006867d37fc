#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

// One item of a justified grid.
class DataSourceItem : public Object {
public:
    // Its natural size, of which only the shape counts.
    virtual CGSize size() const { return {}; }
};
