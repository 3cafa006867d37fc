#pragma once

#include "Vantile/catalogue/model/CollageItem.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"
#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIColor.h"

// What a person chooses for a collage beside its photos.
class CollageVCModel final : public ObservableObject {
public:
    CollageVCModel(const CollageItem& item, CGSize canvasSize);

    const CollageItem item;
    // Of the picture that is made.
    const CGSize canvasSize;

    // Clear for a collage without lines.
    Published<UIColor> color;
    Published<bool> isInFavorites;
    Published<double> dividerWidth = 3.0;
    Published<double> canvasCorner = 0.0;

    // Round corners, or none.
    void toggleCorners();
    void toggleFavorite();
};

// Tells which layouts are used, if the settings name somebody to tell.
void reportCollageExport(qint64 layout);
