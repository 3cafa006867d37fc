#pragma once

#include "platform/layers/CALayer.h"

// The sign in its quiet light: two pages open, and where they meet a lamp goes on.
Ref<CALayer> firstPage();
