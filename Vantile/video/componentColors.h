#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIColor.h"

#include <array>
#include <vector>

class EditorPreviewModel;

// For the bars of these elements, the earliest first. Those that hide one another at some time share a colour.
std::vector<UIColor> componentColors(const std::vector<Ref<EditorPreviewModel>>& elements);

// In order, around a shape without dents. Shapes that only touch do intersect.
using Corners = std::array<CGPoint, 4>;
bool polygonsIntersect(const Corners& one, const Corners& other);
