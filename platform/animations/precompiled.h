#pragma once

#include "platform/ui/precompiled.h"
