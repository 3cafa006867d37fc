#pragma once

#include "Vantile/document/EditorModel.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Task.h"
