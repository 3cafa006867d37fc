#pragma once

#include "platform/graphics/precompiled.h"

#include <array>
#include <span>
#include <variant>
