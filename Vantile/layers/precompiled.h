#pragma once

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "platform/ui/UIView.h"
#include "platform/ui/precompiled.h"
