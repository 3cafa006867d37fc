#pragma once

// Shared by all rooms above this one: what nearly every screen includes, and nothing that changes every day.
#include "platform/foundation/Coder.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Task.h"
#include "platform/layers/precompiled.h"
#include "platform/ui/UIView.h"

#include <QUrl>

#include <map>
