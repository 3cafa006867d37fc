#pragma once

#include "platform/graphics/Geometry.h"

class EditorModel;

// In the middle of the page, within a part of it. In fractions of the page.
CGRect middleFrame(const EditorModel& page, double aspectRatio, double part);
