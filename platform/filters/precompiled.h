#pragma once

#include "platform/graphics/precompiled.h"

#include <cmath>
#include <functional>
#include <memory>
#include <vector>
