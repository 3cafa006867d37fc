#pragma once

#include "Vantile/toolbars/EditToolbarController.h"

// The tools that fit what the element shows, beginning with the panel of `item`.
Ref<EditToolbarController> makeEditToolbar(const Ref<PreviewView>& previewView, ToolbarItems item, bool isOverVideo);
