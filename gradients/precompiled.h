#pragma once

#include "platform/foundation/Coder.h"
#include "platform/layers/CALayer.h"
#include "platform/layers/precompiled.h"
