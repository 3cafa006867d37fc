#pragma once

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "platform/ui/precompiled.h"
