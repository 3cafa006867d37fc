#pragma once

#include "platform/declarative/declarative.h"
#include "platform/declarative/parts.h"
#include "tests/support/precompiled.h"
