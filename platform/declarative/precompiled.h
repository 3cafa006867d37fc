#pragma once

#include "platform/ui/UIView.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <vector>
