#pragma once

#include "platform/graphics/Geometry.h"

class BigAreaButton;

// Into the lower right corner of a tile, its middle so far from both edges. The heart is hit in that corner only.
void placeHeart(BigAreaButton& heart, CGSize tile, double fromEdges, double side);
