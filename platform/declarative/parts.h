#pragma once

// What many screens share.

#include "platform/declarative/Chips.h"
#include "platform/declarative/FormSheet.h"
#include "platform/declarative/PagedRows.h"
