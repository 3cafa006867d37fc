#pragma once

#include "platform/layers/CALayer.h"
#include "platform/layers/precompiled.h"
