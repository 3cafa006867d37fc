#pragma once

#include "PhotoEditorKit/model/AdjustmentValues.h"
#include "PhotoEditorKit/model/CropState.h"

#include <QByteArray>
#include <QString>

#include <optional>

// All that was done to a photo, to be opened again. Elements keep it as JSON.
struct EditState {
    AdjustmentValues values;
    std::optional<CropState> cropState;
    // The picture under the adjustments, when it is no longer the original photo.
    std::optional<QByteArray> bakedBasePNG;
    // The picture that the crop was taken from, when it isn't the original photo.
    std::optional<QByteArray> cropBasePNG;
    // In a project of this computer these two are files in its folder instead.
    std::optional<QString> bakedBaseFile, cropBaseFile;

    // The photo is as it was.
    bool isEmpty() const;

    void fields(Coder& c);
};
