#pragma once

#include "platform/foundation/Coder.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Task.h"

#include <QUrl>

#include <map>
#include <variant>
