#pragma once

#include "platform/layers/precompiled.h"
#include "platform/ui/UIView.h"
