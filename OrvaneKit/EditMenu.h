#pragma once

#include "platform/ui/IndexPath.h"
#include "platform/ui/UIContextMenuInteraction.h"
#include "platform/ui/UIEditAction.h"

// A menu with those of cut, copy and paste that an item of a list allows. None allows nothing.
Ref<UIContextMenuConfiguration> editMenu(IndexPath item, const std::function<bool(UIEditAction, IndexPath)>& allows,
                                         const std::function<void(UIEditAction, IndexPath)>& perform);
