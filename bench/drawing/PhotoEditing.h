#pragma once

// What a person waits for in the photo editor.
void measurePhotoEditing();
