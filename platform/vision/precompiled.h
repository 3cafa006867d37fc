#pragma once

#include "platform/graphics/precompiled.h"
#include "platform/vision/OpenCV.h"
