#pragma once

#include "Vantile/canvas/BaseEditorView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/precompiled.h"
