#pragma once

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "platform/foundation/Task.h"
#include "platform/ui/UIView.h"
#include "platform/ui/precompiled.h"
