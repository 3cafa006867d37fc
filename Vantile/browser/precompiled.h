#pragma once

#include "platform/declarative/View.h"
#include "platform/ui/UIView.h"
#include "platform/ui/precompiled.h"
