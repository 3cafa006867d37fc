#pragma once

#include "platform/declarative/parts.h"
#include "platform/declarative/declarative.h"
#include "tests/support/precompiled.h"
