#pragma once

#include "platform/media/precompiled.h"
