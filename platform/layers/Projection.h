#pragma once

#include "platform/graphics/Geometry.h"

#include <QTransform>

struct LayerValues;

// From the bounds of a layer to its parent: around the anchor point, flattened into the parent's plane, with
// perspective. Chains of such transforms are exact, so nothing has to be painted in between.
QTransform projection(const LayerValues& values);

// All zero where a plane is seen edge-on.
QTransform inverted(const QTransform& transform);

// Not a number behind the eye.
CGPoint mapped(CGPoint point, const QTransform& transform);
