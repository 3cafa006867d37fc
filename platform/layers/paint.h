#pragma once

#include "platform/layers/Scene.h"

class QImage;

// Paints the part of the scene that the bitmap holds, which must be clear.
void paint(const Scene& scene, Bitmap& target, bool isPageOpaque = false);
