#pragma once

#include "platform/foundation/Task.h"
#include "platform/ui/precompiled.h"
