#pragma once

#include "platform/graphics/precompiled.h"
