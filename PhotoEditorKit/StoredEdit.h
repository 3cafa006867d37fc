#pragma once

#include "PhotoEditorKit/model/EditState.h"

class CGImage;

// What was stored of an edit, with its pictures read: that takes a while, on any thread.
struct StoredEdit {
    explicit StoredEdit(const EditState& stored);
    // Nothing if the bytes are none.
    static std::optional<StoredEdit> read(const QByteArray& bytes);

    // Without the pictures.
    EditState state;
    Ref<CGImage> bakedBase, cropBase;
};
