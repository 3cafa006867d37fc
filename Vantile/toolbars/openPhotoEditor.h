#pragma once

#include "PhotoEditorKit/PhotoEditorViewController.h"

class EditorPreviewModel;
class TransformableItem;

// Before any adjustment.
Ref<UIImage> pictureBeforeEdits(const Ref<TransformableItem>& item);

// Whoever takes something back while a photo is read must not find it done again.
bool showsStill(const EditorPreviewModel& element, const TransformableItem& former);

// Photos and other stickers, unless they move.
bool canOpenPhotoEditor(const EditorPreviewModel& element);

// Hands the picture of such an element to the photo editor. What a person does there is one step of undo, of which
// `edited` is a part.
void openPhotoEditor(const Ref<EditorPreviewModel>& element, PhotoEditorViewController::LaunchMode launchMode,
                     std::function<void()> edited = {});
