#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class EditorPreviewModel;

// Hands the picture of a photo or a sticker to the screen that cuts its subject out. The cut-out takes its place in one
// step of undo, after which `edited` is told.
void openBackgroundRemoval(const Ref<EditorPreviewModel>& element, std::function<void()> edited = {});
