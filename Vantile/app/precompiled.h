#pragma once

#include "Vantile/store/Project.h"
#include "platform/ui/UIView.h"
#include "platform/ui/precompiled.h"
