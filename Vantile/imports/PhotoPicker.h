#pragma once

#include "Vantile/imports/PickedAsset.h"
#include "platform/declarative/View.h"
#include "platform/screens/PHPickerViewController.h"

// Lets a person pick photos and films, and closes itself once they are copied:
//
//     present(make<UIHostingController>(PhotoPicker{.maxCount = 1, .assetsPicked = …}), true);
struct PhotoPicker {
    int maxCount = 1;
    PHPickerFilter filter = PHPickerFilter::any;
    std::vector<QString> preselectedAssetIdentifiers = {};
    QString emptyHint = {};
    QString whyNoFilms = {};
    // In the order of choice, without those that could not be copied. Empty when the person has given up.
    std::function<void(const std::vector<PickedAsset>&)> assetsPicked;

    View body() const;
};
