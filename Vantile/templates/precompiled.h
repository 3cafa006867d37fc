#pragma once

#include "Vantile/backend/APIClient.h"
#include "platform/foundation/Published.h"

#include <map>
#include <variant>
