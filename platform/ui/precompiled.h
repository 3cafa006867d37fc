#pragma once

#include "platform/foundation/Object.h"
#include "platform/layers/CALayer.h"
#include "platform/layers/precompiled.h"
