#pragma once

#include "platform/foundation/Object.h"

#include <vector>

class UIImage;
struct ExportResult;

// What the screen shows of an export, no larger than it needs it.
struct ResultPreview {
    // Of each file. That of a film is its first one.
    std::vector<Ref<UIImage>> pictures;
    // For messages.
    Ref<UIImage> thumbnail;
};

// As large as the screen shows it.
Ref<UIImage> previewOf(const Ref<UIImage>& picture);
// Any thread: it reads large files.
ResultPreview previewOf(const ExportResult& result);
