#pragma once

#include "platform/ui/UIView.h"
#include "platform/ui/precompiled.h"
