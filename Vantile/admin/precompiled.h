#pragma once

#include "Vantile/backend/APIClient.h"

#include <map>
