#pragma once

#include "platform/graphics/Geometry.h"

#include <functional>

// A finger that moves over a view: .gesture({.onChanged = …, .onEnded = …}). It wins over a scroll view around it.
struct DragGesture {
    struct Value {
        // In the view.
        CGPoint location, startLocation;
        CGPoint translation;
        // Where it would come to rest.
        CGPoint predictedEndTranslation;
    };
    // So far the finger goes before it counts; 0 for at once.
    double minimumDistance = 10;
    std::function<void(const Value&)> onChanged = {};
    std::function<void(const Value&)> onEnded = {};
};
