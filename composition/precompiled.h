#pragma once

#include "platform/layers/precompiled.h"
