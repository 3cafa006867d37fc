#pragma once

#include "Vantile/toolbars/EditToolbarController.h"

class EditorModel;

// The tools that fit what the element shows, beginning with the panel of `item`. Those of a backdrop need its page.
Ref<EditToolbarController> makeEditToolbar(const Ref<PreviewView>& previewView, ToolbarItems item, bool isOverVideo,
                                           const Ref<EditorModel>& page = nullptr);
